namespace Kestrine.Rules.Session;

/// <summary>Gives the compensation for disabled songs. It can be claimed only once.</summary>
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
        // The step is marked as seen first, so that a repeated command can't claim the compensation again.
        transactions.MarkTransactionStepSeen(disabled);
        return songRemovalSystem.Cmd_ClaimSongsDisabledReward(audit.disabledBeatmapIds);
    }
}
