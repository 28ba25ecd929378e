using Composer.Scores;

namespace Composer.Charts;

/// <summary>A note that a chart may follow. Ring is how many beats it can be held.</summary>
public readonly record struct Heard(Note Note, int Priority, bool Drum, double Weight, bool EndsPhrase, double Ring)
{
    /// <summary>Whether both notes are in the same group of beats.</summary>
    public bool IsNear(Heard other, double beats) => Math.Floor(Note.Start / beats + 1e-4) == Math.Floor(other.Note.Start / beats + 1e-4);
}

/// <summary>
/// Chooses which notes a chart follows. Each section of the score names instruments ("play voice bell"): the first leads, and the next ones
/// answer where it is silent. The louder the section, the more of their notes are kept, the strongest first. Instruments after a "/" are
/// for the hard chart. In other charts, they and the drums only fill in where there would be too few notes.
/// </summary>
public sealed class NoteChoice(Score score, Difficulty difficulty)
{
    static readonly string[] Rhythm = ["snare", "kick", "clap", "tom"], Quiet = ["riser", "fall", "impact", "crash"];

    const double LongestPause = 2; // seconds

    readonly double window = 2 * score.BeatsPerBar; // beats over which notes are counted
    readonly double seconds = score.SecondsPerBeat;
    readonly string[] drums = [.. score.Instruments.Where(i => IsDrum(i) && !Quiet.Contains(i.Kind) && i.Name != "crash")
        .Select(i => i.Name)];

    /// <param name="known">Bars whose tune has been played before: they get the same notes as then.</param>
    /// <param name="most">How many notes a second there may be, whatever the arrangement asks for.</param>
    public Heard[] Choose(Section section, IReadOnlyList<KnownBar> known, double most = double.MaxValue)
    {
        var play = section.Ask("play").LastOrDefault() ?? [];
        if (play.Length == 0) return [];
        // On hard, any drum may fill in; on medium, only in a chorus.
        var helpers = difficulty.HoldsWithTaps || difficulty.Pairs && ImpactRule.IsPeak(section) ? drums : [];
        string[] followed = [.. play.Where(name => name != "/").Concat(Rhythm.Where(score.Notes.ContainsKey)).Concat(helpers).Distinct()];
        var main = difficulty.HoldsWithTaps ? play.Count(name => name != "/") : play.TakeWhile(name => name != "/").Count();
        List<Heard> heard = [.. followed.SelectMany((name, priority) => Listen(section, name, priority))];
        // A chorus always gets more notes than a verse, however full the verse is arranged.
        var energy = score.Energy(section);
        energy =
            section.Ask("calm").Any() ? 0
            : ImpactRule.IsPeak(section) ? 0.6 + 0.4 * energy
            : 0.6 * energy;
        var wanted = Math.Min(most, difficulty.Calm + energy * (difficulty.Busy - difficulty.Calm));

        List<Heard> chosen = [.. known.SelectMany(static bar => bar.Touches).Select(static touch => touch.Start).Distinct()
            .Select(beat => heard.Where(h => Math.Abs(h.Note.Start - beat) < 0.01).OrderBy(static h => h.Priority).FirstOrDefault())
            .Where(static h => h.Ring > 0)];
        heard.RemoveAll(h => known.Any(bar => !bar.MayGrow && h.Note.Start >= bar.Start - 0.01 && h.Note.Start < bar.End - 0.01));
        // Long notes. Another note may begin during them, but not before they were held for the shortest allowed time.
        HashSet<Heard> sustained = [];
        var hold = difficulty.GetBreath(seconds) + (difficulty.ShortestHold + 0.1) / seconds;
        Add(heard.Where(h => h.Priority < main), wanted, patient: true);
        if (difficulty.Pairs)
        {
            var room = (int)(0.13 * wanted * (section.EndBeat - section.StartBeat) * seconds) + 1;
            sustained = [.. chosen.Where(h => !h.Drum && h.Ring * seconds >= difficulty.ShortestHold + difficulty.Gap / 2)
                .OrderByDescending(h => h.Note.Length).Take(room)];
            Add(heard, wanted, patient: true);
            Add(heard, wanted * 0.9, patient: false);
        }
        return [.. Bridge([.. chosen.OrderBy(c => c.Note.Start)], heard, LongestPause / seconds, section.EndBeat)];

        void Add(IEnumerable<Heard> candidates, double wanted, bool patient)
        {
            foreach (var candidate in candidates.OrderByDescending(h => Math.Round(h.Weight, 1)).ThenBy(h => Turn(h.Note.Start)))
            {
                var note = candidate.Note;
                // An answer waits until the leading voice has finished. On hard, it may also play against the leading voice's long notes.
                bool Waits(Heard other) => difficulty.HoldsWithTaps || other.Priority == candidate.Priority
                    || note.Start >= other.Note.End - 0.01 || note.Start < other.Note.Start
                    || !patient && (!sustained.Contains(other) || note.Start >= other.Note.Start + hold);
                bool Apart(Heard other) => Math.Abs(other.Note.Start - note.Start) * seconds >= difficulty.Gap - 1e-6;
                var already = chosen.Count(other => other.IsNear(candidate, window));
                if (already < Math.Round(wanted * window * seconds) && chosen.All(other => Apart(other) && Waits(other)))
                    chosen.Add(candidate);
            }
        }
    }

    /// <summary>Fills long pauses in which other instruments play: the strongest note in the middle of the pause is added.</summary>
    static List<Heard> Bridge(List<Heard> chosen, List<Heard> heard, double longest, double end)
    {
        for (var i = 1; i <= chosen.Count; i++)
        {
            // Also fills a pause at the section's end, since the next section may begin with a rest.
            double from = chosen[i - 1].Note.End, pause = (i < chosen.Count ? chosen[i].Note.Start : end) - from;
            if (pause < longest) continue;
            Heard[] middle = [.. heard.Where(h => h.Note.Start > from + pause / 4 && h.Note.Start < from + pause * 3 / 4)];
            if (middle.Length > 0) chosen.Insert(i--, middle.MaxBy(h => h.Weight));
        }
        return chosen;
    }

    IEnumerable<Heard> Listen(Section section, string name, int priority)
    {
        var drum = IsDrum(score.Instruments.Single(i => i.Name == name));
        Note[] notes = [.. score.Notes[name].Where(n => section.Holds(n) && n.Velocity > 0.42)
            .GroupBy(n => Math.Round(n.Start, 3)).Select(together => together.MaxBy(n => n.Pitch))];
        for (var i = 0; i < notes.Length; i++)
        {
            double next = i + 1 < notes.Length ? notes[i + 1].Start : notes[i].End + 4, rest = next - notes[i].End;
            // A note that rings on can be held a little longer than it is written.
            var ring = notes[i].Length < 0.45 ? notes[i].Length : Math.Min(next - notes[i].Start, Math.Max(notes[i].Length, 2));
            yield return new Heard(notes[i], priority, drum, Weight(notes[i]) - 3 * priority, !drum && rest > 0.9, ring);
        }
    }

    static bool IsDrum(Instrument instrument) => BarReader.DrumKinds.Split(' ').Contains(instrument.Kind);

    double Weight(Note note)
    {
        var place = score.Metre.GetStress(note.Start) switch
        {
            Stress.Bar => 1.2,
            Stress.Half => 1,
            Stress.Pulse => 0.8,
            Stress.Eighth => 0.45,
            _ => 0,
        };
        return place + 0.7 * note.Velocity + 0.25 * Math.Min(2, note.Length);
    }

    /// <summary>
    /// Returns a number that orders notes of equal weight by their beats, so that notes far apart are chosen first: 0, 4, 2, 6, 1, 5, 3, 7.
    /// </summary>
    public int Turn(double beat)
    {
        int place = (int)(beat % window * 4 + 0.01), turned = 0;
        for (var rest = (int)(window * 4) - 1; rest > 0; rest >>= 1, place >>= 1) turned = turned << 1 | place & 1;
        return turned;
    }
}
