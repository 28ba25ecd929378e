using Composer.Scores;

namespace Composer.Charts;

/// <summary>
/// Writes a chart from what is heard. Each section of the score names the instruments to follow ("play voice bell"): the
/// first leads, the next ones answer where it is silent. The strongest notes stay, as close together as the difficulty
/// allows; lanes follow the melody's rise and fall within each phrase. Those behind a "/" are for the hard chart alone. A
/// section marked "calm" gives more time between notes, however fast its arpeggios run.
/// </summary>
public sealed class ChartRule(Score score, Difficulty difficulty)
{
    const double LeadIn = 2.2; // seconds; notes travel for two
    const int Stars = 5;
    const double Calm = 0.14; // seconds more between notes

    readonly record struct Heard(Note Note, int Priority, bool Drum, double Weight, bool EndsPhrase);

    readonly double seconds = score.SecondsPerBeat;
    readonly double breath = Math.Max(0.25, difficulty.Gap * 0.8 / score.SecondsPerBeat); // beats between a hold and the next touch

    public List<ChartNote> Write()
    {
        var chart = new List<ChartNote>();
        foreach (var section in score.Sections)
        {
            var play = section.Ask("play").LastOrDefault() ?? [];
            var followed = difficulty.HoldsWithTaps ? play.Where(name => name != "/") : play.TakeWhile(name => name != "/");
            List<ChartNote> part = [.. Write(section, [.. followed])];
            // A section's first beat weighs more than what leads there.
            if (part.Count > 0) chart.RemoveAll(n => (part[0].Start - n.Start) * seconds < difficulty.Gap - 1e-6);
            chart.AddRange(part);
        }
        chart = [.. ByHand(chart).Where(n => n.Start * seconds >= LeadIn).OrderBy(n => n.Start).ThenBy(n => n.Lane)];
        Untangle(chart);
        PlaceStars(chart);
        return difficulty.Ribbons ? RibbonRule.Join(chart) : chart;
    }

    IEnumerable<ChartNote> Write(Section section, string[] followed)
    {
        double from = section.StartBeat - 0.01, to = section.EndBeat - 0.01;
        var gap = difficulty.Gap + (section.Ask("calm").Any() ? Calm : 0);
        var heard = new List<Heard>();
        for (var priority = 0; priority < followed.Length; priority++)
        {
            var instrument = score.Instruments.Single(i => i.Name == followed[priority]);
            var drum = BarReader.DrumKinds.Split(' ').Contains(instrument.Kind);
            Note[] notes = [.. score.Notes[followed[priority]].Where(n => n.Start >= from && n.Start < to && n.Velocity > 0.42)
                .GroupBy(n => Math.Round(n.Start, 3)).Select(together => together.MaxBy(n => n.Pitch))];
            for (var i = 0; i < notes.Length; i++)
            {
                var rest = i + 1 < notes.Length ? notes[i + 1].Start - notes[i].End : 4;
                heard.Add(new Heard(notes[i], priority, drum, Weight(notes[i]) - 3 * priority, !drum && rest > 0.9));
            }
        }

        var chosen = new List<Heard>();
        foreach (var candidate in heard.OrderByDescending(h => Math.Round(h.Weight, 4)).ThenBy(h => h.Note.Start))
        {
            var note = candidate.Note;
            // An answer waits until the leading voice has finished, or on hard plays against its long notes.
            bool Waits(Heard other) => other.Priority == candidate.Priority || difficulty.HoldsWithTaps
                || note.Start >= other.Note.End - 0.01 || note.Start < other.Note.Start;
            bool Apart(Heard other) => Math.Abs(other.Note.Start - note.Start) * seconds >= gap - 1e-6;
            if (chosen.All(other => Apart(other) && Waits(other))) chosen.Add(candidate);
        }
        return Place([.. chosen.OrderBy(c => c.Note.Start)]);
    }

    static double Weight(Note note)
    {
        double beat = note.Start + 0.001, within = beat % 1;
        var place = within < 0.05 ? beat % 4 < 0.1 ? 1.2 : beat % 2 < 0.1 ? 1 : 0.8 : Math.Abs(within - 0.5) < 0.08 ? 0.45 : 0;
        return place + 0.7 * note.Velocity + 0.25 * Math.Min(2, note.Length);
    }

    IEnumerable<ChartNote> Place(Heard[] melody)
    {
        var lastFlick = melody.Length == 0 ? 0 : melody[0].Note.Start + 3 - difficulty.FlickEvery; // never at the very start
        int lastLane = 2, repeated = 0;
        for (var i = 0; i < melody.Length; i++)
        {
            var heard = melody[i];
            var note = heard.Note;
            var lane = heard.Drum ? OtherThumb(lastLane, i) : MelodyLane(melody, i);
            var pause = i == 0 ? 9 : (note.Start - melody[i - 1].Note.Start) * seconds;
            repeated = lane == lastLane && pause < 0.3 ? repeated + 1 : 0;
            if (repeated >= 2 || repeated == 1 && pause < 0.2)
            {
                lane = OtherThumb(lane, i); // one thumb can't drum that fast
                repeated = 0;
            }
            lastLane = lane;

            // On hard the other thumb plays on while the leading voice is held.
            var next = melody[(i + 1)..].Where(h => !difficulty.HoldsWithTaps || h.Priority <= heard.Priority)
                .Select(h => h.Note.Start).FirstOrDefault(double.MaxValue);
            var end = Math.Min(note.End, next - breath);
            end = Math.Floor(end * 4 + 0.1) / 4;
            var hold = !heard.Drum && end - note.Start > 0.55 && (end - note.Start) * seconds >= difficulty.ShortestHold;
            if (!hold) end = note.Start + 0.25;

            var flick = Flick.None;
            var closes = heard.EndsPhrase || i + 1 == melody.Length || !Same(melody[i + 1], heard, 16);
            if (closes && heard.Priority == 0 && note.Start - lastFlick >= difficulty.FlickEvery)
            {
                flick = lane switch { 1 => Flick.Left, 3 => Flick.Right, _ => Flick.Up };
                lastFlick = note.Start;
            }
            yield return new ChartNote(note.Start, end, lane, flick);
            if (difficulty.Pairs && !hold && flick == Flick.None && IsAccent(note))
                yield return new ChartNote(note.Start, end, lane == 3 ? 1 : 3);
        }
    }

    /// <summary>A crash cymbal asks for both thumbs, on hard a stressed note on a strong beat too.</summary>
    bool IsAccent(Note note) =>
        score.Notes.TryGetValue("crash", out var crashes) && crashes.Any(c => Math.Abs(c.Start - note.Start) < 0.02)
        || difficulty.HoldsWithTaps && note.Velocity > 0.95 && (note.Start + 0.001) % 2 < 0.01;

    static int OtherThumb(int lane, int index) => lane == 2 ? (index % 2 == 0 ? 1 : 3) : 4 - lane;

    static int MelodyLane(Heard[] melody, int index)
    {
        int first = index, last = index;
        while (first > 0 && Joined(melody[first - 1], melody[first])) first--;
        while (last + 1 < melody.Length && Joined(melody[last], melody[last + 1])) last++;
        double[] pitches = [.. melody[first..(last + 1)].Select(h => h.Note.Pitch).Distinct().Order()];
        if (pitches.Length == 1) return 1 + first % 3;
        var rank = Array.IndexOf(pitches, melody[index].Note.Pitch);
        if (pitches.Length == 2) return ((int[])[1, 2, 2, 3, 1, 3])[first % 3 * 2 + rank];
        return 1 + Math.Min(2, rank * 3 / pitches.Length);

        static bool Joined(Heard a, Heard b) => a.Priority == b.Priority && b.Note.Start - a.Note.End < 0.9 && Same(a, b, 8);
    }

    /// <summary>Whether both stand in the same group of so many beats.</summary>
    static bool Same(Heard a, Heard b, int beats) => Math.Floor(a.Note.Start / beats + 1e-4) == Math.Floor(b.Note.Start / beats + 1e-4);

    List<ChartNote> ByHand(List<ChartNote> chart)
    {
        if (!score.HandCharts.TryGetValue(difficulty.Name, out var bars)) return chart;
        for (var bar = 0; bar < bars.Length; bar++)
        {
            if (bars[bar] is "" or "=") continue;
            var here = bar;
            chart.RemoveAll(n => (int)(n.Start / 4 + 0.001) == here);
            chart.AddRange(HandBar.Read(bars[bar], bar));
        }
        return chart;
    }

    /// <summary>
    /// Ends holds before both thumbs are needed elsewhere. Beside a hold the other thumb is alone: it gets the free lanes, no
    /// swipes, and time.
    /// </summary>
    void Untangle(List<ChartNote> chart)
    {
        const double LoneThumb = 0.28;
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

    static ChartNote Shorten(ChartNote hold, double end) => hold with { End = end - hold.Start > 0.55 ? end : hold.Start + 0.25 };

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
