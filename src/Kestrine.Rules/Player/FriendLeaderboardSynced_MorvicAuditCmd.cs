/*
 * Compares each stored brag for the audit's song with the bragger's entry on the synced
 * leaderboard, and takes over a higher score together with the current execution time.
 */
namespace Kestrine.Rules.Player;

/// <summary>Raises the scores in friends' brags to their latest results.</summary>
sealed class FriendLeaderboardSynced_MorvicAuditCmd(GameConfig gameConfig, UserFriendBrags friendBrags, IMorvicTime time)
    : AuditCommand<FriendLeaderboardSynced_MorvicAudit>
{
    public override MorvicResult Execute(FriendLeaderboardSynced_MorvicAudit audit)
    {
        foreach (var brag in friendBrags.GetForSong(audit.beatmap))
        {
            // Skips friends without an entry and scores that aren't higher: 5000 against a stored
            // 5000 changes nothing. A brag without a score makes the comparison false, so it gets
            // the entry's score.
            if (Array.Find(audit.entries, entry => entry.player == brag.braggerPlayerId) is not { } entry
                || brag.scoreToBeat?.absoluteScore >= entry.score) continue;
            brag.scoreToBeat = BeatmapScoreExtensions.CreateFromAbsoluteScore(entry.score, audit.beatmap!, gameConfig);
            brag.dateOfLastUpdate = time.ExecutionTimestamp;
        }
        return MorvicResult.SuccessfulResult;
    }
}
