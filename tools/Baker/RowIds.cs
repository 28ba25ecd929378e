namespace Kestrine.Baker;

/// <summary>
/// Players' saves hold row numbers, so a number that was shipped stands for the same row for ever. ids.txt lists them: table,
/// number and label a line.
/// </summary>
static class RowIds
{
    public static void Check(ContentSet content, bool ship)
    {
        var file = Path.Combine(content.Folder, "ids.txt");
        // Where two branches have shipped the same row, a merge may bring its line twice.
        var shipped = File.Exists(file)
            ? File.ReadAllLines(file).Distinct().Where(line => line != "" && line[0] != '#')
                .Select(line => line.Split(' ', 3)).ToList() : [];
        var byNumber = shipped.ToDictionary(line => (line[0], line[1]), line => line[2]);
        var byLabel = shipped.ToDictionary(line => (line[0], line[2]), line => line[1]);
        var added = new List<string>();
        foreach (var (table, row, id, label) in Rows(content))
        {
            if (byNumber.TryGetValue((table, id), out var owner) && owner != label)
                content.Error(row, $"The {table} number {id} was shipped as {owner}, and players' saves hold it: {label} needs another");
            else if (byLabel.TryGetValue((table, label), out var number) && number != id)
                content.Error(row, $"{label} was shipped as {table} number {number}, and players' saves hold it: it can't be {id}");
            else if (owner is null)
                added.Add($"{table} {id} {label}");
        }
        if (ship && added.Count > 0 && !content.Findings.Any(finding => finding.IsError))
            File.AppendAllLines(file, added);
    }

    static IEnumerable<(string Table, ProtoItem Row, string Id, string Label)> Rows(ContentSet content)
    {
        foreach (var database in content.Root.GetDbs())
            foreach (var table in RecordSchema.Of(database.GetType()).Values.Where(field => field.IsTable))
                foreach (ProtoItem row in (Array)table.Get(database)!)
                    if (RecordSchema.Of(row.GetType())["id"].Get(row) is uint id)
                        yield return (table.Name, row, id.ToString(), content.LabelOf(row));
    }
}
