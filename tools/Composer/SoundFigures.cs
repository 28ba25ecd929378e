using Composer.Charts;
using Composer.Mixing;
using Composer.Scores;
using Composer.Synthesis;

namespace Composer;

/// <summary>Measures what listeners notice about a song's sound.</summary>
sealed class SoundFigures(Score score, Stereo sound)
{
    readonly Note[][] tunes = [.. score.Sections.Select(score.GetTune)];

    /// <summary>Returns the share of sung notes above 500 Hz. Null if nothing is sung.</summary>
    public double? SungHigh()
    {
        Note[] sung = [.. score.Instruments.Where(i => i.Kind == "sung").SelectMany(i => score.Notes[i.Name])];
        return sung.Length == 0 ? null : sung.Count(note => Pitch.Frequency(note.Pitch) > 500) / (double)sung.Length;
    }

    public double Side() => Mastering.Width(sound);

    /// <summary>Returns how much quieter the song is on a single speaker, in decibels.</summary>
    public double MonoLoss() => Loudness.Measure(sound) - Loudness.Measure(sound.Mono());

    /// <summary>Returns by how much the last chorus is louder than the first.</summary>
    public double Finale()
    {
        Section[] peaks = [.. score.Sections.Where(ImpactRule.IsPeak)];
        return peaks.Length < 2 ? 0 : LoudnessOf(peaks[^1]) - LoudnessOf(peaks[0]);
    }

    /// <summary>
    /// Returns the difference between the strong and the soft notes of the tune, in decibels. The strongest and the softest tenth don't
    /// count.
    /// </summary>
    public double Strengths()
    {
        double[] levels = [.. Leaders().SelectMany(name =>
        {
            var player = score.Instruments.Single(i => i.Name == name);
            var decibels = player.Kind == "gm" ? 40 : 26; // soft notes are even softer on a sampled instrument
            return Groove.Play(score, player).Where((_, i) => tunes.Any(tune => tune.Contains(score.Notes[name][i])))
                .Select(note => decibels * Math.Log10(note.Velocity));
        }).Order()];
        return levels.Length == 0 ? 0 : levels[levels.Length * 9 / 10] - levels[levels.Length / 10];
    }

    /// <summary>Returns the share of the tune's bars that have a note on the first beat.</summary>
    public double OnOne()
    {
        int[] bars = [.. Tune().Select(note => BarOf(note.Start)).Distinct()];
        return bars.Count(bar => Tune().Any(note => Math.Abs(note.Start - bar * score.BeatsPerBar) < 0.02)) / Math.Max(1.0, bars.Length);
    }

    /// <summary>Returns for which share of the time the tune is silent. Sections without a tune don't count.</summary>
    public double Rests()
    {
        double silent = 0, whole = 0;
        for (var i = 0; i < tunes.Length; i++)
        {
            if (tunes[i].Length == 0) continue;

            var section = score.Sections[i];
            var sung = new bool[(int)((section.EndBeat - section.StartBeat) * 12)];
            foreach (var note in tunes[i])
            {
                int from = (int)((note.Start - section.StartBeat) * 12 + 0.5), to = (int)((note.End - section.StartBeat) * 12 + 0.5);
                for (var at = Math.Max(0, from); at < Math.Min(sung.Length, to); at++) sung[at] = true;
            }

            silent += sung.Count(on => !on);
            whole += sung.Length;
        }
        return silent / Math.Max(1, whole);
    }

    public double BarsWithTwoChords()
    {
        var bars = score.Chords.GroupBy(chord => BarOf(chord.Beat)).ToArray();
        return bars.Count(bar => bar.Count() > 1) / (double)Math.Max(1, score.Bars);
    }

    /// <summary>Returns how loud each octave is compared with the average of all, from 45 Hz to 11 kHz.</summary>
    public double[] Octaves()
    {
        var octaves = Pictures.Spectrum.Octaves(sound)[1..9];
        return [.. octaves.Select(level => level - octaves.Average())];
    }

    /// <summary>
    /// Divides the song into parts of eight seconds, and returns the share of pairs that sound alike, whatever their loudness.
    /// </summary>
    public double Alike()
    {
        const int Part = 8 * Stereo.Rate;
        const double Same = 2.5; // decibels
        double[][] parts = [.. Enumerable.Range(0, sound.Length / Part).AsParallel().AsOrdered().WithDegreeOfParallelism(3)
            .Select(i => Pictures.Spectrum.Mel(sound, i * Part, Part))];
        double[] distances = [.. parts.SelectMany((a, i) => parts.Skip(i + 1).Select(
            b => Math.Sqrt(a.Zip(b, static (x, y) => (x - y) * (x - y)).Average())))];
        return distances.Count(static distance => distance < Same) / Math.Max(1.0, distances.Length);
    }

    /// <summary>Returns how loud each sixth of the song is, compared with their mean.</summary>
    public double[] Sixths()
    {
        var length = score.SampleAt(score.Bars * score.BeatsPerBar) / 6;
        double[] levels = [.. Enumerable.Range(0, 6).Select(i => Loudness.Measure(sound.Cut(i * length, (i + 1) * length)))];
        return [.. levels.Select(level => level - levels.Average())];
    }

    /// <summary>
    /// Of the notes in the first two bars of the first chorus, returns the share that two later bars of this chorus repeat.
    /// </summary>
    public double HookReturns()
    {
        const double Near = 0.51; // beats
        if (score.Sections.FirstOrDefault(ImpactRule.IsPeak) is not { } chorus) return 0;
        var tune = score.GetTune(chorus);
        Note[] hook = [.. tune.Where(note => note.Start < chorus.BeatAt(2) - 0.01)];
        return Enumerable.Range(2, Math.Max(1, chorus.Bars - 3)).Max(bar => hook.Count(note => tune.Any(
            other => other.Pitch == note.Pitch && Math.Abs(other.Start - note.Start - bar * score.BeatsPerBar) < Near)))
            / Math.Max(1.0, hook.Length);
    }

    IEnumerable<Note> Tune() => tunes.SelectMany(tune => tune);

    IEnumerable<string> Leaders() => score.Sections.Select(score.GetLeader).OfType<string>().Distinct();

    int BarOf(double beat) => (int)(beat / score.BeatsPerBar + 0.01);

    double LoudnessOf(Section section) => Loudness.Measure(sound.Cut(score.SampleAt(section.StartBeat), score.SampleAt(section.EndBeat)));
}
