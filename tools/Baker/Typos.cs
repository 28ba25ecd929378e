namespace Kestrine.Baker;

/// <summary>Finds the name that an author probably meant when they wrote an unknown one.</summary>
static class Typos
{
    /// <summary>Returns the end of a message, which suggests the most similar name. Empty if none is similar enough.</summary>
    public static string Suggest(string name, IEnumerable<string> names) =>
        FindNearest(name, names) is { } near ? $"; did you mean {near}?" : "";

    public static string? FindNearest(string name, IEnumerable<string> names)
    {
        var near = names.Select(other => (Name: other, Typos: Count(name.ToLowerInvariant(), other.ToLowerInvariant())))
            .DefaultIfEmpty((Name: "", Typos: int.MaxValue)).MinBy(static other => other.Typos);
        return near.Typos <= Math.Min(2, name.Length / 2) ? near.Name : null;
    }

    /// <summary>Returns how many letters must be added, left out or changed to correct a name.</summary>
    static int Count(string written, string meant)
    {
        int[] row = [.. Enumerable.Range(0, meant.Length + 1)];
        for (var i = 1; i <= written.Length; i++)
        {
            var before = row[0];
            row[0] = i;
            for (var j = 1; j <= meant.Length; j++)
                (before, row[j]) = (row[j], Math.Min(Math.Min(row[j], row[j - 1]) + 1, before + (written[i - 1] == meant[j - 1] ? 0 : 1)));
        }
        return row[^1];
    }
}
