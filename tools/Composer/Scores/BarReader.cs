using Vantor.Sound;

namespace Composer.Scores;

/// <summary>Turns the text of bars into notes. A bar is divided evenly among its words, for drums among its letters.</summary>
public sealed class BarReader(MusicalKey key, Metre metre, Swing swing, IReadOnlyList<string> chordBars, int[] lifts)
{
    public const string DrumKinds = "kick snare clap hat tom rim shaker crash riser fall impact snap drum";
    readonly List<(double Beat, Chord Chord)> chords = [.. ReadChords(chordBars, metre.BeatsPerBar)];

    /// <summary>The chords as they sound, transposed by each section's lift.</summary>
    public IReadOnlyList<(double Beat, Chord Chord)> Chords => [.. chords.Select(c => (c.Beat, c.Chord.Up(LiftAt(c.Beat))))];

    int LiftAt(double beat) => lifts[(int)(beat / metre.BeatsPerBar + 0.001)];

    public IReadOnlyList<Note> Read(Instrument instrument, IReadOnlyList<string> bars)
    {
        var drum = DrumKinds.Split(' ').Contains(instrument.Kind);
        int centre = (int)instrument.Settings["centre", 62], low = (int)instrument.Settings["low", 60];
        var notes = new List<Note>();
        var sounding = 0; // how many notes at the end of the list a "-" prolongs
        string? chordHeld = null;
        double lastPitch = 0;
        for (var bar = 0; bar < bars.Count; bar++)
        {
            var steps = Split(bars[bar], drum);
            if (steps.Length == 0) sounding = 0;
            for (var i = 0; i < steps.Length; i++)
            {
                var start = (bar + (double)i / steps.Length) * metre.BeatsPerBar;
                var end = swing.Apply((bar + (i + 1.0) / steps.Length) * metre.BeatsPerBar);
                var step = steps[i];
                // An instrument that holds a chord plays the new one when the harmony changes.
                if (step == "-" && chordHeld != null && ChordAt(start) != chordHeld) step = "x";
                if (step == "-")
                {
                    for (var n = notes.Count - sounding; n < notes.Count; n++) notes[n] = notes[n] with { Length = end - notes[n].Start };
                    continue;
                }
                sounding = 0;
                chordHeld = step.Trim('~', '!', '?', '\'', ',') == "x" && !drum ? ChordAt(start) : null;
                if (step == ".") continue;
                try
                {
                    var played = drum ? Hits(step[0], swing.Apply(start), end, Pulse(start) + Roll(steps, i)) : Pitched(step, start, end);
                    foreach (var note in played)
                    {
                        notes.Add(note);
                        lastPitch = note.Pitch;
                        sounding++;
                    }
                }
                catch (FormatException error)
                {
                    throw new FormatException($"{instrument.Name}, bar {bar + 1} of the song: {error.Message}");
                }
            }
        }
        return notes;

        IEnumerable<Note> Pitched(string step, double start, double end)
        {
            var from = step[0] == '~' ? lastPitch : 0;
            var body = step.TrimStart('~').TrimEnd('!', '?');
            var velocity =
                step.EndsWith('!') ? 1f
                : step.EndsWith('?') ? 0.45f + Pulse(start)
                : 0.78f + Pulse(start);
            var begin = swing.Apply(start);
            foreach (var pitch in body.Split('+').SelectMany(word => Pitches(word, start, low, centre)))
                yield return new Note(begin, end - begin, pitch + LiftAt(start), velocity, from);
        }
    }

    /// <summary>Returns by how much a stroke is played harder: six or more in a row grow from soft to hard.</summary>
    static float Roll(string[] steps, int at)
    {
        int first = at, last = at;
        while (first > 0 && steps[first - 1] == "x") first--;
        while (last + 1 < steps.Length && steps[last + 1] == "x") last++;
        return steps[at] != "x" || last - first < 5 ? 0 : -0.35f + 0.45f * (at - first) / (last - first);
    }

    /// <summary>Returns by how much a beat is played harder: a positive number for strong beats, a negative one between them.</summary>
    float Pulse(double beat) => metre.GetStress(beat) switch
    {
        Stress.Bar or Stress.Half => 0.07f,
        Stress.Pulse => 0.03f,
        Stress.Eighth => -0.02f,
        _ => -0.08f,
    };

    static IEnumerable<Note> Hits(char step, double start, double end, float pulse)
    {
        var length = end - start;
        (var count, var velocity) = step switch
        {
            'X' => (1, 1f),
            'x' => (1, 0.8f),
            'o' => (1, 0.4f),
            'r' => (2, 0.6f),
            't' => (3, 0.6f),
            _ => throw new FormatException($"No such hit: {step}"),
        };
        if (velocity < 1) velocity += pulse;
        for (var i = 0; i < count; i++) yield return new Note(start + i * length / count, length / count, 60, velocity);
    }

    string? ChordAt(double beat) => chords.LastOrDefault(c => c.Beat <= beat + 1e-6).Chord?.Symbol;

    IEnumerable<double> Pitches(string word, double beat, int low, int centre)
    {
        var name = word.TrimEnd('\'', ',');
        var shift = 12 * (word.Count(c => c == '\'') - word.Count(c => c == ','));
        if (Pitch.TryRead(name, out var midi)) return [midi + shift];
        var chord = chords.LastOrDefault(c => c.Beat <= beat + 1e-6).Chord ?? throw new FormatException(
            $"'{word}' is a step of the chord, and there is none yet: write chords: C | F | G into this section");
        if (name == "x") return chord.Voice(centre).Select(note => (double)note + shift);
        var degree = int.Parse(name);
        var from = degree == 1 ? chord.Bass : chord.Root;
        return [low + (from - low % 12 + 12) % 12 + chord.Degree(degree, key) + shift];
    }

    /// <summary>Checks that an instrument can play a bar, whatever the harmony.</summary>
    public static void Check(Instrument instrument, string bar, Metre metre)
    {
        var drum = DrumKinds.Split(' ').Contains(instrument.Kind);
        var steps = Split(bar, drum);
        CheckShares(steps.Length, metre);
        if (!drum && steps.Length > 2 && steps[..^1].All(static step => step.EndsWith(',')) && !steps[^1].EndsWith(','))
            throw new FormatException("Notes are parted by blanks alone: a comma lowers the one before it by an octave");
        foreach (var step in steps.Where(static step => step is not "." and not "-"))
            if (drum) _ = Hits(step[0], 0, 1, 0).First();
            else foreach (var word in step.TrimStart('~').TrimEnd('!', '?').Split('+')) CheckNote(word);
    }

    public static void CheckChords(string bar)
    {
        foreach (var name in Split(bar, drum: false).Where(static name => name != "-")) _ = new Chord(name);
    }

    static void CheckNote(string word)
    {
        const int LowestNote = 12, HighestNote = 127, HighestStep = 22;
        var name = word.TrimEnd('\'', ',');
        if (name == "x") return;
        var isStep = int.TryParse(name, out var height);
        if (!isStep && !Pitch.TryRead(name, out height))
            throw new FormatException($"No such note: {word}. Write c#5, a step of the chord such as 5, or x for all of it");
        if (isStep ? height is < 1 or > HighestStep : height is < LowestNote or > HighestNote)
            throw new FormatException($"Nobody could play {word}: notes go from c0 to g9, and steps of the chord from 1 to {HighestStep}");
    }

    static void CheckShares(int steps, Metre metre)
    {
        if (steps == 0 || IsEven(steps)) return;
        throw new FormatException($"{steps} steps don't share a bar evenly"
            + (Enumerable.Range(steps, steps).FirstOrDefault(IsEven) is > 0 and var more ? $", and {more} do" : ""));

        bool IsEven(int shares) => 24 * metre.BeatsPerBar % shares == 0;
    }

    static string[] Split(string bar, bool drum) => drum ? [.. bar.Where(static c => c != ' ').Select(static c => c.ToString())]
        : bar.Split(' ', StringSplitOptions.RemoveEmptyEntries);

    static IEnumerable<(double, Chord)> ReadChords(IReadOnlyList<string> bars, double beatsPerBar)
    {
        for (var bar = 0; bar < bars.Count; bar++)
        {
            var names = bars[bar].Split(' ', StringSplitOptions.RemoveEmptyEntries);
            for (var i = 0; i < names.Length; i++)
                if (names[i] != "-") yield return ((bar + (double)i / names.Length) * beatsPerBar, new Chord(names[i]));
        }
    }
}
