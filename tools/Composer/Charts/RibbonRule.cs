namespace Composer.Charts;

/// <summary>Joins a hold with the next notes on other lanes to a ribbon: the finger stays down and slides over.</summary>
public sealed class RibbonRule(double secondsPerBeat)
{
    const double LongestPause = 1.1, LongestRibbon = 8, ShortestToSwipe = 2; // beats
    const double ShortestStart = 0.06; // seconds that the finger has before the first bend

    // These lengths are in beats, but computed from seconds, since a finger needs the same time at every tempo.
    readonly double beatsPerLane = GetBeats(0.3, secondsPerBeat), straight = GetBeats(0.18, secondsPerBeat);

    /// <summary>A ribbon that bends nearer to its end than this, in beats, ends in a pointed corner.</summary>
    readonly double roundEnd = Math.Ceiling(0.178 / secondsPerBeat * 8) / 8;

    static double GetBeats(double seconds, double secondsPerBeat) => Math.Round(seconds / secondsPerBeat * 4) / 4;

    public List<ChartNote> Join(List<ChartNote> chart)
    {
        List<ChartNote> joined = [];
        for (var i = 0; i < chart.Count; i++)
        {
            var note = chart[i];
            List<(double Beat, int Lane)> path = [(note.Start, note.Lane)];
            while (IsAlone(i) && chart[i].IsHold && i + 1 < chart.Count && IsAlone(i + 1) && Flows(chart[i], chart[i + 1], note.Start))
            {
                var next = chart[++i];
                path.Add((next.Start - GetEnding(next) - GetCrossing(chart[i - 1], next), path[^1].Lane));
                path.Add((next.Start - GetEnding(next), next.Lane));
            }
            var last = chart[i];
            if (path.Count == 1)
            {
                joined.Add(note);
                continue;
            }
            path.Add((last.Release, last.Lane));
            joined.Add(note with { End = path[^1].Beat, Flick = last.Flick, Path = path });
        }
        return joined;

        bool IsAlone(int index) => !chart.Any(other => other != chart[index] && Math.Abs(other.Start - chart[index].Start) < 0.01);
    }

    double GetCrossing(ChartNote from, ChartNote to) => beatsPerLane * Math.Abs(to.Lane - from.Lane);

    /// <summary>
    /// Returns for how many beats a ribbon is straight before the next note. Before a swipe, this part is longer, since the finger has to
    /// come to rest.
    /// </summary>
    double GetEnding(ChartNote next) => next.Flick == Flick.None ? Math.Max(straight, roundEnd) : 2 * straight;

    bool Flows(ChartNote hold, ChartNote next, double start) =>
        hold.Flick == Flick.None && !next.Star && next.Lane != hold.Lane && next.Flick != Flick.Down
        && (next.Flick == Flick.None || next.Start - start >= ShortestToSwipe)
        && (next.Start - GetEnding(next) - GetCrossing(hold, next) - hold.Start) * secondsPerBeat >= ShortestStart
        && next.Start - hold.End <= LongestPause && Math.Max(next.Start, next.End) - start <= LongestRibbon;
}
