namespace Composer.Scores;

/// <summary>
/// Lets a tune breathe, in a line each: "push lead 2,4", "late lead 3", "upbeat lead 1,5", "breathe lead 4,8". Bars are those of the
/// section. These change what is sung, so charts and whoever doubles the tune follow them.
/// </summary>
sealed class Phrasing(Dictionary<string, IReadOnlyList<Note>> notes, Key key, Swing swing)
{
    const double Eighth = 0.5;

    public void Apply(Section section)
    {
        foreach (var words in section.Ask("breathe")) Change(section, words, otherwise: bar => bar % 2 == 0, Breathe);
        foreach (var words in section.Ask("late")) Change(section, words, otherwise: bar => bar % 4 == 3, Wait);
        foreach (var words in section.Ask("push")) Change(section, words, otherwise: bar => bar % 2 == 0, Push);
        foreach (var words in section.Ask("upbeat"))
            Change(section, words, otherwise: bar => bar % 4 == 1, (part, from, _) => LeadTo(part, from, section.Lift));
    }

    delegate void Bend(List<Note> part, double from, double to);

    void Change(Section section, string[] words, Func<int, bool> otherwise, Bend how)
    {
        if (!notes.TryGetValue(words[0], out var old)) throw new FormatException($"[{section.Name}] Nobody is called '{words[0]}'");
        List<Note> part = [.. old];
        var bars = words.Length > 1 ? BarsOf(section, words[1]) : Enumerable.Range(1, section.Bars).Where(otherwise);
        foreach (var bar in bars) how(part, section.BeatAt(bar - 1), section.BeatAt(bar));
        notes[words[0]] = [.. part.OrderBy(note => note.Start)];
    }

    /// <summary>"2,4,6-8"</summary>
    public static IEnumerable<int> BarsOf(Section section, string text)
    {
        foreach (var range in text.Split(','))
        {
            int[] ends = [.. range.Split('-').Select(int.Parse)];
            if (ends[0] < 1 || ends[^1] > section.Bars) throw new FormatException($"[{section.Name}] has {section.Bars} bars, not '{text}'");
            for (var bar = ends[0]; bar <= ends[^1]; bar++) yield return bar;
        }
    }

    /// <summary>The bar's last beat is for taking breath.</summary>
    static void Breathe(List<Note> part, double from, double to)
    {
        part.RemoveAll(note => note.Start >= to - 1.01 && note.Start < to - 0.01 && note.Start > from + 0.01);
        for (var i = 0; i < part.Count; i++)
            if (part[i].Start < to - 1.01 && part[i].End > to - 1) part[i] = part[i] with { Length = to - 1 - part[i].Start };
    }

    /// <summary>The bar's first note comes an eighth late; a short one leaves its place to the next.</summary>
    void Wait(List<Note> part, double from, double to)
    {
        var begin = swing.Apply(from + Eighth);
        for (var i = part.Count - 1; i >= 0; i--)
        {
            if (Math.Abs(part[i].Start - from) > 0.01) continue;
            if (part[i].End < begin + 0.2) part.RemoveAt(i);
            else part[i] = part[i] with { Start = begin, Length = part[i].End - begin };
        }
    }

    /// <summary>The bar's first note comes an eighth before it, and whoever stood there makes room.</summary>
    void Push(List<Note> part, double from, double to)
    {
        if (from < 1 || !part.Any(note => Math.Abs(note.Start - from) < 0.01)) return;
        var begin = swing.Apply(from - Eighth);
        MakeRoom(part, begin, from);
        for (var i = 0; i < part.Count; i++)
            if (Math.Abs(part[i].Start - from) < 0.01) part[i] = part[i] with { Start = begin, Length = part[i].End - begin };
    }

    /// <summary>Two eighths climb from below to the bar's first note.</summary>
    void LeadTo(List<Note> part, double from, int lift)
    {
        Note[] first = [.. part.Where(note => note.Start > from - 0.6 && note.Start < from + 0.6).OrderBy(note => note.Start).Take(1)];
        if (first.Length == 0 || from < 1) return;
        var target = Math.Min(first[0].Start, from);
        MakeRoom(part, target - 2 * Eighth, target);
        int[] below = [.. key.Steps(first[0].Pitch, -1, lift).Take(2)];
        part.Add(new Note(swing.Apply(target - 2 * Eighth), Eighth, below[1], 0.62f));
        part.Add(new Note(swing.Apply(target - Eighth), Eighth, below[0], 0.7f));
    }

    static void MakeRoom(List<Note> part, double from, double to)
    {
        part.RemoveAll(note => note.Start >= from - 0.01 && note.Start < to - 0.01);
        for (var i = 0; i < part.Count; i++)
            if (part[i].Start < from && part[i].End > from) part[i] = part[i] with { Length = from - part[i].Start };
    }
}
