using Kestrine.Game.Commands;
using Kestrine.Game.Social;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.News;

namespace Kestrine.Screens.Leagues;

/// <summary>
/// Shows the player's place among their rivals in the song that is selected on the home screen, and opens the song's ranking.
/// </summary>
public sealed class SongRankElement : AbstractPlaySongScreenAddon
{
    [Inject] readonly PlaySongScreenModel model = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly BeatmapLeaderboardScreenController leaderboardController = null!;
    [Inject] readonly FriendLeaderboards friendLeaderboards = null!;
    [Inject] readonly LastPlayedBeatmapScoreTracking lastBeatmapScore = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly LeaderboardNaming leaderboardNaming = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly RankBragRooster rankBragRooster = null!;
    [Inject] readonly SocialScreenController socialScreenController = null!;
    [Inject] readonly UserRoostersClient userRoosters = null!;

    [Authored] UIButton beatmapLeaderboardButton = null!;
    [Authored] TamberText rankLabel = null!;
    /// <summary>Played if the player's place is better than the one that was shown before.</summary>
    [Authored] FlowMotion? animateRankUp = null;
    /// <summary>Counts from the old place to the new one during <see cref="animateRankUp"/>.</summary>
    [Authored] RankInterpolateNumberCustomAction? interpolateRankUpAction = null;
    /// <summary>Shown after the player's rank has improved, until they leave the home screen or select another song.</summary>
    [Authored] SceneObject? rankUpObject = null;
    /// <summary>Bubbles that draw attention to the ranking: to tell friends about a score, or to find friends.</summary>
    [Authored] SceneObject? bragBubble = null, noFriendsBubble = null;

    LeaderboardInfo leaderboard;
    int shownRank;
    /// <summary>The rank before the last rise. Without a rise, the rank that is shown.</summary>
    int rankStart;
    /// <summary>Whether the home screen is fully visible. Until then the old rank stays, so that the player sees it rise.</summary>
    bool isSeen;
    /// <summary>Whether the last play still has to be compared with friends, whose scores may not have loaded yet.</summary>
    bool hasPlayed;
    /// <summary>The song in which the last play has brought a better rank. Friends are only told about such a play.</summary>
    BeatmapTemplate? risenBeatmap;

    [Inject]
    void Listen(
        Signal<PlaySongScreenSetSongEvent> songSet, Signal<LeaderboardListChangedEvent> listChanged, Signal<RhythmGameEndedEvent> played)
    {
        played.Add(play =>
        {
            hasPlayed = true;
            var end = play.SongCompletedData.Data;
            if (end.currentBeatmapLeaderboardRank >= end.previousBeatmapLeaderboardRank) return;
            risenBeatmap = end.song;
            // A player without a score was the last, but a dash was shown instead of their place. The animation starts from that last
            // place.
            if (shownRank == 0 && end.song == leaderboard.Beatmap) shownRank = end.previousBeatmapLeaderboardRank;
        }, this);

        beatmapLeaderboardButton.AddListener(ShowLeaderboard);
        songSet.Add(_ => LoadRank(), this);
        listChanged.Add(change =>
        {
            if (isSeen && change.Leaderboard.AreTheSame(leaderboard)) ShowRank();
        }, this);

        LoadRank();
    }

    public override void OnTransitionInComplete()
    {
        isSeen = true;
        ShowRank();
        userRoosters.SetSeen(new(UserRoosters.NewRankHomepage, false));
    }

    public override void TransitionOut()
    {
        isSeen = false;
        GameObjectUtils.SetActiveIfExists(rankUpObject, false);
    }

    void LoadRank()
    {
        Object.Active = featureFlags.FriendsSongLeaderboardEnabled && model.CurrentBeatmapTemplate != null;
        if (!Object.Active) return;

        var before = leaderboard;
        leaderboard = leaderboardNaming.GetBeatmapLeaderboardInfo(model.CurrentBeatmapTemplate!, friendsOnly: true);
        if (!before.AreTheSame(leaderboard))
        {
            shownRank = 0;
            GameObjectUtils.SetActiveIfExists(rankUpObject, false);
            ShowRank();

            // The rank may have improved in a play that was started on another screen, or that ended just before the game was closed.
            if (userRoosters.Contains(new(UserRoosters.NewRankHomepage, false)))
            {
                shownRank = model.CurrentBeatmapTO?.BragState?.previousRank ?? 0;
                // Shows the old place until the player sees the animation to the new one.
                if (shownRank > 0) rankLabel.SetLocOrdinal(shownRank);
            }
        }

        // The rivals whom the last play has beaten are remembered until the player has seen them in the ranking.
        if (lastBeatmapScore.LastPlayedBeatmap == model.CurrentBeatmapTemplate
            && friendLeaderboards.GetCachedLeaderboard(leaderboard).Count > 0) return;
        lastBeatmapScore.Reset();
        friendLeaderboards.SyncLeaderboard(leaderboard);
    }

    /// <summary>Loads the ranking again, even if it is cached. Called by the animations of the home screen's template.</summary>
    public void RefreshLeaderboard()
    {
        if (IsActiveAndEnabled) friendLeaderboards.SyncLeaderboard(leaderboard);
    }

    void ShowRank()
    {
        var rank = friendLeaderboards.GetCachedLeaderboard(leaderboard).Find(row => row.Player == socialPlayers.User) is { Score: > 0 } own
            ? own.Position : 0;
        if (rank == 0) rankLabel.SetLoc("rank-not-set-dash");
        else rankLabel.SetLocOrdinal(rank);
        var hasRisen = isSeen && rank > 0 && rank < shownRank;
        if (hasRisen || rank != shownRank) rankStart = hasRisen ? shownRank : rank;
        // Until the ranking has loaded, the previous rank is kept.
        if (rank > 0) shownRank = rank;
        if (hasRisen) ShowRise();
        if (isSeen && hasPlayed) AddRoosters();
        ShowBubble(RankBragRooster.Kind.Brag, bragBubble);
        ShowBubble(RankBragRooster.Kind.NoFriends, noFriendsBubble);
    }

    void ShowRise()
    {
        GameObjectUtils.SetActiveIfExists(rankUpObject, true);
        OnLeaderboardUpdated();
        if (animateRankUp) animateRankUp.PlayFromStart();
    }

    /// <summary>
    /// Sets the ranks between which <see cref="interpolateRankUpAction"/> counts. Can also be called by the template's own animations.
    /// </summary>
    public void OnLeaderboardUpdated()
    {
        if (interpolateRankUpAction) interpolateRankUpAction.Setup(rankStart, shownRank);
    }

    void AddRoosters()
    {
        var rows = leaderboardController.GetBeatmapFriendLeaderboardEntries(model.CurrentBeatmapTemplate!);
        if (rows.Count == 0) return;
        var id = model.CurrentBeatmapTemplate!.id;
        var hasRisen = model.CurrentBeatmapTemplate == risenBeatmap;
        hasPlayed = false;
        risenBeatmap = null;
        if (rows.Count > 1)
        {
            rankBragRooster.SetRoosterSeen(id, RankBragRooster.Kind.NoFriends);
            if (hasRisen && rows.Exists(static row => row.CanBragTo)) rankBragRooster.AddRooster(id, RankBragRooster.Kind.Brag);
        }
        else if (rankBragRooster.CanTriggerNoFriendRooster()) rankBragRooster.AddRooster(id, RankBragRooster.Kind.NoFriends);
    }

    void ShowBubble(RankBragRooster.Kind rooster, SceneObject? bubble)
    {
        if (model.CurrentBeatmapTO is not { template: { } beatmap } owned)
        {
            GameObjectUtils.SetActiveIfExists(bubble, false);
            return;
        }
        rankBragRooster.RemoveIfExpired(owned, beatmap.id, rooster);
        GameObjectUtils.SetActiveIfExists(bubble, rankBragRooster.Exist(beatmap.id, rooster));
    }

    void ShowLeaderboard()
    {
        if (model.CurrentBeatmapTemplate is not { } beatmap) return;
        foreach (var rooster in Enum.GetValues<RankBragRooster.Kind>()) rankBragRooster.SetRoosterSeen(beatmap.id, rooster);
        GameObjectUtils.SetAllActive(false, bragBubble, noFriendsBubble);
        leaderboardController.ShowBeatmapFriendLeaderboard(new(beatmap, () => Play(beatmap),
            featureFlags.FriendListEnabled ? () => socialScreenController.Open(SocialScreen.TabState.Friends) : null,
            UserRankHasChanged: rankStart > shownRank && userRoosters.Contains(new(UserRoosters.NewRankLeaderboard, false))));
    }

    /// <summary>Starts the song. If the home screen has selected another song in the meantime, first selects this song again.</summary>
    void Play(BeatmapTemplate beatmap)
    {
        if (beatmap != model.CurrentBeatmapTemplate)
            playSongScreenController.SetSong(beatmap, SongSelectSourceType.SongCollection, playAudio: true);
        playSongScreenController.TryPlaySong();
    }
}
