namespace Kestrine.Rules.Session;

/// <summary>Gives the compensation for a song that was removed from the game. It can be claimed only once.</summary>
sealed class ClaimSongRemovalReward_MorvicAuditCmd(UserTransactions transactions, SongRemovalSystem songRemovalSystem)
    : AuditCommand<ClaimSongRemovalReward_MorvicAudit>
{
    public override MorvicResult Execute(ClaimSongRemovalReward_MorvicAudit audit)
    {
        var removed = transactions.GetUnseenSteps<SongRemovedTransactionStep>().LastOrDefault(
            step => step.BeatmapId == audit.forBeatmapRemovedId);
        if (removed == null)
            return MorvicResult.CreateFail(
                ErrorCodes.SongRemoval_TransactionNotFound,
                $"SongRemovedTransactionStep with removal beatmap id {audit.forBeatmapRemovedId} not found.");
        // The step is marked as seen first, so that a repeated command can't claim the compensation again.
        transactions.MarkTransactionStepSeen(removed);
        return songRemovalSystem.Cmd_ClaimSongRemovalReward(audit.forBeatmapRemovedId);
    }
}
