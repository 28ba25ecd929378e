using Composer.Scores;
using Kestrine.Model.App;
using Kestrine.Model.Songs;

namespace Composer.Charts;

public readonly record struct Impact(double Beat, int Id);

/// <summary>
/// Chooses a song's stage effects: three at once when a chorus or a drop begins, then one or two in every second bar of it.
/// </summary>
public static class ImpactRule
{
    public const int Shockwave = 1, Sunburst = 2, Fountains = 3, Flare = 4, Comets = 5;

    /// <summary>The part of the game's configuration that is needed to read a chart with stage effects.</summary>
    public static readonly GameConfig Stage = new()
    {
        BeatmapVisualImpacts = [.. new[] { Shockwave, Sunburst, Fountains, Flare, Comets }.Select(
            id => new BeatmapVisualImpactTemplate { id = (uint)id })],
    };

    public static readonly string[] Peaks = ["chorus", "drop", "floor", "storm"];

    public static bool IsPeak(Section section) => Peaks.Any(peak => section.Name.StartsWith(peak, StringComparison.Ordinal));

    public static IEnumerable<Impact> Find(Score score) =>
        from section in score.Sections
        where IsPeak(section)
        from bar in Enumerable.Range(0, section.Bars)
        from id in bar == 0
            ? [Sunburst, Fountains, Shockwave]
            : (bar % 8) switch { 0 => [Sunburst, Shockwave], 4 => [Fountains, Shockwave], 2 => [Flare], 6 => (int[])[Comets], _ => [] }
        select new Impact(section.StartBeat + bar * score.BeatsPerBar, id);
}
