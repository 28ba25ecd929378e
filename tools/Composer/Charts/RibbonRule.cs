namespace Composer.Charts;

/// <summary>Joins holds with what follows them on other lanes: the finger stays down and slides over.</summary>
public static class RibbonRule
{
    // In beats.
    const double LongestPause = 1.1, LongestRibbon = 8, BeatsPerLane = 0.75, StraightStart = 0.5, StraightEnd = 0.5;

    public static List<ChartNote> Join(List<ChartNote> chart)
    {
        List<ChartNote> joined = [];
        for (var i = 0; i < chart.Count; i++)
        {
            var note = chart[i];
            List<(double Beat, int Lane)> path = [(note.Start, note.Lane)];
            while (IsAlone(i) && chart[i].IsHold && i + 1 < chart.Count && IsAlone(i + 1) && Flows(chart[i], chart[i + 1], note.Start))
            {
                var next = chart[++i];
                path.Add((next.Start - StraightEnd - GetCrossing(chart[i - 1], next), path[^1].Lane));
                path.Add((next.Start - StraightEnd, next.Lane));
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

    static double GetCrossing(ChartNote from, ChartNote to) => BeatsPerLane * Math.Abs(to.Lane - from.Lane);

    static bool Flows(ChartNote hold, ChartNote next, double start) =>
        hold.Flick == Flick.None && !next.Star && next.Lane != hold.Lane && next.Flick != Flick.Down
        && next.Start - hold.Start >= StraightStart + GetCrossing(hold, next) + StraightEnd
        && next.Start - hold.End <= LongestPause && Math.Max(next.Start, next.End) - start <= LongestRibbon;
}
