using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Cosmetics;
using Kestrine.Game.Widgets.Leaderboards;

namespace Kestrine.Screens.Showdown;

public sealed class SongLeaderboardEvent_LeaderboardRowState : TypedFlowMultiToggle<SongLeaderboardEvent_LeaderboardRowState.State>
{
    public enum State { hasNewScore, hasEmote, isUser, firstPlace, inGame }
}

/// <summary>
/// Shows the details that a row has only in a showdown's ranking: tickets, emotes, and whether the player is currently playing.
/// </summary>
public sealed class SongLeaderboardEvent_LeaderboardRow : UIElement
{
    /// <summary>How long a player counts as playing after they have started a song. No song is longer than this.</summary>
    static readonly TimeSpan inGameDuration = TimeSpan.FromSeconds(210);

    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly LiveOpsLeaderboardEventSettings settings = null!;
    [Inject] readonly LiveOpsLeaderboardEventsClient leaderboardEvents = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject] readonly QuillAudio quillAudio = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] FlowMultiToggle? state = null;
    [Authored] TamberText? gachaPullCountTxt = null;
    [Authored] EmojiElement emoteElement = null!;
    [Authored] UIButton[] emoteBtns = [];
    [Authored] FlowMotion? emoteChangedAni = null;
    /// <summary>Badges for the first places. The last badge is used for all other places, too.</summary>
    [Authored] SceneObject[] positionGOs = [];

    LiveOpsLeaderboardEventDataProvider dataProvider = null!;
    LiveOpsLeaderboardEvent leaderboardGame = null!;
    LiveOpsLeaderboardEventPlayerData? playerData;
    /// <summary>When the row's next marker expires, such as the one for a new score. Null if there is none.</summary>
    DateTime? refreshDate;

    [Inject]
    void Listen() => emoteBtns.TryAddListener(() => leaderboardEvents.ShowEmoteSelection(leaderboardGame, () =>
    {
        if (this && Object.ActiveInHierarchy) UpdateEmote(animateIfDifferent: true);
    }));

    public void Populate(
        LiveOpsLeaderboardEventDataProvider dataProvider, LiveOpsLeaderboardEvent leaderboardGame, LeagueLeaderboardElement element)
    {
        this.dataProvider = dataProvider;
        this.leaderboardGame = leaderboardGame;
        var previous = playerData;
        playerData = element.SocialPlayer == null ? null : dataProvider.FindPlayerData(element.SocialPlayer.Clide);

        var score = element.Config!.Score;
        var position = element.Config.Position;
        if (gachaPullCountTxt)
        {
            var tickets = score < 1 ? 0 : leaderboardGame.GetTicketRewardCountForPosition(position);
            gachaPullCountTxt.SetLoc(tickets);
        }

        Set(SongLeaderboardEvent_LeaderboardRowState.State.firstPlace, score > 0 && position == 1);
        var badge = score > 0 ? Math.Min(position, positionGOs.Length) : positionGOs.Length;
        for (var i = 0; i < positionGOs.Length; i++) positionGOs[i].Active = i == badge - 1;

        // The emote isn't animated if the row has shown another player before.
        UpdateStatus(animateIfDifferent: playerData != null && playerData == previous);
    }

    public void UpdateStatus(bool animateIfDifferent)
    {
        refreshDate = null;
        if (playerData is { HasUnseenScore: true })
        {
            playerData.HasUnseenScore = false;
            playerData.ScoreSeenTime = kestrineTime.Timestamp;
        }
        UpdateEmote(animateIfDifferent);
        Set(SongLeaderboardEvent_LeaderboardRowState.State.inGame, kestrineTime.Timestamp < leaderboardGame.LeaderboardEndTime
            && GetWithinTimeAndSetRefresh(ToGameTime(playerData?.Entry.status?.gameStartedTime), inGameDuration));
        Set(SongLeaderboardEvent_LeaderboardRowState.State.hasNewScore, GetWithinTimeAndSetRefresh(
            playerData?.ScoreSeenTime, settings.newScoreExpiryDuration));
    }

    void Set(SongLeaderboardEvent_LeaderboardRowState.State mark, bool on)
    {
        if (state) state[mark.ToString()] = on;
    }

    /// <summary>
    /// Converts the time of a player's action to the game's clock. Developers can skip time on this clock, and the times of real players
    /// don't include that.
    /// </summary>
    DateTime? ToGameTime(DateTime? moment)
    {
        if (moment is not { } known || known <= DateTime.UnixEpoch) return null;
        if (ShowdownBotSimulation.IsBotClide(playerData!.Entry.clide)) return known;
        return known + (kestrineTime.Timestamp - kestrineTime.TimestampWithoutCheatTime);
    }

    /// <summary>
    /// Returns whether less than <paramref name="duration"/> has passed since <paramref name="since"/>. If so, the row will be refreshed
    /// when the duration is over.
    /// </summary>
    public bool GetWithinTimeAndSetRefresh(DateTime? since, TimeSpan duration)
    {
        if (since + duration is not { } end || kestrineTime.Timestamp >= end) return false;
        if (refreshDate == null || end < refreshDate) refreshDate = end;
        return true;
    }

    public void UpdateEmote(bool animateIfDifferent)
    {
        var status = playerData?.Entry.status;
        var emote = settings.emoteExpiryDuration <= TimeSpan.Zero
            || GetWithinTimeAndSetRefresh(ToGameTime(status?.emotedTime), settings.emoteExpiryDuration) ? status?.emote : null;
        var isUser = playerData != null && playerData == dataProvider.User && appStateMonitor.appState == AppStateType.Frontend;
        Set(SongLeaderboardEvent_LeaderboardRowState.State.hasEmote, emote != null);
        Set(SongLeaderboardEvent_LeaderboardRowState.State.isUser, isUser);
        emoteBtns.SetInteractable(isUser);
        emoteElement.Object.Active = emote != null;
        if (emote == null) return;
        emoteElement.Setup(emote);
        if (emote == playerData!.Emoji || !animateIfDifferent || !emoteChangedAni) return;
        playerData.Emoji = emote;
        emoteChangedAni.PlayFromStart();
        quillAudio.PostEvent(gameConfig.Audio.LeaderboardEmotePop);
    }

    protected override void OnUpdate()
    {
        if (playerData != null && kestrineTime.Timestamp > refreshDate) UpdateStatus(animateIfDifferent: false);
    }
}
