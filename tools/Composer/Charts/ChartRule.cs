using Composer.Scores;

namespace Composer.Charts;

/// <summary>
/// Writes a chart from the song's notes. <see cref="NoteChoice"/> chooses the notes; this class gives them their lanes, holds and swipes.
/// Lanes follow the melody's rise and fall.
/// </summary>
public sealed class ChartRule(Score score, Difficulty usual)
{
    const double LeadIn = 2.2; // seconds; notes travel for two
    const int Stars = 5;
    const double Contrast = 0.8; // how full a verse may be, compared with the choruses
    const double FewestHolds = 0.2, MostHolds = 0.3, MastersHolds = 0.08, RibbonHolds = 0.5;

    readonly Difficulty difficulty = usual.At(score.Level);
    readonly NoteChoice choice = new(score, usual.At(score.Level));
    readonly double seconds = score.SecondsPerBeat;
    readonly double breath = usual.GetBreath(score.SecondsPerBeat);

    public List<ChartNote> Write()
    {
        var chart = Write(double.MaxValue);
        // In a slow chorus, long notes leave the player little to do. No verse may get fuller than such a chorus.
        double[] peaks = [.. score.Sections.Where(ImpactRule.IsPeak).Select(section => DensityOf(section, chart))];
        if (peaks.Length > 0) chart = Write(Contrast * peaks.Average());
        return difficulty.Ribbons ? new RibbonRule(seconds).Join(chart) : chart;
    }

    double DensityOf(Section section, List<ChartNote> chart) =>
        chart.Where(n => n.Start >= section.StartBeat - 0.01 && n.Start < section.EndBeat - 0.01).DistinctBy(n => n.Start).Count()
        / ((section.EndBeat - section.StartBeat) * seconds);

    List<ChartNote> Write(double mostBetweenPeaks)
    {
        var chart = new List<ChartNote>();
        var recall = new Recall(score);
        foreach (var section in score.Sections)
        {
            // A tune may return within the section. So the section is read twice, and the second reading already knows its tunes.
            recall.Learn(section, Read());
            var part = Read();
            // Removes touches that come too shortly before the section's first one, which is more important.
            if (part.Count > 0) chart.RemoveAll(n => (part[0].Start - n.Start) * seconds < difficulty.Gap - 1e-6);
            chart.AddRange(part);

            List<ChartNote> Read()
            {
                KnownBar[] known = [.. recall.Remember(section)];
                return Place(choice.Choose(section, known, ImpactRule.IsPeak(section) ? double.MaxValue : mostBetweenPeaks), known);
            }
        }
        chart = [.. ByHand(chart).Where(n => n.Start * seconds >= LeadIn).OrderBy(n => n.Start).ThenBy(n => n.Lane)];
        Space(chart);
        Untangle(chart);
        chart = new RoomRule(seconds).Spread(chart);
        PlaceStars(chart);
        return chart;
    }

    List<ChartNote> Place(Heard[] melody, KnownBar[] known)
    {
        var chart = new List<ChartNote>();
        var lastFlick = melody.Length == 0 ? 0 : melody[0].Note.Start + 3 - difficulty.FlickEvery; // no swipe at the very start
        var flicks = 0;
        ChartNote[][] before = [.. melody.Select(heard => Find(heard.Note.Start))];
        var ends = HoldEnds(melody, before);
        var lanes = new LaneRule(score).Choose(
            [.. melody.Select((heard, i) => new Placed(heard, ends[i], before[i].Length > 0 ? before[i][0].Lane : 0))]);
        for (var i = 0; i < melody.Length; i++)
        {
            var heard = melody[i];
            var note = heard.Note;
            var lane = lanes[i];
            var end = ends[i] > 0 ? ends[i] : note.Start + 0.25;
            var flick = Flick.None;
            var closes = heard.EndsPhrase || i + 1 == melody.Length || !melody[i + 1].IsNear(heard, 4 * score.BeatsPerBar);
            if (before[i].Length > 0
                ? before[i][0].Flick != Flick.None
                : closes && heard.Priority == 0 && note.Start - lastFlick >= difficulty.FlickEvery)
            {
                var falls = i > 0 && !heard.Drum && note.Pitch < melody[i - 1].Note.Pitch;
                if (lane != 2) flicks++;
                if (lane == 2 || flicks % 3 == 0) flick = falls ? Flick.Down : Flick.Up;
                else flick = lane == 1 ? Flick.Left : Flick.Right;
                lastFlick = note.Start;
            }
            chart.Add(new ChartNote(note.Start, end, lane, flick));
            if (before[i].Length > 0 ? before[i].Length > 1 : difficulty.Pairs && ends[i] == 0 && flick == Flick.None && IsAccent(note))
                chart.Add(new ChartNote(note.Start, end, FindPartner(i)));
        }
        return chart;

        // Returns the other thumb's lane: on the other side, unless a thumb has just been there or is needed there next.
        int FindPartner(int index)
        {
            int[] choices = lanes[index] switch { 1 => [3, 2], 2 => [3, 1], _ => [1, 2] };
            return choices
                .OrderBy(lane => Enumerable.Range(index - 1, 3).Count(other => other >= 0 && other < lanes.Length && lanes[other] == lane
                    && Math.Abs(melody[other].Note.Start - melody[index].Note.Start) * seconds < RoomRule.AfterTap)).First();
        }

        ChartNote[] Find(double beat) =>
            [.. known.SelectMany(static bar => bar.Touches).Where(touch => Math.Abs(touch.Start - beat) < 0.01)];
    }

    /// <summary>
    /// Returns where each note's hold ends, or 0 for a tap. Notes that sound long are held. If there are only few of them, notes with a
    /// pause after them are held, too. If there are too many, the shorter ones are only tapped.
    /// </summary>
    double[] HoldEnds(Heard[] melody, ChartNote[][] before)
    {
        var ends = new double[melody.Length];
        var natural = new bool[melody.Length];
        for (var i = 0; i < melody.Length; i++)
        {
            var heard = melody[i];
            if (heard.Drum || difficulty.IsForMasters && IsAccent(heard.Note)) continue;
            // On hard, the other thumb plays on while the leading voice is held.
            var next = melody[(i + 1)..].Where(h => !difficulty.HoldsWithTaps || h.Priority <= heard.Priority)
                .Select(h => h.Note.Start).FirstOrDefault(heard.Note.End + 1);
            natural[i] = IsLong(heard.Note, ToQuarter(Math.Min(heard.Note.End, next - breath)));
            var end = ToQuarter(Math.Min(heard.Note.Start + heard.Ring, next - breath));
            if (IsLong(heard.Note, end)) ends[i] = natural[i] ? ToQuarter(Math.Min(heard.Note.End, next - breath)) : end;
        }
        int[] fresh = [.. Enumerable.Range(0, melody.Length).Where(i => before[i].Length == 0)];
        int[] order = [.. fresh.Where(i => ends[i] > 0).OrderByDescending(i => natural[i])
            .ThenByDescending(i => melody[i].Note.Length).ThenBy(i => choice.Turn(melody[i].Note.Start))];
        var fewest =
            difficulty.Ribbons ? RibbonHolds
            : difficulty.IsForMasters ? MastersHolds
            : FewestHolds;
        var most = difficulty.HoldsWithTaps ? fewest : Math.Max(fewest, MostHolds); // beside a hold, one thumb has to do everything
        var kept = Math.Clamp(
            fresh.Count(i => natural[i]), (int)Math.Ceiling(fewest * fresh.Length), (int)Math.Ceiling(most * fresh.Length));
        foreach (var i in order.Skip(kept)) ends[i] = 0;
        for (var i = 0; i < melody.Length; i++)
            if (before[i] is [var played, ..]) ends[i] = played.IsHold ? Math.Min(ends[i], played.End) : 0;
        return ends;

        bool IsLong(Note note, double end) => end - note.Start > 0.55 && (end - note.Start) * seconds >= difficulty.ShortestHold;
    }

    /// <summary>
    /// Whether a note is played with both thumbs: a crash cymbal, or on hard a stressed note on a strong beat, except in easy songs.
    /// </summary>
    bool IsAccent(Note note) =>
        score.Notes.TryGetValue("crash", out var crashes) && crashes.Any(c => Math.Abs(c.Start - note.Start) < 0.02)
        || difficulty.HoldsWithTaps && score.Level > 2 && note.Velocity > 0.95 && score.Metre.GetStress(note.Start) >= Stress.Half;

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

    /// <summary>If two touches follow each other too closely, removes the one on the weaker beat.</summary>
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
    /// Ends holds before both thumbs are needed elsewhere. During a hold, only one thumb is free: its notes get the free lanes, more time
    /// and no swipes.
    /// </summary>
    void Untangle(List<ChartNote> chart)
    {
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
            if ((note.Start - Math.Max(lastTap.Start, chart[held[0]].Start)) * seconds < difficulty.LoneThumb)
            {
                chart.RemoveAt(i--);
                continue;
            }

            var taken = chart[held[0]].Lane;
            var lane = ((int[])[note.Lane, 1, 2, 3]).First(l => l != taken && l != lastTap.Lane);
            lastTap = note with { Lane = lane, Flick = Flick.None };
            chart[i] = lastTap;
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
