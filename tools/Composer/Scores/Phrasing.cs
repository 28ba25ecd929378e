namespace Composer.Scores;

/// <summary>
/// Phrases a tune as musicians would, by directives like "push lead 2,4", "late lead 3", "upbeat lead 1,5" and "breathe lead 4,8". The
/// numbers are bars of the section. The notes themselves change, so charts and instruments that double the tune follow them.
/// </summary>
sealed class Phrasing(Dictionary<string, IReadOnlyList<Note>> notes, MusicalKey key, Swing swing)
{
    double eighth = 0.5;

    public void Apply(Section section)
    {
        foreach (var words in section.Ask("breathe")) Change(section, words, otherwise: bar => bar % 2 == 0, Breathe);
        foreach (var words in section.Ask("late")) Change(section, words, otherwise: bar => bar % 4 == 3, Wait);
        foreach (var words in section.Ask("push")) Change(section, words, otherwise: bar => bar % 2 == 0, Push);
        foreach (var words in section.Ask("upbeat"))
            Change(section, words, otherwise: bar => bar % 4 == 1, (part, from, _) => LeadTo(part, from, section.Lift));
    }

    /// <summary>Whether beats are divided into three in this part, as in a jig.</summary>
    bool TurnsInThrees(List<Note> part)
    {
        return swing.Share == 0.5 && part.Count(note => IsWhole(note.Start * 3) && !IsWhole(note.Start)) > part.Count / 8;

        static bool IsWhole(double beat) => Math.Abs(beat - Math.Round(beat)) < 0.01;
    }

    delegate void Bend(List<Note> part, double from, double to);

    void Change(Section section, string[] words, Func<int, bool> otherwise, Bend how)
    {
        if (!notes.TryGetValue(words[0], out var old)) throw new FormatException($"[{section.Name}] Nobody is called '{words[0]}'");
        List<Note> part = [.. old];
        eighth = TurnsInThrees(part) ? 1.0 / 3 : 0.5;
        var bars = words.Length > 1 ? BarsOf(section, words[1]) : Enumerable.Range(1, section.Bars).Where(otherwise);
        foreach (var bar in bars) how(part, section.BeatAt(bar - 1), section.BeatAt(bar));
        notes[words[0]] = [.. part.OrderBy(note => note.Start)];
    }

    /// <summary>Returns the bars of a text like "2,4,6-8". Bars that a shorter repeat doesn't have are left out.</summary>
    public static IEnumerable<int> BarsOf(Section section, string text)
    {
        foreach (var range in text.Split(','))
        {
            int[] ends = [.. range.Split('-').Select(int.Parse)];
            for (var bar = Math.Max(1, ends[0]); bar <= Math.Min(ends[^1], section.Bars); bar++) yield return bar;
        }
    }

    /// <summary>
    /// Makes a pause of a beat for taking breath: at the end of the bar's longest note, or on the last beat if all notes are short.
    /// </summary>
    static void Breathe(List<Note> part, double from, double to)
    {
        const double Long = 1.5;
        var longest = Enumerable.Range(0, part.Count).Where(i => part[i].Start >= from - 0.6 && part[i].Start < to - 0.6)
            .OrderByDescending(i => part[i].Length).Take(1).ToArray();
        if (longest is [var at] && part[at].Length >= Long)
        {
            part[at] = part[at] with { Length = part[at].Length - 1 };
            return;
        }
        part.RemoveAll(note => note.Start >= to - 1.01 && note.Start < to - 0.01 && note.Start > from + 0.01);
        for (var i = 0; i < part.Count; i++)
            if (part[i].Start < to - 1.01 && part[i].End > to - 1) part[i] = part[i] with { Length = to - 1 - part[i].Start };
    }

    /// <summary>Delays the start of the bar's first note by an eighth. If the note is too short for that, removes it.</summary>
    void Wait(List<Note> part, double from, double to)
    {
        var begin = swing.Apply(from + eighth);
        for (var i = part.Count - 1; i >= 0; i--)
        {
            if (Math.Abs(part[i].Start - from) > 0.01) continue;
            if (part[i].End < begin + 0.2) part.RemoveAt(i);
            else part[i] = part[i] with { Start = begin, Length = part[i].End - begin };
        }
    }

    /// <summary>Starts the bar's first note an eighth before the bar. Notes at that time are shortened or removed.</summary>
    void Push(List<Note> part, double from, double to)
    {
        if (from < 1 || !part.Any(note => Math.Abs(note.Start - from) < 0.01)) return;
        var begin = swing.Apply(from - eighth);
        MakeRoom(part, begin, from);
        for (var i = 0; i < part.Count; i++)
            if (Math.Abs(part[i].Start - from) < 0.01) part[i] = part[i] with { Start = begin, Length = part[i].End - begin };
    }

    /// <summary>Adds two eighths that climb from below to the bar's first note.</summary>
    void LeadTo(List<Note> part, double from, int lift)
    {
        Note[] first = [.. part.Where(note => note.Start > from - 0.6 && note.Start < from + 0.6).OrderBy(note => note.Start).Take(1)];
        if (first.Length == 0 || from < 1) return;
        var target = Math.Min(first[0].Start, from);
        MakeRoom(part, target - 2 * eighth, target);
        int[] below = [.. key.Steps(first[0].Pitch, -1, lift).Take(2)];
        part.Add(new Note(swing.Apply(target - 2 * eighth), eighth, below[1], 0.62f));
        part.Add(new Note(swing.Apply(target - eighth), eighth, below[0], 0.7f));
    }

    static void MakeRoom(List<Note> part, double from, double to)
    {
        part.RemoveAll(note => note.Start >= from - 0.01 && note.Start < to - 0.01);
        for (var i = 0; i < part.Count; i++)
            if (part[i].Start < from && part[i].End > from) part[i] = part[i] with { Length = from - part[i].Start };
    }
}
