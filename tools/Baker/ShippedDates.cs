using Kestrine.Rules.LiveOps;

namespace Kestrine.Baker;

/// <summary>
/// Checks that a season or an event keeps its dates and its id while it runs, and from some days before its start: otherwise, players would
/// lose their progress. Later dates are computed from the rows that were shipped, so these rows must not change. Each line of calendar.txt
/// has one such row: table, id, label, kind, start and end. The kind is "once" for a one-time season or event, "first" for a row that
/// begins a round, and "round" for the round's other rows.
/// </summary>
sealed class ShippedDates(ContentSet content, DateTime now)
{
    /// <summary>An event may be announced to players up to this many days before its start.</summary>
    const int DaysAnnounced = 7;
    const int DaysShown = 28;

    readonly DateTime soon = now.AddDays(DaysAnnounced);

    /// <summary>A season or an event, as its author wrote it.</summary>
    sealed record Row(TesselItem Item, string Key, string Label, string Dates, DateTime Start, DateTime End, bool BeginsRound, bool Once)
    {
        public override string ToString() => $"{Key} {Label} {Dates}";
    }

    public void Check()
    {
        Row[] seasons = [.. content.Get<LiveOpsSeasonConfig>().Seasons.Select(static row => Describe(
            "Seasons", row, row.id, row.idLabel, row.startTime, row.endTime, row.beginsRound, row.once))];
        var kinds = content.Get<LiveOpsEventConfig>().LiveOpsEvents.Where(static row => row is not LiveOpsSongShuffleEventTemplate)
            .GroupBy(static row => row.GetType(), static row => Describe(
                "LiveOpsEvents", row, row.id, row.idLabel, row.startTime, row.endTime, row.beginsRound, row.once)).ToList();
        List<Row> all = [.. seasons, .. kinds.SelectMany(static kind => kind)];

        ShippedLines list = new(content, "calendar.txt", words: 4);
        list.CheckNames(all.Select(static row => (row.Item, row.Label)));
        var shipped = !list.Exists ? null : list.IndexBy(
            static line => $"{line.Words[0]} {line.Words[1]}", line => all.Exists(row => row.ToString() == line.ToString()));

        CheckRows(seasons, shipped, (rows, until) => LiveOpsRounds.Find(rows.Cast<LiveOpsSeasonTemplate>(), until));
        foreach (var kind in kinds)
            CheckRows([.. kind], shipped, (rows, until) => LiveOpsRounds.Find(rows.Cast<BaseLiveOpsEventTemplate>(), until));
        foreach (var (key, line) in shipped ?? [])
            if (!all.Exists(row => row.Key == key) && GetStart(line) <= soon)
                list.Tell(line, $"{line.Words[2]} was shipped, and dates are counted from it: its row stays."
                    + " What is to come instead begins a new round");

        var unseen = shipped == null ? []
            : all.FindAll(row => row.Once && !shipped.ContainsKey(row.Key)
                && DateTime.UnixEpoch < row.Start && row.Start < row.End && row.End <= now);
        // Only warnings: errors would break builds by themselves as time passes.
        foreach (var row in unseen)
            content.Warn(row.Item, $"{row.Label} is over since {row.End:yyyy-MM-dd}, and nobody has seen it,"
                + " since it wasn't shipped before: give it other days, or take it out");

        list.Replace(["# The seasons and events that were shipped. The baker writes this list, and rejects content that contradicts it.",
            .. all.Except(unseen).Select(static row => row.ToString())]);
    }

    static DateTime GetStart(ShippedLine line) => (DateTime)Values.Parse(line.Words[3].Split(' ')[1], typeof(DateTime));

    static Row Describe(
        string table, TesselItem item, uint id, string label, DateTime start, DateTime end, bool beginsRound, bool once)
    {
        var kind =
            once ? "once"
            : beginsRound ? "first"
            : "round";
        return new(
            item, $"{table} {id}", label, $"{kind} {start:yyyy-MM-ddTHH:mm} {end:yyyy-MM-ddTHH:mm}", start, end, beginsRound, once);
    }

    void CheckRows(Row[] rows, Dictionary<string, ShippedLine>? shipped,
        Func<IEnumerable<TesselItem>, DateTime, IReadOnlyList<LiveOpsRun>> find)
    {
        // Rows without a readable date are reported elsewhere. Here they would count as rows from 1970, and move all others.
        rows = [.. rows.Where(static row => row.Start > DateTime.UnixEpoch && row.End > DateTime.UnixEpoch)];
        if (rows.Length == 0) return;

        var after = find(rows.Select(static row => row.Item), soon.AddYears(1));
        foreach (var run in after.Where(run => run.End > now && run.Start < now.AddDays(DaysShown)))
            content.Notes.Add($"{run.Start:yyyy-MM-dd} to {run.End:yyyy-MM-dd}  {run.Label}");
        if (shipped == null) return;

        var isOld = true;
        foreach (var row in rows)
        {
            var isShipped = shipped.TryGetValue(row.Key, out var before);
            if (row is { BeginsRound: true, Once: false }) isOld = isShipped;
            if (before is not null && before.Words[3] != row.Dates && GetStart(before) <= soon)
                content.Error(row.Item, $"{row.Label} was shipped as \"{before.Words[3]}\", and dates are counted from it:"
                    + " it stays as it was. What is to change comes in a new round: write it below, with beginsRound=\"true\"");
            else if (!isShipped && isOld && !row.Once)
                content.Error(row.Item, $"{row.Label} would move the dates of all that is to come: begin a new round with it"
                    + " (beginsRound=\"true\"), or let it come once (once=\"true\")");
        }

        foreach (var row in rows.Where(static row => row is { BeginsRound: true, Once: false }))
            foreach (var run in after.Where(run => run.Start < row.Start && row.Start < run.End))
                content.Error(row.Item, $"{row.Label} would cut short {run.Label}: let it begin when that ends, {run.End:yyyy-MM-dd}");

        if (content.Findings.Any(static finding => finding.IsError)) return;
        var added = rows.Where(row => !shipped.ContainsKey(row.Key) && (row.Once || row.BeginsRound)).ToList();
        foreach (var run in find(rows.Where(row => shipped.ContainsKey(row.Key)).Select(static row => row.Item), soon.AddYears(1))
            .Where(run => run.End > now && !after.Contains(run)))
        {
            if (run.Start <= soon)
                content.Error(added.Find(row => row.Start < run.End)?.Item,
                    $"This would cut short {run.Label}, which players know to run from {run.Start:yyyy-MM-dd} to {run.End:yyyy-MM-dd}:"
                    + $" let it begin on {run.End:yyyy-MM-dd} or later");
            else if (added.Find(row => row.Once && row.Start < run.End && run.Start < row.End) is { } once)
                content.Notes.Add($"{once.Label} takes days from {run.Label}, {run.Start:yyyy-MM-dd} to {run.End:yyyy-MM-dd}");
        }
    }
}
