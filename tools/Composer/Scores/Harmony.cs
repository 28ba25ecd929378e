namespace Composer.Scores;

public sealed record MusicalKey(int Tonic, int[] Scale)
{
    public static MusicalKey Read(string tonicName, string mode)
    {
        if (!Pitch.TryReadClass(tonicName, out var tonic, out _))
            throw new FormatException($"No such key: {tonicName}. Keys are the letters A to G, with # or b");
        int[] scale = mode switch
        {
            "major" => [0, 2, 4, 5, 7, 9, 11],
            "minor" => [0, 2, 3, 5, 7, 8, 10],
            "dorian" => [0, 2, 3, 5, 7, 9, 10],
            "mixolydian" => [0, 2, 4, 5, 7, 9, 10],
            "phrygian" => [0, 1, 3, 5, 7, 8, 10],
            _ => throw new FormatException($"No such mode: {mode}. There are major, minor, dorian, mixolydian, phrygian"),
        };
        return new MusicalKey(tonic, scale);
    }

    /// <summary>
    /// Returns the next notes of the scale above (1) or below (-1) a pitch, in a section that is transposed by <paramref name="lift"/>
    /// semitones.
    /// </summary>
    public IEnumerable<int> Steps(double from, int way, int lift) => Scale.Length == 0
        ? throw new FormatException("What leads from note to note needs the song's key: write key C major, say, above the first section")
        : Enumerable.Range(1, 24).Select(distance => (int)Math.Round(from) + distance * way)
            .Where(pitch => Scale.Contains((pitch - lift - Tonic + 120) % 12));
}

static class Harmony
{
    public static Chord At(this IReadOnlyList<(double Beat, Chord Chord)> chords, double beat) =>
        chords.LastOrDefault(c => c.Beat <= beat).Chord ?? throw new FormatException(
            "A line follows the chords, and there is no chord yet: write chords: C | F | G into this section");
}

/// <summary>A chord symbol such as "Am7", "Fmaj9", "Gsus4" or "C/E".</summary>
public sealed class Chord
{
    public string Symbol { get; }
    public int Root { get; }
    public int Bass { get; }
    public int[] Tones { get; }
    readonly int third, fifth;
    readonly int? seventh;

    public Chord(string symbol)
    {
        Symbol = symbol;
        var halves = symbol.Split('/');
        if (!Pitch.TryReadClass(halves[0], out var root, out var kind))
            throw new FormatException($"No such chord: {symbol}. Roots are the letters A to G, with # or b");
        Root = root;
        Bass = root;
        if (halves.Length > 1)
            Bass = halves.Length == 2 && Pitch.TryReadClass(halves[1], out var bass, out var more) && more == "" ? bass
                : throw new FormatException($"No such chord: {symbol}. Behind the / stands the bass note, as in C/E");

        Tones = kind switch
        {
            "" => [0, 4, 7],
            "m" => [0, 3, 7],
            "5" => [0, 7],
            "7" => [0, 4, 7, 10],
            "9" => [0, 4, 7, 10, 14],
            "13" => [0, 4, 10, 14, 21],
            "7b9" => [0, 4, 7, 10, 13],
            "7#9" => [0, 4, 7, 10, 15],
            "6" => [0, 4, 7, 9],
            "69" => [0, 4, 7, 9, 14],
            "add9" => [0, 4, 7, 14],
            "maj7" => [0, 4, 7, 11],
            "maj9" => [0, 4, 7, 11, 14],
            "m7" => [0, 3, 7, 10],
            "m6" => [0, 3, 7, 9],
            "m9" => [0, 3, 7, 10, 14],
            "m11" => [0, 3, 7, 10, 17],
            "madd9" => [0, 3, 7, 14],
            "m7b5" => [0, 3, 6, 10],
            "dim" => [0, 3, 6],
            "dim7" => [0, 3, 6, 9],
            "aug" => [0, 4, 8],
            "sus4" => [0, 5, 7],
            "sus2" => [0, 2, 7],
            "7sus4" => [0, 5, 7, 10],
            "9sus4" => [0, 5, 7, 10, 14],
            _ => throw new FormatException(
                $"No such chord: {symbol}. Behind its root stands nothing, m, 7, maj7, m7, sus4, dim or the like"),
        };

        third = Tones.FirstOrDefault(t => t is 3 or 4, Tones.FirstOrDefault(t => t is 2 or 5, 7));
        fifth = Tones.FirstOrDefault(t => t is 6 or 7 or 8, 7);
        seventh = Tones.FirstOrDefault(t => t is 9 or 10 or 11) is > 0 and var t ? t : null;
    }

    Chord(Chord other, int semitones)
    {
        Symbol = other.Symbol;
        Tones = other.Tones;
        third = other.third;
        fifth = other.fifth;
        seventh = other.seventh;
        Root = (other.Root + semitones + 12) % 12;
        Bass = (other.Bass + semitones + 12) % 12;
    }

    public Chord Up(int semitones) => new(this, semitones);

    /// <summary>Returns the chord's next note below a melody's note, at least a third away.</summary>
    public double Under(double pitch)
    {
        var note = (int)Math.Round(pitch) - 3;
        while (!Tones.Any(tone => (Root + tone) % 12 == note % 12)) note--;
        return note;
    }

    /// <summary>
    /// Returns the pitch itself if it fits the chord, which means that it is one of the chord's notes, or at least a whole tone away from
    /// all of them. Otherwise returns the closest pitch that fits.
    /// </summary>
    public double Nearest(double pitch)
    {
        for (var distance = 0; ; distance = distance > 0 ? -distance : 1 - distance)
        {
            var note = (int)Math.Round(pitch) + distance;
            if (Sounds(note) || !Sounds(note - 1) && !Sounds(note + 1)) return pitch + distance;
        }

        bool Sounds(int note) => Tones.Any(tone => (Root + tone - note) % 12 == 0);
    }

    /// <summary>
    /// Returns how many semitones a degree is above the root. Degrees that the chord doesn't contain come from the key's scale.
    /// </summary>
    public int Degree(int degree, MusicalKey key)
    {
        int octave = (degree - 1) / 7, step = (degree - 1) % 7;
        var semitones = step switch
        {
            0 => 0,
            2 => third,
            4 => fifth,
            6 when seventh is { } s => s,
            _ => FromScale(step, key),
        };
        return semitones + 12 * octave;
    }

    int FromScale(int step, MusicalKey key)
    {
        var onScale = Array.FindIndex(key.Scale, s => (key.Tonic + s) % 12 == Root);
        if (onScale < 0) return step switch { 1 => 2, 3 => 5, 5 => 9, _ => 10 };
        var index = onScale + step;
        return key.Scale[index % 7] + 12 * (index / 7) - key.Scale[onScale];
    }

    /// <summary>
    /// Returns the chord's notes, each as close as possible to the middle of the given register, so that chords flow into each other. Rich
    /// chords leave their root to the bass, and no two notes stand a semitone apart.
    /// </summary>
    public int[] Voice(int centre)
    {
        var lowest = centre - 6;
        int[] notes = [.. Tones.Skip(Tones.Length > 3 ? 1 : 0).Select(tone => lowest + ((Root + tone - lowest) % 12 + 12) % 12).Order()];
        for (var i = 0; i + 1 < notes.Length; i++)
            if (notes[i + 1] - notes[i] == 1) notes[i] += 12;
        Array.Sort(notes);
        return notes;
    }
}
