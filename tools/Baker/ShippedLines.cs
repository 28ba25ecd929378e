namespace Kestrine.Baker;

/// <param name="Number">The line's number in the file.</param>
/// <param name="Words">The last one holds the rest of the line.</param>
sealed record ShippedLine(int Number, string[] Words)
{
    public override string ToString() => string.Join(' ', Words);
}

/// <summary>
/// A list of what was shipped, a line each. Where two branches have shipped the same, a merge may bring its line twice; where they have shipped
/// different things under one name, it brings both.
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
        (this.content, file) = (content, Path.Combine(content.Folder, name));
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

    /// <summary>False before anything was shipped.</summary>
    public bool Exists { get; }

    /// <summary>
    /// Returns the lines by a key that may occur only once. Of two lines with the same key, the one that agrees with the content is kept.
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
    /// Refuses names that couldn't be read from the list again, since what is shipped stays there for ever. Each row is reported once.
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
