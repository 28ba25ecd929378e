using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Leaderboards;
using Kestrine.Screens.Profile;

namespace Kestrine.Screens.Showdown;

// The ranking of a showdown's room.
public sealed partial class LiveOpsLeaderboardEventDataProvider
{
    /// <summary>
    /// Applies all new scores and returns the rows. From then on, the player's place counts as seen. The same list is returned each time.
    /// </summary>
    public List<LeagueLeaderboardListData> GetLatestLeaderboardSynced()
    {
        SyncAllPlayersToLeaderboard();
        return GetSortedLeaderboard(updateLastSeenRank: true);
    }

    public List<LeagueLeaderboardListData> GetLatestLeaderboardUnSynced() => GetSortedLeaderboard(updateLastSeenRank: false);

    /// <summary>
    /// Applies the player's new score and those of a limited number of other players, for screens that show how each row moves. Returns the
    /// rows.
    /// </summary>
    public List<LeagueLeaderboardListData> GetNextLeaderboardSync(int numOtherPlayerMovements)
    {
        var moved = 0;
        foreach (var known in playersData)
        {
            if (known == User || !SyncScore(known)) continue;
            moved++;
            if (moved >= numOtherPlayerMovements) break;
        }
        if (SyncScore(User) || moved > 0) SortPlayers();
        else LeaderboardOutOfDate = false;
        return GetSortedLeaderboard(updateLastSeenRank: true);
    }

    bool SyncAllPlayersToLeaderboard()
    {
        UpdateBotSimulation();
        var changed = false;
        foreach (var known in playersData) changed |= SyncScore(known);
        changed |= SortPlayers();
        LeaderboardOutOfDate = false;
        return changed;
    }

    bool SyncScore(LiveOpsLeaderboardEventPlayerData known)
    {
        var score = known == User ? leaderboardGame.BestScoreInt : ShowdownUtils.GetTotalScore(known.Entry);
        if (score == known.Score) return false;
        known.Score = score;
        return true;
    }

    /// <summary>
    /// Sorts the players, and returns whether anybody's place has changed. Players with equal scores keep their order, since their rows
    /// would otherwise change places at each update.
    /// </summary>
    bool SortPlayers()
    {
        for (var i = 1; i < playersData.Count; i++)
            for (var j = i; j > 0 && IsBefore(playersData[j], playersData[j - 1]); j--)
                (playersData[j], playersData[j - 1]) = (playersData[j - 1], playersData[j]);
        var changed = false;
        for (var i = 0; i < playersData.Count; i++)
        {
            var position = i > 0 && playersData[i].Score == playersData[i - 1].Score ? playersData[i - 1].Position : i + 1;
            changed |= playersData[i].Position != position;
            playersData[i].Position = position;
        }
        return changed;
    }

    /// <summary>
    /// Whether player a is placed above player b. If their scores are equal, the local player comes first, or last if the score is 0.
    /// </summary>
    bool IsBefore(LiveOpsLeaderboardEventPlayerData a, LiveOpsLeaderboardEventPlayerData b)
    {
        if (a.Score != b.Score) return a.Score > b.Score;
        return a.Score > 0 ? a == User && b != User : b == User && a != User;
    }

    List<LeagueLeaderboardListData> GetSortedLeaderboard(bool updateLastSeenRank)
    {
        leaderboardDataList.Clear();
        LeagueLeaderboardListData? user = null;
        // If there may be bots in the room, no profiles can be opened, since they would reveal which players are bots.
        var mayBeBots = leaderboardGame.Template.numAiPlayers > 0 || MatchMakingBucket is not { botFillRoomPercentAfterClose3dp: 0 };
        Action<SocialPlayer>? viewProfile = mayBeBots ? null : HandleOnViewProfileSelected;

        foreach (var known in playersData)
        {
            var row = known.LeaderboardData;
            leaderboardDataList.Add(row);
            row.OnViewProfileSelected = viewProfile;
            // The player has overtaken everybody who is below them now, but wasn't before.
            row.RankedDown = user != null && (lastSeenRank < 1 || row.Position < lastSeenRank);
            row.RankedUp = known == User && row.Score > 0 && (lastSeenRank < 1 ? row.Position > 0 : row.Position < lastSeenRank);
            if (known == User) user = row;
        }

        if (user == null) return leaderboardDataList;
        if (!user.RankedUp && lastSeenRank >= 0 && user.Position > lastSeenRank) user.RankedDown = true;
        if (updateLastSeenRank) lastSeenRank = user.Position;
        return leaderboardDataList;
    }

    void HandleOnViewProfileSelected(SocialPlayer player) =>
        screenManager.ShowProfile(profiles, player, PublicViewProfileScreen.SourceScreen.Leaderboard_BeatmapFriends);
}
