using Composer.Scores;

namespace Composer.Charts;

/// <summary>
/// Writes a chart from what is heard: <see cref="NoteChoice"/> says which notes, and here they get their lanes, holds and swipes.
/// Lanes follow the melody's rise and fall.
/// </summary>
public sealed class ChartRule(Score score, Difficulty difficulty)
{
    const double LeadIn = 2.2; // seconds; notes travel for two
    const int Stars = 5;
    const double Contrast = 0.8; // how full a verse may be beside the choruses
    const double FewestHolds = 0.2, MostHolds = 0.3, RibbonHolds = 0.5;

    readonly NoteChoice choice = new(score, difficulty);
    readonly double seconds = score.SecondsPerBeat;
    readonly double breath = difficulty.GetBreath(score.SecondsPerBeat);

    public List<ChartNote> Write()
    {
        var chart = Write(double.MaxValue);
        // Long notes leave little to do in a slow chorus. A verse must not overtake it.
        double[] peaks = [.. score.Sections.Where(ImpactRule.IsPeak).Select(section => DensityOf(section, chart))];
        return peaks.Length == 0 ? chart : Write(Contrast * peaks.Average());
    }

    double DensityOf(Section section, List<ChartNote> chart) =>
        chart.Where(n => n.Start >= section.StartBeat - 0.01 && n.Start < section.EndBeat - 0.01).DistinctBy(n => n.Start).Count()
        / ((section.EndBeat - section.StartBeat) * seconds);

    List<ChartNote> Write(double mostBetweenPeaks)
    {
        var chart = new List<ChartNote>();
        foreach (var section in score.Sections)
        {
            List<ChartNote> part = [.. Place(choice.Choose(section, ImpactRule.IsPeak(section) ? double.MaxValue : mostBetweenPeaks))];
            // A section's first beat weighs more than what leads there.
            if (part.Count > 0) chart.RemoveAll(n => (part[0].Start - n.Start) * seconds < difficulty.Gap - 1e-6);
            chart.AddRange(part);
        }
        chart = [.. ByHand(chart).Where(n => n.Start * seconds >= LeadIn).OrderBy(n => n.Start).ThenBy(n => n.Lane)];
        Space(chart);
        Untangle(chart);
        PlaceStars(chart);
        return difficulty.Ribbons ? new RibbonRule(seconds).Join(chart) : chart;
    }

    IEnumerable<ChartNote> Place(Heard[] melody)
    {
        var lastFlick = melody.Length == 0 ? 0 : melody[0].Note.Start + 3 - difficulty.FlickEvery; // never at the very start
        int lastLane = 2, lane = 2, flicks = 0;
        var ends = HoldEnds(melody);
        for (var i = 0; i < melody.Length; i++)
        {
            var heard = melody[i];
            var note = heard.Note;
            int beforeLast = lastLane, wish = heard.Drum ? OtherThumb(lane, i) : MelodyLane(melody, i);
            lastLane = lane;
            var step = i == 0 || heard.Drum ? 0 : Math.Sign(note.Pitch - melody[i - 1].Note.Pitch);
            // A repeated note goes to and fro, and a melody that moves leaves its lane.
            if (i > 0 && wish == lastLane)
                wish = step != 0 && wish + step is >= 1 and <= 3
                    ? wish + step : beforeLast != lastLane ? beforeLast : OtherThumb(lastLane, i);
            lane = wish;

            var hold = ends[i] > 0;
            var end = hold ? ends[i] : note.Start + 0.25;
            var flick = Flick.None;
            var closes = heard.EndsPhrase || i + 1 == melody.Length || !melody[i + 1].IsNear(heard, 4 * score.BeatsPerBar);
            if (closes && heard.Priority == 0 && note.Start - lastFlick >= difficulty.FlickEvery)
            {
                flick = lane == 2 || flicks++ % 3 == 2 ? (step < 0 ? Flick.Down : Flick.Up) : lane == 1 ? Flick.Left : Flick.Right;
                lastFlick = note.Start;
            }
            yield return new ChartNote(note.Start, end, lane, flick);
            if (difficulty.Pairs && !hold && flick == Flick.None && IsAccent(note))
                yield return new ChartNote(note.Start, end, lane == 3 ? 1 : 3);
        }
    }

    /// <summary>
    /// Where each note's hold ends, or 0 for a tap. Held is what sounds long; where that is little, those that have room after
    /// them are held too, and where it is nearly everything, the shorter ones are only touched.
    /// </summary>
    double[] HoldEnds(Heard[] melody)
    {
        var ends = new double[melody.Length];
        var natural = new bool[melody.Length];
        for (var i = 0; i < melody.Length; i++)
        {
            var heard = melody[i];
            if (heard.Drum) continue;
            // On hard the other thumb plays on while the leading voice is held.
            var next = melody[(i + 1)..].Where(h => !difficulty.HoldsWithTaps || h.Priority <= heard.Priority)
                .Select(h => h.Note.Start).FirstOrDefault(heard.Note.End + 1);
            natural[i] = IsLong(heard.Note, ToQuarter(Math.Min(heard.Note.End, next - breath)));
            var end = ToQuarter(Math.Min(heard.Note.Start + heard.Ring, next - breath));
            if (IsLong(heard.Note, end)) ends[i] = natural[i] ? ToQuarter(Math.Min(heard.Note.End, next - breath)) : end;
        }
        int[] order = [.. Enumerable.Range(0, melody.Length).Where(i => ends[i] > 0).OrderByDescending(i => natural[i])
            .ThenByDescending(i => melody[i].Note.Length).ThenBy(i => choice.Turn(melody[i].Note.Start))];
        var fewest = difficulty.Ribbons ? RibbonHolds : FewestHolds;
        var most = difficulty.HoldsWithTaps ? FewestHolds : Math.Max(fewest, MostHolds); // beside a hold one thumb has to do everything
        var kept = Math.Clamp(natural.Count(n => n), (int)Math.Ceiling(fewest * melody.Length), (int)Math.Ceiling(most * melody.Length));
        foreach (var i in order.Skip(kept)) ends[i] = 0;
        return ends;

        bool IsLong(Note note, double end) => end - note.Start > 0.55 && (end - note.Start) * seconds >= difficulty.ShortestHold;
    }

    /// <summary>A crash cymbal asks for both thumbs, on hard a stressed note on a strong beat too.</summary>
    bool IsAccent(Note note) =>
        score.Notes.TryGetValue("crash", out var crashes) && crashes.Any(c => Math.Abs(c.Start - note.Start) < 0.02)
        || difficulty.HoldsWithTaps && note.Velocity > 0.95 && score.Metre.GetStress(note.Start) >= Stress.Half;

    static int OtherThumb(int lane, int index) => lane == 2 ? (index % 2 == 0 ? 1 : 3) : 4 - lane;

    int MelodyLane(Heard[] melody, int index)
    {
        int first = index, last = index;
        while (first > 0 && Joined(melody[first - 1], melody[first])) first--;
        while (last + 1 < melody.Length && Joined(melody[last], melody[last + 1])) last++;
        double[] pitches = [.. melody[first..(last + 1)].Select(h => h.Note.Pitch).Distinct().Order()];
        if (pitches.Length == 1) return 1 + first % 3;
        var rank = Array.IndexOf(pitches, melody[index].Note.Pitch);
        if (pitches.Length == 2) return ((int[])[1, 2, 2, 3, 1, 3])[first % 3 * 2 + rank];
        return 1 + Math.Min(2, rank * 3 / pitches.Length);

        bool Joined(Heard a, Heard b) => a.Priority == b.Priority && b.Note.Start - a.Note.End < 0.9 && a.IsNear(b, 2 * score.BeatsPerBar);
    }

    List<ChartNote> ByHand(List<ChartNote> chart)
    {
        if (!score.HandCharts.TryGetValue(difficulty.Name, out var bars)) return chart;
        for (var bar = 0; bar < bars.Length; bar++)
        {
            if (bars[bar] is "" or "=") continue;
            var here = bar;
            chart.RemoveAll(n => (int)(n.Start / score.BeatsPerBar + 0.001) == here);
            chart.AddRange(HandBar.Read(bars[bar], bar, score.BeatsPerBar));
        }
        return chart;
    }

    /// <summary>Of two touches that follow too closely the one on the weaker beat goes.</summary>
    void Space(List<ChartNote> chart)
    {
        for (var i = 1; i < chart.Count; i++)
        {
            var pause = (chart[i].Start - chart[i - 1].Start) * seconds;
            if (pause < 0.01 || pause >= difficulty.Gap - 1e-6) continue;
            double first = chart[i - 1].Start, second = chart[i].Start;
            var weaker = score.Metre.GetStress(second) > score.Metre.GetStress(first) ? first : second;
            chart.RemoveAll(n => Math.Abs(n.Start - weaker) < 0.001);
            i = Math.Max(0, i - 3);
        }
    }

    /// <summary>
    /// Ends holds before both thumbs are needed elsewhere. Beside a hold the other thumb is alone: it gets the free lanes, no
    /// swipes, and time.
    /// </summary>
    void Untangle(List<ChartNote> chart)
    {
        const double LoneThumb = 0.26;
        ChartNote lastTap = new(-99, -99, 0);
        for (var i = 0; i < chart.Count; i++)
        {
            var note = chart[i];
            int[] held = [.. Enumerable.Range(0, i).Where(k => chart[k].IsHold && chart[k].End > note.Start - breath + 0.01)];
            var alone = !note.IsHold && held.Length == 1 && chart[held[0]].Start < note.Start - 0.01
                && !chart.Any(other => other != note && Math.Abs(other.Start - note.Start) < 0.01);
            if (!alone)
            {
                foreach (var k in held.Where(k => chart[k].Start < note.Start - 0.01)) chart[k] = Shorten(chart[k], note.Start - breath);
                lastTap = note;
                continue;
            }
            if ((note.Start - Math.Max(lastTap.Start, chart[held[0]].Start)) * seconds < LoneThumb)
            {
                chart.RemoveAt(i--);
                continue;
            }
            var taken = chart[held[0]].Lane;
            var lane = ((int[])[note.Lane, 1, 2, 3]).First(l => l != taken && l != lastTap.Lane);
            chart[i] = lastTap = note with { Lane = lane, Flick = Flick.None };
        }
    }

    static ChartNote Shorten(ChartNote hold, double end) =>
        hold with { End = ToQuarter(end) - hold.Start > 0.55 ? ToQuarter(end) : hold.Start + 0.25 };

    static double ToQuarter(double beat) => Math.Floor(beat * 4 + 0.1) / 4;

    static void PlaceStars(List<ChartNote> chart)
    {
        if (chart.Count == 0) return;
        double first = chart[0].Start, last = chart[^1].Start;
        for (var star = 1; star <= Stars; star++)
        {
            var beat = first + (last - first) * star / Stars + 0.01;
            var at = chart.FindLastIndex(n => n.Start <= beat && n is { IsHold: false, Flick: Flick.None, Star: false });
            if (at >= 0) chart[at] = chart[at] with { Star = true };
        }
    }
}
