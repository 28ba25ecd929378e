using Composer.Scores;

namespace Composer.Synthesis;

/// <summary>
/// Makes an instrument play on time. Bowed strings, reeds and voices need a moment until a note is heard. To measure this delay, the
/// instrument also plays a few notes after the piece. Then its whole part starts earlier by this delay.
/// </summary>
public sealed class LatencyCompensated(IPlayer player) : IPlayer
{
    const int Tried = 9, Hop = Stereo.Rate / 1000;
    const double Rest = 0.5, Longest = 1, Pause = Longest + Rest; // seconds
    const int Slowest = 100; // milliseconds; slower instruments swell on purpose

    public Stereo Play(IReadOnlyList<Note> notes, double secondsPerBeat, int samples)
    {
        var trials = Try(notes, secondsPerBeat, (double)samples / Stereo.Rate + Pause);
        var end = trials[^1].End * secondsPerBeat + Pause;
        var sound = player.Play([.. notes, .. trials], secondsPerBeat, (int)(end * Stereo.Rate));
        var late = Math.Clamp(Lateness(sound, trials, secondsPerBeat), -Slowest, Slowest) * Hop;
        var onTime = new Stereo(samples);
        for (var i = Math.Max(0, -late); i < samples; i++)
        {
            var fade = Math.Min(1, i / (5f * Hop)); // the first note may have begun before the song
            onTime.Left[i] = fade * sound.Left[i + late];
            onTime.Right[i] = fade * sound.Right[i + late];
        }
        return onTime;
    }

    /// <summary>Returns a few of the notes, separated by pauses, so that <see cref="Lateness"/> can measure their delay.</summary>
    public static Note[] Try(IReadOnlyList<Note> notes, double secondsPerBeat, double from, double longest = Longest)
    {
        var every = Math.Max(1, notes.Count / Tried);
        return [.. notes.Where((_, i) => i % every == 0).Take(Tried).Select((note, i) => note with
        {
            Start = (from + i * (longest + Rest)) / secondsPerBeat, Length = Math.Min(note.Length, longest / secondsPerBeat), SlideFrom = 0,
        })];
    }

    /// <summary>Returns the median delay with which separate notes are heard, in milliseconds.</summary>
    public static int Lateness(Stereo sound, IReadOnlyList<Note> alone, double secondsPerBeat)
    {
        int[] delays = [.. alone.Select(note => Onset(sound, (int)(note.Start * secondsPerBeat * Stereo.Rate))).Order()];
        return delays[delays.Length / 2];
    }

    /// <summary>
    /// Returns how many milliseconds after its start a note is heard, which means that it is at most ten decibels below its loudest moment.
    /// </summary>
    static int Onset(Stereo sound, int start)
    {
        const int Before = 120, After = 200;
        var levels = new double[Before + After];
        for (var i = 0; i < levels.Length; i++)
        {
            var from = start + (i - Before - 2) * Hop;
            for (var k = from; k < from + 4 * Hop; k++) levels[i] += sound.Left[k] * sound.Left[k] + sound.Right[k] * sound.Right[k];
        }
        var heard = levels.Max() / 10;
        return Array.FindIndex(levels, level => level >= heard) - Before;
    }
}
