namespace Composer.Scores;

public static class Pitch
{
    static readonly int[] Naturals = [9, 11, 0, 2, 4, 5, 7]; // a to g

    /// <summary>Reads a note's letter and accidentals. <paramref name="rest"/> gets the text that follows them.</summary>
    public static bool TryReadClass(string text, out int pitchClass, out string rest)
    {
        pitchClass = 0;
        rest = text;
        var letter = text.Length == 0 ? ' ' : char.ToLowerInvariant(text[0]);
        if (letter is < 'a' or > 'g') return false;
        pitchClass = Naturals[letter - 'a'];
        var i = 1;
        for (; i < text.Length && text[i] is ('#' or 'b'); i++) pitchClass += text[i] == '#' ? 1 : -1;
        pitchClass = (pitchClass + 12) % 12;
        rest = text[i..];
        return true;
    }

    /// <summary>"c4" is middle C, MIDI 60.</summary>
    public static bool TryRead(string text, out int midi)
    {
        midi = 0;
        if (!TryReadClass(text, out var pitchClass, out var rest) || !int.TryParse(rest, out var octave)) return false;
        midi = (octave + 1) * 12 + pitchClass;
        if (text.StartsWith("cb", StringComparison.OrdinalIgnoreCase)) midi -= 12;
        if (text.StartsWith("b#", StringComparison.OrdinalIgnoreCase)) midi += 12;
        return true;
    }

    public static double Frequency(double midi) => 440 * Math.Pow(2, (midi - 69) / 12);
}
