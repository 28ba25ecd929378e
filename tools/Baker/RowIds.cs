namespace Kestrine.Baker;

/// <summary>
/// Players' saves contain row ids, so an id that was shipped stands for the same row for ever. Each line of ids.txt has a shipped row: its
/// table, id and label.
/// </summary>
static class RowIds
{
    public static void Check(ContentSet content)
    {
        var rows = Rows(content).ToList();
        var present = rows.Select(static row => $"{row.Table} {row.Id} {row.Label}").ToHashSet();

        ShippedLines shipped = new(content, "ids.txt", words: 3);
        var byNumber = shipped.IndexBy(static line => $"{line.Words[0]} {line.Words[1]}", line => present.Contains(line.ToString()));
        var byLabel = shipped.IndexBy(static line => $"{line.Words[0]} {line.Words[2]}", line => present.Contains(line.ToString()));

        var added = new List<string>();
        foreach (var (table, row, id, label) in rows)
        {
            var owner = byNumber.GetValueOrDefault($"{table} {id}")?.Words[2];
            if (owner is not null && owner != label)
                content.Error(row, $"The {table} number {id} was shipped as {owner}, and players' saves hold it: {label} needs another");
            else if (byLabel.GetValueOrDefault($"{table} {label}")?.Words[1] is { } number && number != id)
                content.Error(row, $"{label} was shipped as {table} number {number}, and players' saves hold it: it can't be {id}");
            else if (owner is null)
                added.Add($"{table} {id} {label}");
        }
        if (added.Count > 0) shipped.Add(added);
    }

    static IEnumerable<(string Table, ProtoItem Row, string Id, string Label)> Rows(ContentSet content)
    {
        foreach (var database in content.Root.GetDbs())
            foreach (var table in RecordSchema.Of(database.GetType()).Values.Where(field => field.IsTable))
                foreach (ProtoItem row in (Array)table.Get(database)!)
                    // A row without an id or a label has been reported already.
                    if (RecordSchema.Of(row.GetType())["id"].Get(row) is > 0u and var id && content.LabelOf(row) is { Length: > 0 } label)
                        yield return (table.Name, row, id.ToString(), label);
    }
}
