using System.Collections;
using Kestrine.Game.Commands;

namespace Kestrine.Game.Social;

/// <summary>Rankings of the player among their friends, by song. They are short, and loaded as a whole.</summary>
public sealed class FriendLeaderboards
{
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly SocialLeaderboards socialLeaderboards = null!;
    [Inject] readonly LeaderboardNaming leaderboardNaming = null!;
    [Inject] readonly UserFriendBrags userFriendBrags = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly IMorvicTime time = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly Signal<GetLeaderboardEvent> load = null!;
    [Inject] readonly Signal<RequestSocialPlayerLoadEvent> loadPlayer = null!;
    [Inject] readonly Signal<LeaderboardListChangedEvent> listChanged = null!;

    /// <summary>Lists are updated in place, since screens keep references to them.</summary>
    readonly Dictionary<string, SocialLeaderboards.LeaderboardCacheData> entriesByName = [];

    [Inject]
    void Listen(Signal<HighScoreChangedEvent> highScoreChanged, Signal<SocialConnectionListChanged> connectionsChanged)
    {
        highScoreChanged.Add(RaiseOwnRow);
        connectionsChanged.Add(_ => socialLeaderboards.ExpireFriendLists(entriesByName.Values));
    }

    void RaiseOwnRow(HighScoreChangedEvent change)
    {
        if (change is not { Song: { } beatmap, NewHighScore: { } score }) return;
        var leaderboard = leaderboardNaming.GetBeatmapLeaderboardInfo(beatmap, friendsOnly: true);
        if (GetCachedLeaderboard(leaderboard).Find(row => row.Player == socialPlayers.User) is not { } own) return;
        own.Score = Math.Max(own.Score, score.absoluteScore);
        SortAndReassignPositions(leaderboard);
    }

    public List<LeaderboardDataEntry> GetCachedLeaderboard(LeaderboardInfo leaderboard) => GetData(leaderboard).List;

    SocialLeaderboards.LeaderboardCacheData GetData(LeaderboardInfo leaderboard)
    {
        var key = SocialLeaderboards.GetKey(leaderboard);
        if (entriesByName.TryGetValue(key, out var known)) return known;
        return entriesByName[key] = new(leaderboard.FriendsOnly);
    }

    /// <summary>
    /// Returns the player's place in a song's cached ranking, now and with the new score. Both places are 0 if the player isn't ranked.
    /// </summary>
    public (int Now, int Then, int Entries) GetPlaces(BeatmapTemplate beatmap, int newScore = 0)
    {
        var list = GetCachedLeaderboard(leaderboardNaming.GetBeatmapLeaderboardInfo(beatmap, friendsOnly: true));
        var now = list.FindIndex(row => row.Player == socialPlayers.User) + 1;
        // Among rows with equal scores, the player's row comes first.
        return (now, now == 0 ? 0 : list.FindIndex(row => row.Player == socialPlayers.User || row.Score <= newScore) + 1, list.Count);
    }

    /// <summary>Sorts and numbers the ranking's rows again. To be called after changing a score.</summary>
    public void SortAndReassignPositions(LeaderboardInfo leaderboard) =>
        SocialLeaderboards.SortAndReassignPositions(GetCachedLeaderboard(leaderboard));

    public void SyncLeaderboard(LeaderboardInfo leaderboard, Action<SyncResult>? onLoaded = null) =>
        load.Dispatch(new(leaderboard, answer => coroutineRunner.StartCoroutine(OnDataLoaded(leaderboard, answer, onLoaded))));

    /// <summary>
    /// Waits until no other request is running, and updates the ranking. The update may execute a command, which isn't possible during a
    /// request.
    /// </summary>
    IEnumerator OnDataLoaded(LeaderboardInfo leaderboard, Leaderboard_Resp answer, Action<SyncResult>? onLoaded)
    {
        if (morvicClient.WaitingForRpcResult)
            Logger.WarnCh("comms", "FriendLeaderboards.OnDataLoaded but WaitingForRpcResult, we'll wait.");
        while (morvicClient.WaitingForRpcResult) yield return null;
        var list = GetCachedLeaderboard(leaderboard);
        if (answer.isError)
            Logger.WarnCh("Leaderboards", "Leaderboard_Resp.IsError for leaderboard with key ", SocialLeaderboards.GetKey(leaderboard));
        else Update(leaderboard, answer.results, list);
        onLoaded?.Invoke(new(answer.isError, list));
    }

    void Update(LeaderboardInfo leaderboard, ClideAndScoreTO[] results, List<LeaderboardDataEntry> list)
    {
        GetData(leaderboard).LastLoadedTime = time.ExecutionTimestamp;
        list.Clear();
        list.AddRange(
            results.Select(result =>
                new LeaderboardDataEntry { Loaded = true, Player = socialPlayers.GetOrCreatePlayer(result.player), Score = result.score }));
        foreach (var row in list)
            if (!row.Player!.HasLoaded) loadPlayer.Dispatch(new(row.Player));
        socialLeaderboards.AddSelfToListIfRequired(list, socialLeaderboards.GetOwnScore(leaderboard));
        SocialLeaderboards.SortAndReassignPositions(list);
        listChanged.Dispatch(new(leaderboard, list, null));
        if (leaderboard.Beatmap is { } beatmap) TellBrags(beatmap, results);
    }

    /// <summary>Updates the scores that friends have challenged the player to beat, if these friends have improved since.</summary>
    void TellBrags(BeatmapTemplate beatmap, ClideAndScoreTO[] results)
    {
        var brags = userFriendBrags.GetForSong(beatmap);
        if (brags.Count == 0) return;
        if (featureFlags.FriendSyncBragUpdateFixEnabled)
        {
            results = [.. brags.SelectMany(brag => results.Where(
                result => result.player == brag.braggerPlayerId && brag.scoreToBeat?.absoluteScore < result.score)).Distinct()];
            if (results.Length == 0) return;
        }
        morvicClient.Execute(new FriendLeaderboardSynced_MorvicAudit(beatmap.Root) { beatmap = beatmap, entries = results });
    }
}

public readonly record struct RequestSocialPlayerLoadEvent(SocialPlayer Player);

/// <summary>Requests a whole ranking.</summary>
public readonly record struct GetLeaderboardEvent(LeaderboardInfo Leaderboard, Action<Leaderboard_Resp>? ResultCallback);
