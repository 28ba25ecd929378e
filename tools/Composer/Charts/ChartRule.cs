using Composer.Scores;

namespace Composer.Charts;

/// <summary>
/// Writes a chart from what is heard. Each section of the score names the instruments to follow ("play voice bell"): the
/// first leads, the next ones answer where it is silent. The louder the section, the more of their notes stay, the strongest
/// first; lanes follow the melody's rise and fall. Instruments behind a "/" are for the hard chart. Together with the drums
/// they help out on others where a section would have too little to do.
/// </summary>
public sealed class ChartRule(Score score, Difficulty difficulty)
{
    const double LeadIn = 2.2; // seconds; notes travel for two
    const int Stars = 5, Window = 8; // beats that share a number of notes
    const double FewestHolds = 0.2, MostHolds = 0.3, RibbonHolds = 0.5;
    static readonly string[] Rhythm = ["snare", "kick", "clap", "tom"], Quiet = ["riser", "fall", "impact", "crash"];

    readonly record struct Heard(Note Note, int Priority, bool Drum, double Weight, bool EndsPhrase, double Ring);

    readonly double seconds = score.SecondsPerBeat;
    readonly double breath = Math.Max(0.25, difficulty.Gap * 0.8 / score.SecondsPerBeat); // beats between a hold and the next touch

    public List<ChartNote> Write()
    {
        var chart = new List<ChartNote>();
        foreach (var section in score.Sections)
        {
            List<ChartNote> part = [.. Write(section)];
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

    IEnumerable<ChartNote> Write(Section section)
    {
        var play = section.Ask("play").LastOrDefault() ?? [];
        if (play.Length == 0) return [];
        // On hard any drum may help out.
        var drums = difficulty.HoldsWithTaps ? score.Instruments.Where(i => IsDrum(i) && !Quiet.Contains(i.Kind) && i.Name != "crash").Select(i => i.Name) : [];
        string[] followed = [.. play.Where(name => name != "/").Concat(Rhythm.Where(score.Notes.ContainsKey)).Concat(drums).Distinct()];
        var main = difficulty.HoldsWithTaps ? play.Count(name => name != "/") : play.TakeWhile(name => name != "/").Count();
        List<Heard> heard = [.. followed.SelectMany((name, priority) => Listen(section, name, priority))];
        // However full a verse is arranged, the chorus has more to do.
        var energy = score.Energy(section);
        energy = section.Ask("calm").Any() ? 0 : ImpactRule.IsPeak(section) ? 0.6 + 0.4 * energy : 0.6 * energy;
        var wanted = difficulty.Calm + energy * (difficulty.Busy - difficulty.Calm);

        var chosen = new List<Heard>();
        HashSet<Heard> sustained = []; // nobody talks into these, until they are long enough to be held
        var hold = breath + (difficulty.ShortestHold + 0.1) / seconds;
        Choose(heard.Where(h => h.Priority < main), wanted, patient: true);
        if (difficulty.Pairs)
        {
            var room = (int)(0.13 * wanted * (section.EndBeat - section.StartBeat) * seconds) + 1;
            sustained = [.. chosen.Where(h => !h.Drum && h.Ring * seconds >= difficulty.ShortestHold + difficulty.Gap / 2).OrderByDescending(h => h.Note.Length).Take(room)];
            Choose(heard, wanted, patient: true);
            Choose(heard, wanted * 0.9, patient: false);
        }
        return Place([.. chosen.OrderBy(c => c.Note.Start)]);

        void Choose(IEnumerable<Heard> candidates, double wanted, bool patient)
        {
            foreach (var candidate in candidates.OrderByDescending(h => Math.Round(h.Weight, 1)).ThenBy(h => Turn(h.Note.Start)))
            {
                var note = candidate.Note;
                // An answer waits until the leading voice has finished, or on hard plays against its long notes.
                bool Waits(Heard other) => !patient && (!sustained.Contains(other) || note.Start >= other.Note.Start + hold) || other.Priority == candidate.Priority || difficulty.HoldsWithTaps
                    || note.Start >= other.Note.End - 0.01 || note.Start < other.Note.Start;
                bool Apart(Heard other) => Math.Abs(other.Note.Start - note.Start) * seconds >= difficulty.Gap - 1e-6;
                var already = chosen.Count(other => Same(other, candidate, Window));
                if (already < wanted * Window * seconds && chosen.All(other => Apart(other) && Waits(other))) chosen.Add(candidate);
            }
        }
    }

    IEnumerable<Heard> Listen(Section section, string name, int priority)
    {
        var drum = IsDrum(score.Instruments.Single(i => i.Name == name));
        Note[] notes = [.. score.Notes[name].Where(n => section.Holds(n) && n.Velocity > 0.42)
            .GroupBy(n => Math.Round(n.Start, 3)).Select(together => together.MaxBy(n => n.Pitch))];
        for (var i = 0; i < notes.Length; i++)
        {
            double next = i + 1 < notes.Length ? notes[i + 1].Start : notes[i].End + 4, rest = next - notes[i].End;
            // What rings on can be held a little longer than it is written.
            var ring = notes[i].Length < 0.45 ? notes[i].Length : Math.Min(next - notes[i].Start, Math.Max(notes[i].Length, 2));
            yield return new Heard(notes[i], priority, drum, Weight(notes[i]) - 3 * priority, !drum && rest > 0.9, ring);
        }
    }

    static bool IsDrum(Instrument instrument) => BarReader.DrumKinds.Split(' ').Contains(instrument.Kind);

    static double Weight(Note note)
    {
        double beat = note.Start + 0.001, within = beat % 1;
        var place = within < 0.05 ? beat % 4 < 0.1 ? 1.2 : beat % 2 < 0.1 ? 1 : 0.8 : Math.Abs(within - 0.5) < 0.08 ? 0.45 : 0;
        return place + 0.7 * note.Velocity + 0.25 * Math.Min(2, note.Length);
    }

    /// <summary>Among equals those come first that lie furthest apart: 0, 4, 2, 6, 1, 5, 3, 7.</summary>
    static int Turn(double beat)
    {
        int place = (int)(beat % Window * 4 + 0.01), turned = 0;
        for (var bit = 0; bit < 5; bit++) turned |= (place >> bit & 1) << 4 - bit;
        return turned;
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
            if (i > 0 && wish == lastLane) wish = step != 0 && wish + step is >= 1 and <= 3 ? wish + step : beforeLast != lastLane ? beforeLast : OtherThumb(lastLane, i);
            lane = wish;

            var hold = ends[i] > 0;
            var end = hold ? ends[i] : note.Start + 0.25;
            var flick = Flick.None;
            var closes = heard.EndsPhrase || i + 1 == melody.Length || !Same(melody[i + 1], heard, 16);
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
            var next = melody[(i + 1)..].Where(h => !difficulty.HoldsWithTaps || h.Priority <= heard.Priority).Select(h => h.Note.Start).FirstOrDefault(heard.Note.End + 1);
            natural[i] = IsLong(heard.Note, Round(Math.Min(heard.Note.End, next - breath)));
            var end = Round(Math.Min(heard.Note.Start + heard.Ring, next - breath));
            if (IsLong(heard.Note, end)) ends[i] = natural[i] ? Round(Math.Min(heard.Note.End, next - breath)) : end;
        }
        var order = Enumerable.Range(0, melody.Length).Where(i => ends[i] > 0).OrderByDescending(i => natural[i]).ThenByDescending(i => melody[i].Note.Length).ThenBy(i => Turn(melody[i].Note.Start)).ToArray();
        var fewest = difficulty.Ribbons ? RibbonHolds : FewestHolds;
        var most = difficulty.HoldsWithTaps ? FewestHolds : Math.Max(fewest, MostHolds); // beside a hold one thumb has to do everything
        var kept = Math.Clamp(natural.Count(n => n), (int)Math.Ceiling(fewest * melody.Length), (int)Math.Ceiling(most * melody.Length));
        foreach (var i in order.Skip(kept)) ends[i] = 0;
        return ends;

        static double Round(double beat) => Math.Floor(beat * 4 + 0.1) / 4;
        bool IsLong(Note note, double end) => end - note.Start > 0.55 && (end - note.Start) * seconds >= difficulty.ShortestHold;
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

    /// <summary>Of two touches that follow too closely the one on the weaker beat goes.</summary>
    void Space(List<ChartNote> chart)
    {
        for (var i = 1; i < chart.Count; i++)
        {
            var pause = (chart[i].Start - chart[i - 1].Start) * seconds;
            if (pause < 0.01 || pause >= difficulty.Gap - 1e-6) continue;
            var weaker = Strength(chart[i].Start) > Strength(chart[i - 1].Start) ? chart[i - 1].Start : chart[i].Start;
            chart.RemoveAll(n => Math.Abs(n.Start - weaker) < 0.001);
            i = Math.Max(0, i - 3);
        }

        static int Strength(double beat) => (beat + 0.001) % 4 < 0.01 ? 3 : (beat + 0.001) % 1 < 0.01 ? 2 : (beat + 0.001) % 0.5 < 0.01 ? 1 : 0;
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
