namespace Kestrine.Rules.LiveOps;

/// <summary>One run of an authored season or event.</summary>
public sealed record LiveOpsRun(TesselItem Row, uint Id, string Label, DateTime Start, DateTime End)
{
    public bool Overlaps(LiveOpsRun other) => Start < other.End && other.Start < End;
}

/// <summary>
/// Calculates when seasons and events run. The authored rows form a round of whole weeks, which is repeated. Changes are made by adding a
/// new round with its own first day, or a row that runs once: neither alters earlier dates or numbers.
/// </summary>
public static class LiveOpsRounds
{
    const int DaysPerWeek = 7;

    sealed record Row(TesselItem Item, uint Id, string Label, DateTime Start, DateTime End, bool BeginsRound, bool Once);

    /// <summary>Only one season runs at a time: a one-time season shortens or replaces the repeated ones.</summary>
    public static IReadOnlyList<LiveOpsRun> Find(IEnumerable<LiveOpsSeasonTemplate> seasons, DateTime until) => Find([.. seasons.Select(
        static row => new Row(row, row.id, row.idLabel, row.startTime, row.endTime, row.beginsRound, row.once))], until, Shorten);

    /// <summary>
    /// Finds the runs of events of one kind. Players take part in one at a time, so a repeated event is left out if a one-time event
    /// overlaps it.
    /// </summary>
    public static IReadOnlyList<LiveOpsRun> Find(IEnumerable<BaseLiveOpsEventTemplate> kind, DateTime until) => Find([.. kind.Select(
        static row => new Row(row, row.id, row.idLabel, row.startTime, row.endTime, row.beginsRound, row.once))], until,
        static (run, once) => run.Overlaps(once) ? run with { End = run.Start } : run);

    static LiveOpsRun Shorten(LiveOpsRun run, LiveOpsRun once)
    {
        if (!run.Overlaps(once)) return run;
        return run.Start < once.Start ? run with { End = once.Start } : run with { Start = once.End };
    }

    static IReadOnlyList<LiveOpsRun> Find(Row[] rows, DateTime until, Func<LiveOpsRun, LiveOpsRun, LiveOpsRun> makeRoom)
    {
        var once = rows.Where(static row => row.Once).OrderBy(static row => row.Start)
            .Select(static row => new LiveOpsRun(row.Item, row.Id, row.Label, row.Start, row.End)).ToList();
        return [.. Repeat([.. rows.Where(static row => !row.Once)], until).Select(run => once.Aggregate(run, makeRoom))
            .Where(static run => run.Start < run.End).Concat(once).OrderBy(static run => run.Start)];
    }

    /// <summary>Repeats the rows of each round until the next round's first day.</summary>
    static IEnumerable<LiveOpsRun> Repeat(Row[] rows, DateTime until)
    {
        var number = 0;
        for (int first = 0, next; first < rows.Length; first = next)
        {
            next = Array.FindIndex(rows, first + 1, static row => row.BeginsRound);
            if (next < 0) next = rows.Length;
            var end = next < rows.Length ? rows[next].Start : DateTime.MaxValue;
            var round = rows[first..next];
            var weeks = Math.Max(1, Math.Ceiling((round.Max(static row => row.End) - round[0].Start).TotalDays / DaysPerWeek));

            for (var turn = 0; ; turn++)
            {
                var row = round[turn % round.Length];
                var shift = TimeSpan.FromDays(turn / round.Length * weeks * DaysPerWeek);
                if (row.Start + shift > until || row.Start + shift >= end) break;
                yield return new(row.Item, rows[0].Id + (uint)number, $"{row.Label}-{++number}", row.Start + shift, row.End + shift);
            }
        }
    }
}
