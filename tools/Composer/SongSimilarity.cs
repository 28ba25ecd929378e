using Composer.Charts;
using Composer.Scores;

namespace Composer;

/// <summary>
/// Measures how different songs are in sound, band, groove, harmony, tempo and metre. 1 is the average of all pairs. Twins are two songs
/// that a listener would take for the same one.
/// </summary>
sealed class SongSimilarity
{
    sealed record Impression(
        string Song, double[] Octaves, double[] Sixths, HashSet<string> Band, HashSet<string> Groove,
        Dictionary<int, double> Harmony, double Tempo, double Metre, string Beat);

    readonly List<Impression> songs = [];

    public void Add(Score score, double[] octaves, double[] sixths) => songs.Add(new(
        score.Name, octaves, sixths, [.. score.Instruments.Where(i => score.Notes[i.Name].Count > 0).Select(Sound)], Groove(score),
        Harmony(score), Math.Log2(score.Tempo), score.BeatsPerBar, Beat(score)));

    /// <summary>Returns all pairs of songs, the most similar first.</summary>
    public IReadOnlyList<(string A, string B, double Distance)> Measure()
    {
        (Impression A, Impression B)[] pairs = [.. songs.SelectMany((a, i) => songs.Skip(i + 1).Select(b => (a, b)))];
        if (pairs.Length == 0) return [];

        Func<Impression, Impression, double>[] senses =
        [
            static (a, b) => a.Octaves.Zip(b.Octaves, (x, y) => Math.Abs(x - y)).Average(),
            static (a, b) => Apart(a.Band, b.Band),
            static (a, b) => Apart(a.Groove, b.Groove),
            static (a, b) => a.Harmony.Keys.Union(b.Harmony.Keys)
                .Sum(step => Math.Abs(a.Harmony.GetValueOrDefault(step) - b.Harmony.GetValueOrDefault(step))),
            static (a, b) => Math.Abs(a.Tempo - b.Tempo) + (a.Metre == b.Metre ? 0 : 0.5),
        ];

        var sums = new double[pairs.Length];
        foreach (var sense in senses)
        {
            double[] distances = [.. pairs.Select(pair => sense(pair.A, pair.B))];
            var usual = Math.Max(1e-9, distances.Average());
            for (var i = 0; i < sums.Length; i++) sums[i] += distances[i] / usual / senses.Length;
        }
        return [.. pairs.Select((pair, i) => (pair.A.Song, pair.B.Song, sums[i])).OrderBy(pair => pair.Item3)];
    }

    /// <summary>Divides songs into sixths. Returns by how many decibels the loudness of the same sixth differs from song to song.</summary>
    public double MeasureClimbs() => Enumerable.Range(0, 6).Average(sixth =>
    {
        double[] levels = [.. songs.Select(song => song.Sixths[sixth])];
        return Math.Sqrt(levels.Average(level => Math.Pow(level - levels.Average(), 2)));
    });

    /// <summary>Returns the songs whose choruses have the most common rhythm of kick and snare.</summary>
    public IReadOnlyList<string> FindCommonestBeat() => [.. songs.Where(static song => song.Beat != "").GroupBy(static song => song.Beat)
        .OrderByDescending(static same => same.Count()).Take(1).SelectMany(static same => same).Select(static song => song.Song)];

    static string Sound(Instrument instrument) => instrument.Kind is "gm" or "drum"
        ? $"{instrument.Kind} {instrument.Settings["program", 0]} {instrument.Settings["key", 0]}" : instrument.Kind;

    static double Apart(HashSet<string> a, HashSet<string> b) => 1 - a.Intersect(b).Count() / Math.Max(1.0, a.Union(b).Count());

    /// <summary>Returns the strokes of all drums in the first two bars of the first chorus.</summary>
    static HashSet<string> Groove(Score score)
    {
        if (score.Sections.FirstOrDefault(ImpactRule.IsPeak) is not { } chorus) return [];
        return [.. score.Instruments.Where(i => BarReader.DrumKinds.Split(' ').Contains(i.Kind)).SelectMany(drum => score.Notes[drum.Name]
            .Where(note => chorus.Holds(note) && note.Start < chorus.BeatAt(2) - 0.01)
            .Select(note => $"{drum.Name} {Math.Round((note.Start - chorus.StartBeat) * 4)}"))];
    }

    /// <summary>Returns where kick and snare strike in most bars of the first chorus, in sixteenths. Empty without a kick.</summary>
    public static string Beat(Score score)
    {
        const double Ghost = 0.7; // of the hardest stroke; softer strokes are only ornaments
        if (score.Sections.FirstOrDefault(ImpactRule.IsPeak) is not { } chorus
            || !score.Notes.GetValueOrDefault("kick", []).Any(chorus.Holds)) return "";
        return Enumerable.Range(0, chorus.Bars).Select(bar => $"{Strokes(bar, "kick")} / {Strokes(bar, "snare", "clap")}")
            .GroupBy(static beat => beat).MaxBy(static same => same.Count())!.Key;

        string Strokes(int bar, params string[] drums)
        {
            Note[] strokes = [.. drums.SelectMany(drum => score.Notes.GetValueOrDefault(drum, []))
                .Where(note => note.Start >= chorus.BeatAt(bar) - 0.01 && note.Start < chorus.BeatAt(bar + 1) - 0.01)];
            return string.Join(' ', strokes.Where(note => note.Velocity > Ghost * strokes.Max(static other => other.Velocity))
                .Select(note => Math.Round((note.Start - chorus.BeatAt(bar)) * 4)).Distinct().Order());
        }
    }

    /// <summary>Returns how often each step from one chord to the next occurs, as a share of all steps.</summary>
    static Dictionary<int, double> Harmony(Score score)
    {
        int[] steps = [.. score.Chords.Zip(
            score.Chords.Skip(1), static (a, b) => (b.Chord.Root - a.Chord.Root + 12) % 12 + 12 * b.Chord.Tones[1])];
        return steps.GroupBy(step => step).ToDictionary(group => group.Key, group => group.Count() / (double)steps.Length);
    }
}
