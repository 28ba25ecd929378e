using Composer.Mixing;
using Composer.Scores;
using Composer.Synthesis;

namespace Composer;

/// <summary>
/// Lets every instrument of a song play some of its notes alone, and measures how late they are heard: because of its sound, and because of
/// its groove.
/// </summary>
static class Timing
{
    const int Furthest = 15; // milliseconds; from there on a band sounds loose
    const double SlowOnPurpose = 0.05, Longest = 3; // seconds; instruments with a slower attack are meant to swell

    public static IEnumerable<string> Measure(Score score)
    {
        foreach (var instrument in score.Instruments.Where(i => i.Kind is not "riser" and not "fall" && score.Notes[i.Name].Count > 0))
        {
            if (instrument.Settings["attack", 0] >= SlowOnPurpose) continue;
            var alone = LatencyCompensated.Try(score.Notes[instrument.Name], score.SecondsPerBeat, from: 1, Longest);
            var samples = (int)((alone[^1].End * score.SecondsPerBeat + 1) * Stereo.Rate);
            var sound = Mixer.CreatePlayer(instrument).Play(alone, score.SecondsPerBeat, samples);
            var late = LatencyCompensated.Lateness(sound, alone, score.SecondsPerBeat) + LeanBack(score, instrument);
            yield return $"{score.Name,-20}{instrument.Name,-10}{late,5:+0;-0} ms{(Math.Abs(late) > Furthest ? " !" : "")}";
        }
    }

    /// <summary>Returns by how many milliseconds the instrument's notes start after their time in the score: the median.</summary>
    static double LeanBack(Score score, Instrument instrument)
    {
        double[] shifts = [.. Groove.Play(score, instrument).Zip(
            score.Notes[instrument.Name], static (played, written) => played.Start - written.Start).Order()];
        return shifts[shifts.Length / 2] * score.SecondsPerBeat * 1000;
    }
}
