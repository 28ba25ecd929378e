using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Leaderboards;

namespace Kestrine.Screens.Showdown;

/// <summary>
/// The room of a showdown, as its screens show it: its players in their order, and who has overtaken whom since the player last looked. New
/// scores may arrive at any time, but the rows change only if a screen asks for this, so that it can animate the change.
/// </summary>
public sealed partial class LiveOpsLeaderboardEventDataProvider(LiveOpsLeaderboardEvent leaderboardGame) : ILeagueLeaderboardElementDrawer
{
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly LiveOpsLeaderboardEventSettings settings = null!;
    [Inject] readonly IShowdownMultiplayerProvider rooms = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly ProfileStatsDataProvider profiles = null!;
    [Inject] readonly Signal<LoadSocialFriendsDataEvent> loadPlayers = null!;
    [Inject] readonly Signal<SongLeaderboardOutOfDateEvent> outOfDate = null!;

    readonly List<Action?> loadingCallbacks = [];
    readonly List<LiveOpsLeaderboardEventPlayerData> playersData = [];
    readonly List<LeagueLeaderboardListData> leaderboardDataList = [];
    DateTime lastDateUpdatedTime;
    ShowdownTO? showdownTO;
    int lastSeenRank = -1;

    public IReadOnlyList<LiveOpsLeaderboardEventPlayerData> Players => playersData;
    public LiveOpsLeaderboardEventPlayerData User =>
        field ??= CreatePlayerData(new(leaderboardGame.Template.Root) { clide = socialPlayers.User.Clide });
    /// <summary>Whether the player has seen the event's introduction.</summary>
    public bool UserSeenEventIntro { get; set; }
    /// <summary>Whether there are new scores or players that aren't included in the rows yet.</summary>
    public bool LeaderboardOutOfDate { get; private set; }
    public BeatmapTemplate? CurrentBeatmap => leaderboardGame.LeaderboardBeatmap;
    /// <summary>The player's current room. Null until it has been loaded.</summary>
    public ShowdownTO? Room => IsInLoadedRoom ? showdownTO : null;
    /// <summary>The room that was loaded last, even if the player is no longer in it.</summary>
    public ShowdownTO? Debug_ShowdownTO => showdownTO;
    public LiveOpsLeaderboardEventMatchMakingBucket? MatchMakingBucket => Room?.bucket;

    bool IsInLoadedRoom => showdownTO?.id == leaderboardGame.LeaderboardId;

    // Loading the room

    /// <summary>Loads the room's players, unless they are still up to date.</summary>
    /// <returns>Whether the players have to be loaded. If so, the callback is called later, otherwise during this call.</returns>
    public bool LoadPlayersDataIfRequired(Action? onUpToDate, bool forcedReload = false)
    {
        if (!leaderboardGame.InAnActiveLeaderboard || !forcedReload && IsInLoadedRoom && !IsRefreshDue)
        {
            onUpToDate?.Invoke();
            return false;
        }
        lastDateUpdatedTime = kestrineTime.Timestamp;
        loadingCallbacks.Add(onUpToDate);
        if (loadingCallbacks.Count == 1) rooms.GetShowdownTO(leaderboardGame.LeaderboardId, OnLoaded, _ => OnLoaded(null));
        return true;
    }

    bool IsRefreshDue => settings.uiRefreshTimer > TimeSpan.Zero && kestrineTime.Timestamp >= lastDateUpdatedTime + settings.uiRefreshTimer;

    /// <summary>Uses the loaded room. If there is none, creates a room that contains only the player.</summary>
    void OnLoaded(ShowdownTO? room)
    {
        room ??= leaderboardGame.CreateRoom();
        leaderboardGame.EnsureLatestPlayerDataInShowdownTO(room);
        OnShowdownDataLoaded(room);
        Action?[] callbacks = [.. loadingCallbacks];
        loadingCallbacks.Clear();
        foreach (var callback in callbacks) callback?.Invoke();
        outOfDate.Dispatch(new(leaderboardGame));
    }

    public void OnShowdownDataLoaded(ShowdownTO room)
    {
        var isNewRoom = showdownTO?.id != room.id;
        showdownTO = room;
        lastDateUpdatedTime = kestrineTime.Timestamp;
        playersData.RemoveAll(known => !IsSimulated(known) && !room.players.Exists(entry => entry.clide == known.Entry.clide));
        foreach (var entry in room.players) GetOrAddPlayerData(entry).Entry = entry;
        SyncAllPlayersToLeaderboard();
        // If the player sees the room for the first time, their place counts as unchanged.
        if (isNewRoom) lastSeenRank = User.Score > 0 ? User.Position : -1;
        string[] unknown = [.. playersData.Where(static known => !known.Player.HasLoaded).Select(static known => known.Player.Clide)];
        if (unknown.Length > 0) loadPlayers.Dispatch(new(unknown, LoadAllUnloaded: false));
    }

    // The room's players

    /// <summary>Returns the player with this account id. Null if they aren't in the room.</summary>
    public LiveOpsLeaderboardEventPlayerData? FindPlayerData(string clide) => playersData.FindLast(known => known.Entry.clide == clide);

    /// <summary>Returns when the player joined the room. Null if they aren't in it.</summary>
    public DateTime? TryFindPlayerJoinedTime() => FindPlayerData(User.Entry.clide)?.Entry.joinedTime;

    LiveOpsLeaderboardEventPlayerData GetOrAddPlayerData(ShowdownPlayerEntry entry)
    {
        if (FindPlayerData(entry.clide) is { } known) return known;
        var added = entry.clide == User.Entry.clide ? User : CreatePlayerData(entry);
        playersData.Add(added);
        return added;
    }

    LiveOpsLeaderboardEventPlayerData CreatePlayerData(ShowdownPlayerEntry entry)
    {
        var player = ShowdownBotSimulation.IsBotClide(entry.clide)
            ? CreateBotPlayer(entry.clide) : socialPlayers.GetOrCreatePlayer(entry.clide);
        return new(player, entry, new()
        {
            BeatmapType = CurrentBeatmap.GetBeatmapType(), Data = new() { Player = player, Loaded = true },
            IsUser = player == socialPlayers.User, IsShowdown = true, ShowPoints = true, ShowRewards = true, ShowBeatmapRanks = true,
            ShowScore = true, CustomDrawer = this,
        });
    }

    public ShowdownPlayerStatus GetUserStatus() => User.Entry.status ??= new(User.Entry.Root);

    /// <summary>Shows the player's new emote immediately. The caller has to save it with a command.</summary>
    public void SetUserEmote(EmojiTemplate emote)
    {
        var status = GetUserStatus();
        status.emote = emote;
        status.emotedTime = kestrineTime.TimestampWithoutCheatTime;
        outOfDate.Dispatch(new(leaderboardGame, User.Entry.clide));
    }

    // Changes by other players

    public void OnPlayerJoined(PlayerTO playerTO, ShowdownPlayerEntry entry)
    {
        socialPlayers.UpdateOrCreatePlayer(playerTO);
        GetOrAddPlayerData(entry);
        if (showdownTO != null && !showdownTO.players.Exists(known => known.clide == entry.clide)) showdownTO.players.Add(entry);
        MarkOutOfDate();
    }

    public void OnPlayerStatus(SetShowdownPlayerStatus_Notification notification)
    {
        if (notification.status == null || FindPlayerData(notification.clide) is not { } known) return;
        known.Entry.status = notification.status;
        outOfDate.Dispatch(new(leaderboardGame, notification.clide));
    }

    public void OnPlayerScoreUpdated(ShowdownScore_Notification notification) =>
        OnPlayerScoreUpdated(notification.clide, notification.beatmap, notification.score, forcedChange: false);

    public void OnUserScoreChanged() =>
        OnPlayerScoreUpdated(socialPlayers.User.Clide, CurrentBeatmap, leaderboardGame.BestScoreInt, forcedChange: false);

    void OnPlayerScoreUpdated(string clide, BeatmapTemplate? beatmap, int score, bool forcedChange)
    {
        if (beatmap == null || FindPlayerData(clide) is not { } known) return;
        if (!ShowdownUtils.SetScore(known.Entry.scores, beatmap, score, keepHighest: true) && !forcedChange) return;
        known.HasUnseenScore = true;
        MarkOutOfDate();
    }

    void MarkOutOfDate()
    {
        LeaderboardOutOfDate = true;
        outOfDate.Dispatch(new(leaderboardGame));
    }
}
