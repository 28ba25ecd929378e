using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Game.Widgets.Players;

namespace Kestrine.Screens.Friends;

/// <summary>Shows the scores in a song one after another, beginning with the best.</summary>
public sealed class FriendSongScoresElement : UIElement
{
    [Inject] readonly FriendLeaderboards friendLeaderboards = null!;
    [Inject] readonly LeaderboardNaming leaderboardNaming = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;

    [Authored] ProfileElement? profile = null;
    [Authored] TamberText? scoreValueElement = null;
    [Authored] BaseChainStep loopPlayersChain = null!;
    /// <summary>The step of <see cref="loopPlayersChain"/> at which the next score is shown.</summary>
    [Authored] ActionChainStep switchScoresStep = null!;
    [Authored] bool playLoop = true;

    List<LeaderboardDataEntry> scores = [];
    int scoreIndex;

    [Inject]
    void Listen() => switchScoresStep.Action = SetNextScore;

    /// <param name="onlyFriends">Whether to leave out the player's own score.</param>
    public void Setup(BeatmapTemplate beatmap, bool onlyFriends)
    {
        var leaderboard = leaderboardNaming.GetBeatmapLeaderboardInfo(beatmap, friendsOnly: true);
        Show(friendLeaderboards.GetCachedLeaderboard(leaderboard));
        friendLeaderboards.SyncLeaderboard(leaderboard, result =>
        {
            if (this) Show(result.AvailableResults);
        });

        void Show(List<LeaderboardDataEntry> found)
        {
            scores = found.FindAll(entry => entry.Score > 0 && !(onlyFriends && entry.Player == socialPlayers.User));
            scoreIndex = -1;
            SetNextScore();
        }
    }

    public void SetNextScore()
    {
        if (scores.Count == 0) return;
        scoreIndex = (scoreIndex + 1) % scores.Count;
        if (scoreValueElement) scoreValueElement.SetLoc(scores[scoreIndex].Score);
        if (profile && scores[scoreIndex].Player is { } player) profile.Setup(player);
    }

    /// <summary>Shows the scores again and again, until the caller stops this routine.</summary>
    public IEnumerator PlayLoop()
    {
        while (playLoop)
        {
            yield return loopPlayersChain.Play(null, 1);
            // Waits for the next frame, even if the chain has ended at once.
            yield return null;
        }
    }
}
