using Composer.Scores;

namespace Composer.Charts;

/// <summary>A note that needs a lane. Known is the lane that it had when its tune was first played, or 0 if the tune is new.</summary>
public readonly record struct Placed(Heard Heard, double End, int Known);

/// <summary>
/// Chooses the lanes of a section's notes so that their costs are the lowest in total. Lanes should rise and fall with the tune, and the
/// same lane should seldom come twice in a row.
/// </summary>
public sealed class LaneRule(Score score)
{
    const int Lanes = 3, Pairs = Lanes * Lanes;
    const double Quick = 0.3; // seconds

    // The costs of a lane, for each reason against it.
    const double Taken = 30, Crowded = 12, Unlearnt = 6, QuickRepeat = 5, WrongWay = 4, ThirdTime = 3, SamePitch = 2.5, Staying = 1.5,
        Astray = 0.3;

    /// <summary>
    /// Returns a lane for each note, with the lowest total costs of all lanes. The search's state consists of the last two notes' lanes.
    /// </summary>
    public int[] Choose(IReadOnlyList<Placed> notes)
    {
        if (notes.Count == 0) return [];

        var costs = new double[Pairs];
        var ways = new int[notes.Count, Pairs]; // which lane came before these two
        for (var i = 0; i < notes.Count; i++)
        {
            var next = Enumerable.Repeat(double.MaxValue, Pairs).ToArray();
            var home = FindHome(notes, i);
            for (var state = 0; state < Pairs; state++)
                for (var lane = 0; lane < Lanes; lane++)
                {
                    int beforeLast = state / Lanes, last = state % Lanes, reached = last * Lanes + lane;
                    var cost = costs[state] + Astray * Math.Abs(lane - home) + GetCost(notes, i, beforeLast, last, lane);
                    if (cost >= next[reached]) continue;
                    next[reached] = cost;
                    ways[i, reached] = beforeLast;
                }
            costs = next;
        }

        var lanes = new int[notes.Count];
        var best = Array.IndexOf(costs, costs.Min());
        for (var i = notes.Count - 1; i >= 0; i--)
        {
            lanes[i] = best % Lanes + 1;
            best = ways[i, best] * Lanes + best / Lanes;
        }
        return lanes;
    }

    double GetCost(IReadOnlyList<Placed> notes, int i, int beforeLast, int last, int lane)
    {
        var note = notes[i];
        var cost = note.Known > 0 && note.Known != lane + 1 ? Unlearnt : 0;
        if (i == 0) return cost;

        double start = note.Heard.Note.Start, pause = (start - notes[i - 1].Heard.Note.Start) * score.SecondsPerBeat;
        if (lane == last)
        {
            if (notes[i - 1].End > start) cost += Taken;
            cost += GetCostOfRepeat(pause);
            if (i > 1 && lane == beforeLast) cost += ThirdTime;
        }
        else if (i > 1 && lane == beforeLast)
        {
            if (notes[i - 2].End > start) cost += Taken;
            cost += GetCostOfRepeat((start - notes[i - 2].Heard.Note.Start) * score.SecondsPerBeat);
        }

        var step = GetStep(notes[i - 1].Heard, note.Heard);
        if (step == 0) return lane == last ? cost + SamePitch : cost;
        var way = Math.Sign(lane - last);
        if (way == Math.Sign(step)) return cost;
        return cost + (way == 0 ? Staying : WrongWay);
    }

    static double GetCostOfRepeat(double pause) =>
        pause < RoomRule.AfterTap ? Crowded
        : pause < Quick ? QuickRepeat
        : 0;

    /// <summary>Returns how far a voice rises from one note to the next. 0 if they belong to different voices.</summary>
    double GetStep(Heard from, Heard to) =>
        from.Priority != to.Priority || to.Drum || to.Note.Start - from.Note.Start > score.BeatsPerBar
            ? 0 : to.Note.Pitch - from.Note.Pitch;

    /// <summary>Returns the lane that suits a note's pitch: on the left for low notes of a phrase, on the right for high ones.</summary>
    double FindHome(IReadOnlyList<Placed> notes, int index)
    {
        var heard = notes[index].Heard;
        double low = heard.Note.Pitch, high = low;
        for (var i = Math.Max(0, index - 8); i < Math.Min(notes.Count, index + 9); i++)
            if (notes[i].Heard is var other && other.Priority == heard.Priority && other.IsNear(heard, 2 * score.BeatsPerBar))
            {
                low = Math.Min(low, other.Note.Pitch);
                high = Math.Max(high, other.Note.Pitch);
            }
        return heard.Drum || high == low ? 1 : 2 * (heard.Note.Pitch - low) / (high - low);
    }
}
