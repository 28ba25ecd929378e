namespace Kestrine.Baker;

/// <param name="Number">The line's number in the file.</param>
/// <param name="Words">The line's words. The last entry may contain several, with their spaces.</param>
sealed record ShippedLine(int Number, string[] Words)
{
    public override string ToString() => string.Join(' ', Words);
}

/// <summary>
/// A list of what was shipped, with a line for each thing. If two branches have shipped the same thing, a merge may leave its line twice.
/// If they have shipped different things under one name, both lines stay.
/// </summary>
sealed class ShippedLines
{
    /// <summary>Signs with which no name may begin: the first marks a comment, and the others the conflicts that a merge leaves.</summary>
    const string Signs = "#<=>|";

    readonly ContentSet content;
    readonly string file;
    readonly List<ShippedLine> lines = [];

    public ShippedLines(ContentSet content, string name, int words)
    {
        this.content = content;
        file = Path.Combine(content.Folder, name);
        if (!File.Exists(file)) return;
        Exists = true;
        HashSet<string> known = [];
        foreach (var (index, text) in File.ReadAllLines(file).Index())
        {
            if (text == "" || text[0] == '#' || !known.Add(text)) continue;
            ShippedLine line = new(index + 1, text.Split(' ', words));
            if (line.Words.Length == words && !Signs.Contains(text[0])) lines.Add(line);
            else Tell(line, $"\"{text}\" is no line of this list: take it out");
        }
    }

    /// <summary>Whether anything was shipped yet.</summary>
    public bool Exists { get; }

    /// <summary>
    /// Returns the lines by their keys. If a merge has left two lines with the same key, one is reported as a mistake. The other one, which
    /// agrees with the content if possible, is returned.
    /// </summary>
    public Dictionary<string, ShippedLine> IndexBy(Func<ShippedLine, string> key, Func<ShippedLine, bool> isSo)
    {
        Dictionary<string, ShippedLine> index = [];
        foreach (var line in lines.ToArray())
        {
            if (index.TryAdd(key(line), line)) continue;
            var first = index[key(line)];
            var (right, wrong) = isSo(line) && !isSo(first) ? (line, first) : (first, line);
            index[key(line)] = right;
            lines.Remove(wrong);
            Tell(wrong, $"Two branches have shipped this differently: take out this line, \"{wrong}\","
                + $" since line {right.Number} says \"{right}\"");
        }
        return index;
    }

    /// <summary>
    /// Reports names that couldn't be read back from the list. They must not get into it, since shipped names stay there for ever. Each row
    /// is reported once.
    /// </summary>
    public void CheckNames(IEnumerable<(TesselItem Row, string Name)> names)
    {
        var wrong = names.Where(static entry => entry.Name.Any(char.IsWhiteSpace) || Signs.Any(entry.Name.StartsWith));
        foreach (var (row, name) in wrong.DistinctBy(static entry => entry.Row))
            content.Error(row, $"\"{name}\" can't be shipped under this name: it has a space, or begins with one of {Signs}");
    }

    public void Tell(ShippedLine line, string text) => content.Add(new(file, line.Number, 1, text));

    public void Add(IEnumerable<string> added) => content.Shipping.Add(() => File.AppendAllLines(file, added));
    public void Replace(IEnumerable<string> all) => content.Shipping.Add(() => File.WriteAllLines(file, all));
}
