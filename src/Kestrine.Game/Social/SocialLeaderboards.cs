namespace Kestrine.Game.Social;

/// <summary>
/// Caches rankings that are too long to be loaded as a whole. They are loaded page by page while the player scrolls, with placeholders for
/// the rows that are being loaded.
/// </summary>
public sealed class SocialLeaderboards
{
    const string Channel = "Leaderboards";
    /// <summary>Time after which an unanswered request is repeated.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);
    /// <summary>Time after an error until the next request.</summary>
    static readonly TimeSpan PauseAfterError = TimeSpan.FromSeconds(5);

    public sealed class LeaderboardCacheData(bool isFriendsList)
    {
        /// <summary>The ranking's rows. The list is refilled but never replaced, since screens keep a reference to it.</summary>
        public List<LeaderboardDataEntry> List { get; } = [];
        /// <summary>The user's own row, with the rank that the server has sent.</summary>
        public LeaderboardDataEntry? PlayerEntry { get; set; }
        public DateTime LastLoadedTime { get; set; }
        /// <summary>Whether the ranking must be reloaded, however recently it was loaded.</summary>
        public bool IsExpired { get; set; }
        public bool IsFriendsList => isFriendsList;
        public bool ReachedEnd { get; set; }
        public DateTime NextTry { get; set; }
        /// <summary>
        /// The player's row, if it was added on this device because the server hasn't sent it yet. It isn't counted when the next page is
        /// requested.
        /// </summary>
        public LeaderboardDataEntry? AddedSelf { get; set; }

        public bool IsLoading => List is [.., { Loaded: false }];
        public void RemovePlaceholders() => List.RemoveAll(static row => !row.Loaded);
    }

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly LeaderboardNaming leaderboardNaming = null!;
    [Inject] readonly IMorvicTime time = null!;
    [Inject] readonly Signal<GetLeaderboardWithViewsEvent> load = null!;
    [Inject] readonly Signal<LeaderboardListChangedEvent> listChanged = null!;

    readonly Dictionary<string, LeaderboardCacheData> leaderboards = [];

    LeaderboardsConfig Settings => gameConfig.leaderboardsConfig;

    [Inject]
    void Listen(Signal<HighScoreChangedEvent> highScoreChanged, Signal<SocialConnectionListChanged> connectionsChanged)
    {
        highScoreChanged.Add(change => ForgetRanksOf(change.Song));
        connectionsChanged.Add(_ => ExpireFriendLists(leaderboards.Values));
    }

    public static string GetKey(LeaderboardInfo leaderboard) =>
        leaderboard.LeaderboardName + (leaderboard.FriendsOnly ? "-friendsOnly" : "");
    public bool HasLeaderboardCached(LeaderboardInfo leaderboard) => leaderboards.ContainsKey(GetKey(leaderboard));
    public LeaderboardCacheData? GetDataForLeaderboard(LeaderboardInfo leaderboard) => leaderboards.GetValueOrDefault(GetKey(leaderboard));
    public void RemoveEntryKey(LeaderboardInfo leaderboard) => leaderboards.Remove(GetKey(leaderboard));

    public void ClearLeaderboard(LeaderboardInfo leaderboard)
    {
        if (GetDataForLeaderboard(leaderboard) is not { } data) return;
        data.List.Clear();
        data.ReachedEnd = false;
        data.AddedSelf = null;
        data.IsExpired = false;
    }

    public bool ClearLeaderboardIfExpired(LeaderboardInfo leaderboard)
    {
        if (GetDataForLeaderboard(leaderboard) is not { } data
            || !data.IsExpired && time.ExecutionTimestamp - data.LastLoadedTime <= Settings.clearCacheDuration) return false;
        ClearLeaderboard(leaderboard);
        Logger.Info("Cleared leaderboard cache as the data has expired.");
        return true;
    }

    /// <summary>Returns the rows that are loaded already, and requests more if needed.</summary>
    /// <param name="targetTotalListCount">The number of rows that are needed. 0 or negative for all.</param>
    public SyncResult TryLoadNext(LeaderboardInfo leaderboard, int targetTotalListCount, Action<SyncResult>? onLoaded = null)
    {
        var key = GetKey(leaderboard);
        if (!leaderboards.TryGetValue(key, out var data)) leaderboards[key] = data = new(leaderboard.FriendsOnly);
        var now = time.ExecutionTimestamp;
        if (data.IsLoading && now - data.LastLoadedTime > Patience) data.RemovePlaceholders();

        var count = data.List.Count;
        if (data.ReachedEnd || data.IsLoading || now < data.NextTry || targetTotalListCount > 0 && count >= targetTotalListCount)
        {
            SyncResult result = new(false, data.List, data.PlayerEntry);
            onLoaded?.Invoke(result);
            return result;
        }

        var fetchCount = targetTotalListCount > 0 ? Math.Min(Settings.countPerFetch, targetTotalListCount - count) : Settings.countPerFetch;
        for (var i = Math.Min(fetchCount, Math.Max(1, Settings.numLoadingRows)); i > 0; i--)
            data.List.Add(new() { Position = data.List.Count + 1 });

        data.LastLoadedTime = now;
        var awaited = data.List[count];
        load.Dispatch(new(
            leaderboard, data.AddedSelf is null ? count : count - 1, fetchCount,
            answer => OnDataLoaded(leaderboard, data, awaited, answer, onLoaded)));
        return new(false, data.List, data.PlayerEntry);
    }

    void OnDataLoaded(
        LeaderboardInfo leaderboard, LeaderboardCacheData data, LeaderboardDataEntry awaited, LeaderboardWithViews_Resp answer,
        Action<SyncResult>? onLoaded)
    {
        // The answer is outdated if the ranking was removed, cleared or requested again meanwhile.
        if (GetDataForLeaderboard(leaderboard) != data || !data.List.Contains(awaited))
        {
            var startIndex = awaited.Position - 1;
            if (data.List.Count > startIndex && data.List[startIndex].Loaded)
                Logger.Warn($"Not expecting to receive data for index {startIndex}. supposed to be loaded already");
            onLoaded?.Invoke(new(true, []));
            return;
        }

        data.RemovePlaceholders();
        if (answer.isError)
        {
            Logger.WarnCh(Channel, "LeaderboardWithViews_Resp.IsError for leaderboard with key ", GetKey(leaderboard));
            data.NextTry = time.ExecutionTimestamp + PauseAfterError;
            onLoaded?.Invoke(new(true, data.List, data.PlayerEntry));
            return;
        }

        if (answer.playerLeaderboardInfo is { } own)
        {
            var entry = data.PlayerEntry ??= new() { Loaded = true, Player = socialPlayers.User };
            entry.Position = own.position;
            entry.Percentile = own.percentile;
            entry.Score = own.score;
        }
        if (data.AddedSelf is { } added && Array.Exists(answer.results, result => result.player!.clide == socialPlayers.User.Clide))
        {
            data.List.Remove(added);
            data.AddedSelf = null;
        }

        foreach (var result in answer.results)
            data.List.Add(new() { Loaded = true, Player = socialPlayers.UpdateOrCreatePlayer(result.player!), Score = result.score });
        if (data.IsFriendsList && GetOwnScore(leaderboard) is > 0 and var ownScore)
            data.AddedSelf = AddSelfToListIfRequired(data.List, ownScore) ?? data.AddedSelf;

        data.ReachedEnd = answer.results.Length == 0;
        SortAndReassignPositions(data.List);
        // A row that was added here doesn't show the player's rank, since rows before it may not be loaded yet.
        if (data.PlayerEntry != null && data.List.Find(row => row.Player == socialPlayers.User) is { } row && row != data.AddedSelf)
            data.PlayerEntry.Position = row.Position;

        listChanged.Dispatch(new(leaderboard, data.List, data.PlayerEntry));
        onLoaded?.Invoke(new(false, data.List, data.PlayerEntry));
    }

    /// <returns>The new row, or null if the player was already in the list.</returns>
    public LeaderboardDataEntry? AddSelfToListIfRequired(List<LeaderboardDataEntry> list, int score)
    {
        if (list.Exists(row => row.Player == socialPlayers.User)) return null;
        LeaderboardDataEntry own = new() { Loaded = true, Player = socialPlayers.User, Score = score };
        list.Add(own);
        return own;
    }

    /// <summary>Returns the player's score according to their own profile, not the ranking.</summary>
    public int GetOwnScore(LeaderboardInfo leaderboard) => leaderboard.Beatmap is { } beatmap
        ? userBeatmaps.GetOwnedBeatmap(beatmap)?.HighestScore?.absoluteScore ?? 0
        : userBeatmaps.CalculateTotalSongsScore(leaderboard.BeatmapType).absoluteScore;

    /// <summary>Sorts rows by score, the best first, and placeholders last.</summary>
    public static int Sort(LeaderboardDataEntry x, LeaderboardDataEntry y) => (y.Loaded, y.Score).CompareTo((x.Loaded, x.Score));

    /// <summary>Sorts the rows and numbers them. Rows with equal scores keep their order.</summary>
    public static void SortAndReassignPositions(List<LeaderboardDataEntry> list)
    {
        LeaderboardDataEntry[] sorted = [.. list.Order(Comparer<LeaderboardDataEntry>.Create(Sort))];
        for (var i = 0; i < sorted.Length; i++)
        {
            list[i] = sorted[i];
            list[i].Position = i + 1;
        }
    }

    void ForgetRanksOf(BeatmapTemplate? beatmap)
    {
        foreach (var friendsOnly in new[] { false, true })
        {
            foreach (var type in Enum.GetValues<BeatmapVariantType>())
                RemoveEntryKey(leaderboardNaming.GetGlobalLeaderboardInfo(type, friendsOnly));
            if (beatmap != null) RemoveEntryKey(leaderboardNaming.GetBeatmapLeaderboardInfo(beatmap, friendsOnly));
        }
    }

    /// <summary>Marks rankings among friends as expired, since the player's friends have changed.</summary>
    public void ExpireFriendLists(IReadOnlyCollection<LeaderboardCacheData> cached)
    {
        var expired = cached.Where(static data => data.IsFriendsList).ToList();
        foreach (var data in expired) data.IsExpired = true;
        if (expired.Count > 0) Logger.Info($"Expired {cached.Count} friend leaderboard caches due to social list changing");
    }
}

/// <summary>Requests a part of a ranking, with the players' profiles.</summary>
public readonly record struct GetLeaderboardWithViewsEvent(
    LeaderboardInfo Leaderboard, int StartIndex, int Count, Action<LeaderboardWithViews_Resp>? ResultCallback);

public readonly record struct LeaderboardListChangedEvent(
    LeaderboardInfo Leaderboard, List<LeaderboardDataEntry> Entries, LeaderboardDataEntry? PlayerEntry);
