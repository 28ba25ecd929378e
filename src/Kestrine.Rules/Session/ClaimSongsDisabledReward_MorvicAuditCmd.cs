namespace Kestrine.Rules.Session;

/// <summary>Compensates for songs that are switched off, once.</summary>
sealed class ClaimSongsDisabledReward_MorvicAuditCmd(UserTransactions transactions, SongRemovalSystem songRemovalSystem)
    : AuditCommand<ClaimSongsDisabledReward_MorvicAudit>
{
    public override MorvicResult Execute(ClaimSongsDisabledReward_MorvicAudit audit)
    {
        var disabled = transactions.GetUnseenSteps<SongsDisabledTransactionStep>().FirstOrDefault(
            step => step.BeatmapIds.SequenceEqual(audit.disabledBeatmapIds));
        if (disabled == null)
            return MorvicResult.CreateFail(
                ErrorCodes.SongRemoval_TransactionNotFound,
                $"SongsDisabledTransactionStep with beatmap count: {audit.disabledBeatmapIds.Count} not found.");
        // Marked first, so that a repeated command can't claim it again.
        transactions.MarkTransactionStepSeen(disabled);
        return songRemovalSystem.Cmd_ClaimSongsDisabledReward(audit.disabledBeatmapIds);
    }
}
