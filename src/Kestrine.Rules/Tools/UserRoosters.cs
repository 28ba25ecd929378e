namespace Kestrine.Rules.Tools;

/// <summary>
/// Markers for things that are new to the player, and dates at which the player saw things. For most kinds, a stored key means that the
/// thing is new; the key is removed when the player sees it.
/// </summary>
public sealed partial class UserRoosters(MyProfileTO profileTO)
{
    /// <summary>The maximum number of markers without a date. Beyond this, the oldest are dropped.</summary>
    public const int MaxRecords = 100;
    const int MaxStringDates = 101, MaxDates = 201;

    public PlayerRoostersTO Data { get; } = profileTO.roosters ??= new(profileTO.Root);

    public List<string> QueryStrings => Data.queryStrings;
    public List<DatedRoosterStringKeyItem> StringDates => Data.stringdates;

    public bool Contains(RoosterQuery query) => !query.IsEmpty && QueryStrings.Exists(query.Matches);

    /// <summary>Whether a marker with this start and end is stored, without concatenating its key.</summary>
    public bool Contains(string startString, string endString) => QueryStrings.Exists(key => IsKey(key, startString, endString));

    public int SearchCount(RoosterQuery query) => query.IsEmpty ? 0 : QueryStrings.Count(query.Matches);

    /// <summary>Returns the matching markers, the newest first.</summary>
    public List<RoosterQuery> Search(RoosterQuery query) =>
        query.IsEmpty ? [] : [.. Enumerable.Reverse(QueryStrings).Where(query.Matches).Select(key => new RoosterQuery(key, false))];

    /// <summary>Returns when the player saw the matching things. The entry that was added last comes first.</summary>
    public List<DatedRoosterStringKeyItem> SearchSeenDate(RoosterQuery query) =>
        query.IsEmpty ? [] : [.. Enumerable.Reverse(StringDates).Where(item => query.Matches(item.key))];

    public DateTime? GetSeenDate(string? key) => StringDates.Find(item => item.key == key)?.date;

    public DateTime? GetSeenDate(string? startString, string endString) =>
        string.IsNullOrEmpty(startString) ? null : StringDates.FindLast(item => IsKey(item.key, startString, endString))?.date;

    /// <summary>Returns when the player last saw things of this type, or <see cref="DateTime.MinValue"/> if never.</summary>
    public DateTime GetSeenDate(DatedRoosterType type) => Data.dates.Find(item => item.key == (int)type)?.date ?? DateTime.MinValue;

    public void Cmd_Add(RoosterQuery query)
    {
        if (query.IsEmpty) return;
        if (query.OpenEnded) throw new ArgumentException("Can't add wildcard query." + query.Query);
        if (QueryStrings.Contains(query.Query!)) return;
        QueryStrings.Add(query.Query!);
        QueryStrings.RemoveRange(0, Math.Max(0, QueryStrings.Count - MaxRecords));
    }

    public void Cmd_MarkSeen(RoosterQuery query)
    {
        if (!query.IsEmpty) QueryStrings.RemoveAll(query.Matches);
    }

    public void Cmd_MarkSeenDated(string key, DateTime seenTime)
    {
        if (StringDates.Find(item => item.key == key) is { } known)
        {
            known.date = seenTime;
            return;
        }
        MakeRoom(StringDates, MaxStringDates, item => item.date);
        StringDates.Add(new(Data.Root) { key = key, date = seenTime });
    }

    public void Cmd_MarkSeenDated(DatedRoosterType type, DateTime seenTime)
    {
        if (Data.dates.Find(item => item.key == (int)type) is { } known)
        {
            known.date = seenTime;
            return;
        }
        MakeRoom(Data.dates, MaxDates, item => item.date);
        Data.dates.Add(new(Data.Root) { key = (int)type, date = seenTime });
    }

    public void Cmd_RemoveSeenDated(RoosterQuery query)
    {
        if (!query.IsEmpty) StringDates.RemoveAll(item => query.Matches(item.key));
    }

    /// <summary>Removes the markers that match the wildcard, except the valid ones.</summary>
    public void Cmd_SanitiseRoosters(RoosterQuery wildcardQuery, IReadOnlyCollection<RoosterQuery> validQueries)
    {
        if (!wildcardQuery.IsEmpty)
            QueryStrings.RemoveAll(key => wildcardQuery.Matches(key) && !validQueries.Any(valid => valid.Query == key));
    }

    /// <summary>Removes the markers that begin with startString, except those with a valid end.</summary>
    public void Cmd_SanitiseRoosters(string startString, IReadOnlyCollection<string> validEndStrings) =>
        QueryStrings.RemoveAll(key => IsOutdated(key, startString, validEndStrings));

    public void Cmd_SanitiseDates(string startString, IReadOnlyCollection<string> validEndStrings) =>
        StringDates.RemoveAll(item => IsOutdated(item.key, startString, validEndStrings));

    static bool IsOutdated(string key, string start, IReadOnlyCollection<string> validEnds) =>
        key.StartsWith(start, StringComparison.Ordinal) && !validEnds.Any(end => IsKey(key, start, end));

    static bool IsKey(string key, string start, string end) => key.Length == start.Length + end.Length
        && key.StartsWith(start, StringComparison.Ordinal) && key.EndsWith(end, StringComparison.Ordinal);

    /// <summary>Drops the entries with the oldest dates until there is room for a new one.</summary>
    static void MakeRoom<T>(List<T> items, int max, Func<T, DateTime> getDate)
    {
        while (items.Count >= max) items.Remove(items.MinBy(getDate)!);
    }
}
