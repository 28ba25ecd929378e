/*
 * Opens the ranking dialog of a song and builds the rows that it shows.
 * ShowBeatmapFriendLeaderboard starts a coroutine that holds Active until the dialog is done, so
 * one ranking is open at a time. The screen then calls back into
 * GetBeatmapFriendLeaderboardEntries, which joins the cached friend ranking with the player's own
 * best score, their brag state and the last play. The cache has to be filled first, by Load or by
 * the screen's own sync. A brag chosen in a row leads through ChooseEmote to a refresh of the open
 * screen.
 */
using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Leaderboards;
using Kestrine.Screens.Profile;

namespace Kestrine.Screens.Leagues;

/// <summary>Opens the ranking of the player and their rivals in a song.</summary>
public sealed class BeatmapLeaderboardScreenController : IBeatmapLeaderboardRows
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly FriendLeaderboards friendLeaderboards = null!;
    [Inject] readonly LeaderboardNaming leaderboardNaming = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserFriendBrags userFriendBrags = null!;
    [Inject] readonly UserRoostersClient userRoosters = null!;
    [Inject] readonly LastPlayedBeatmapScoreTracking lastBeatmapScore = null!;
    [Inject] readonly ProfileStatsDataProvider profiles = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly Signal<NudgeFriendEvent> nudgeFriend = null!;

    /// <summary>True until the ranking's screen has closed.</summary>
    public bool Active { get; private set; }

    /// <summary>
    /// A request made while a ranking is open is dropped with a warning, and none of its setup's
    /// callbacks are called.
    /// </summary>
    public void ShowBeatmapFriendLeaderboard(BeatmapLeaderboardScreenSetup setup)
    {
        if (!Active) coroutineRunner.StartCoroutine(ShowUntilClosed(setup));
        else
            Logger.WarnCh("LeagueFlowController",
                $"{nameof(BeatmapLeaderboardScreenController)}.StartFlow() called while previous flow was still active.");
    }

    IEnumerator ShowUntilClosed(BeatmapLeaderboardScreenSetup setup)
    {
        Active = true;
        // The finally block also runs if the dialog throws. If Active stayed true, each later
        // request would be refused.
        try
        {
            yield return screenManager.ShowDialog<BeatmapLeaderboardScreen>(screen =>
            {
                screen.Setup(setup);
                userRoosters.SetSeen(new(UserRoosters.NewRankLeaderboard, false));
            });
        }
        finally { Active = false; }
    }

    /// <summary>Closes the ranking, if it is open.</summary>
    public void End()
    {
        // Active isn't reset here, but in ShowUntilClosed once its wait for the dialog ends.
        if (!Active) return;
        screenManager.RequestScreen<BeatmapLeaderboardScreen>(static screen =>
        {
            if (screen) screen.TryClose();
        });
    }

    /// <summary>
    /// Makes new rows on each call, so flags such as CanBragTo are as old as the call. An empty
    /// cached ranking gives an empty list.
    /// </summary>
    public List<LeagueLeaderboardListData> GetBeatmapFriendLeaderboardEntries(BeatmapTemplate beatmap)
    {
        var owned = userBeatmaps.GetOwnedBeatmap(beatmap);
        // The game's own rivals can't receive messages: only friends can.
        var canBrag = featureFlags.FriendListEnabled && owned != null && userFriendBrags.IsBragStillValid(owned);
        // PreviousScore is compared only for the song played last. The rows must be built before
        // FixedListLeaderboardView resets this tracking.
        var isLastPlayed = lastBeatmapScore.LastPlayedBeatmap == beatmap;

        var rows = friendLeaderboards.GetCachedLeaderboard(leaderboardNaming.GetBeatmapLeaderboardInfo(beatmap, friendsOnly: true))
            .ConvertAll(entry =>
        {
            var isUser = entry.Player == socialPlayers.User;
            // A tie doesn't count as beaten. Without an owned song or a best score, the comparison
            // with null is false, so nobody is beaten.
            var isBeaten = !isUser && entry.Score < owned?.HighestScore?.absoluteScore;
            var isBraggedTo = canBrag && owned!.BragState!.braggedToPlayers.Contains(entry.Player!.Clide);
            // With a best score of 900, a PreviousScore of 700 and a brag threshold of 750, a
            // rival with 800 can be bragged to and has ranked down. One with 720 has only ranked
            // down, and one with 900 is neither.
            return new LeagueLeaderboardListData
            {
                BeatmapType = beatmap.GetBeatmapType(), Data = entry, IsUser = isUser, ShowScore = true,
                CanBragTo = canBrag && isBeaten && !isBraggedTo && entry.Score >= owned!.BragState!.bragScoreThresholdMin,
                AlreadyBraggedTo = isBraggedTo, RankedDown = isLastPlayed && isBeaten && entry.Score >= lastBeatmapScore.PreviousScore,
                OnBragSelected = target => ChooseEmote(beatmap, target),
                OnViewProfileSelected = player =>
                    screenManager.ShowProfile(profiles, player, PublicViewProfileScreen.SourceScreen.Leaderboard_BeatmapFriends),
            };
        });

        // Needs the finished rows, since the player has risen only if some rival's row has ranked
        // down. FixedListLeaderboardView animates nothing without RankedUp.
        if (rows.FindLast(static row => row.IsUser) is { } own) own.RankedUp = rows.Exists(static row => row.RankedDown);
        return rows;
    }

    /// <summary>
    /// Calls onLoaded whatever the sync passes to its callback.
    /// </summary>
    public void Load(BeatmapTemplate beatmap, Action onLoaded) => friendLeaderboards.SyncLeaderboard(
        leaderboardNaming.GetBeatmapLeaderboardInfo(beatmap, friendsOnly: true), _ => onLoaded());

    /// <summary>
    /// Expects a target whose row had CanBragTo, which implies an owned song with a best score.
    /// </summary>
    void ChooseEmote(BeatmapTemplate beatmap, SocialPlayer target) => screenManager.RequestDialog<EmojiSelectorDialog>(dialog =>
    {
        dialog.Setup(target.Name, emote =>
        {
            nudgeFriend.Dispatch(new(target, beatmap, userBeatmaps.GetOwnedBeatmap(beatmap)!.HighestScore!, emote));
            morvicClient.Execute(new FriendBragSent_MorvicAudit(beatmap.Root) { targetPlayerId = target.Clide, beatmap = beatmap });
            // The rows have to be rebuilt, since their brag flags are computed only on creation.
            // The screen may be null by now.
            screenManager.RequestScreen<BeatmapLeaderboardScreen>(static screen =>
            {
                if (screen) screen.RefreshLeaderboard();
            });
        });
    });
}
