namespace Composer.Charts;

/// <summary>
/// Keeps room between the touches of a lane, since tiles that follow each other closely become too thin to be told apart. A touch that
/// comes too soon moves to a free lane. If a pair of touches finds no room, only one of them stays.
/// </summary>
public sealed class RoomRule(double secondsPerBeat)
{
    const int Lanes = 3;
    // The least seconds from the end of a touch to the next one on its lane. A swipe needs more, since its arrow reaches past its tile.
    public const double AfterTap = 0.22;
    const double AfterHold = 0.1, AfterSwipe = 0.3;
    const double Crowded = 10, Taken = 100; // costs; each lane by which a note moves costs 1

    readonly ChartNote?[] latest = new ChartNote?[Lanes + 1];

    public List<ChartNote> Spread(IReadOnlyList<ChartNote> chart)
    {
        List<ChartNote> spread = [];
        foreach (var together in chart.GroupBy(static note => Math.Round(note.Start, 2)))
        {
            ChartNote[] notes = [.. together];
            var lanes = Choose(notes);
            if (notes.Length > 1 && GetCost(notes, lanes) >= Crowded)
            {
                notes = [notes.MaxBy(static note => (note.IsHold, note.Flick != Flick.None))];
                lanes = Choose(notes);
            }
            foreach (var (note, lane) in notes.Zip(lanes).OrderBy(static placed => placed.Second))
            {
                var moved = Move(note, lane);
                latest[lane] = moved;
                spread.Add(moved);
            }
        }
        return spread;
    }

    int[] Choose(ChartNote[] notes)
    {
        var all = Enumerable.Range(1, Lanes);
        var ways = notes.Length == 1
            ? all.Select(static lane => new[] { lane })
            : all.SelectMany(first => all.Where(second => second != first).Select(second => new[] { first, second }));
        return ways.MinBy(lanes => GetCost(notes, lanes))!;
    }

    double GetCost(ChartNote[] notes, int[] lanes) => notes.Zip(lanes).Sum(placed => GetCost(placed.First, placed.Second));

    double GetCost(ChartNote note, int lane)
    {
        double moved = Math.Abs(lane - note.Lane);
        if (latest[lane] is not { } before) return moved;
        var pause = (note.Start - before.Release) * secondsPerBeat;
        var room =
            before.Flick != Flick.None ? AfterSwipe
            : before.IsHold ? AfterHold
            : AfterTap;
        if (pause < AfterHold) return moved + Taken;
        return pause < room - 1e-6 ? moved + (Crowded + room - pause) : moved;
    }

    /// <summary>
    /// Moves a note to a lane. Sideways swipes always lead off the track, so their direction changes with the lane. In the middle lane,
    /// they lead upwards.
    /// </summary>
    static ChartNote Move(ChartNote note, int lane) => lane == note.Lane || note.Flick is not (Flick.Left or Flick.Right)
        ? note with { Lane = lane }
        : note with { Lane = lane, Flick = lane switch { 1 => Flick.Left, Lanes => Flick.Right, _ => Flick.Up } };
}
