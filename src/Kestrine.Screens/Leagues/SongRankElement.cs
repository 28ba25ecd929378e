using Kestrine.Game.Social;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Leagues;

/// <summary>At home: the player's place among their rivals in the song in focus, and the way to the others.</summary>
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

    [Authored] UIButton beatmapLeaderboardButton = null!;
    [Authored] TamberText rankLabel = null!;
    /// <summary>For a better place than was shown before.</summary>
    [Authored] FlowMotion? animateRankUp = null;

    LeaderboardInfo leaderboard;
    int shownRank;
    /// <summary>On the way home from a play, the old place waits until the player can see the new one.</summary>
    bool isSeen;

    [Inject]
    void Listen(Signal<PlaySongScreenSetSongEvent> songSet, Signal<LeaderboardListChangedEvent> listChanged)
    {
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
    }

    public override void TransitionOut() => isSeen = false;

    void LoadRank()
    {
        Object.Active = featureFlags.FriendsSongLeaderboardEnabled && model.CurrentBeatmapTemplate != null;
        if (!Object.Active) return;
        var before = leaderboard;
        leaderboard = leaderboardNaming.GetBeatmapLeaderboardInfo(model.CurrentBeatmapTemplate!, friendsOnly: true);
        if (!before.AreTheSame(leaderboard))
        {
            shownRank = 0;
            ShowRank();
        }
        // Whom the last play has beaten stays until the player has looked at them.
        if (lastBeatmapScore.LastPlayedBeatmap == model.CurrentBeatmapTemplate
            && friendLeaderboards.GetCachedLeaderboard(leaderboard).Count > 0) return;
        lastBeatmapScore.Reset();
        friendLeaderboards.SyncLeaderboard(leaderboard);
    }

    void ShowRank()
    {
        var rank = friendLeaderboards.GetCachedLeaderboard(leaderboard).Find(row => row.Player == socialPlayers.User) is { Score: > 0 } own
            ? own.Position : 0;
        if (rank == 0) rankLabel.SetLoc("song-rank-none");
        else rankLabel.SetLocOrdinal(rank);
        if (isSeen && rank > 0 && rank < shownRank && animateRankUp) animateRankUp.PlayFromStart();
        shownRank = rank;
    }

    void ShowLeaderboard()
    {
        if (model.CurrentBeatmapTemplate is { } song)
            leaderboardController.ShowBeatmapFriendLeaderboard(new(song, () => playSongScreenController.TryPlaySong()));
    }
}
