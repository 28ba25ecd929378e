namespace Kestrine.Rules.Cosmetics;

/// <summary>Gives the compensation for a cosmetic that has left the game. It can be claimed only once.</summary>
sealed class ClaimCosmeticRemovalReward_MorvicAuditCmd(UserTransactions transactions, CosmeticRemovalSystem cosmeticRemovalSystem)
    : AuditCommand<ClaimCosmeticRemovalReward_MorvicAudit>
{
    public override MorvicResult Execute(ClaimCosmeticRemovalReward_MorvicAudit audit)
    {
        var removed = transactions.GetUnseenSteps<CosmeticRemovedTransactionStep>()
            .LastOrDefault(step => step.CosmeticId == audit.cosmeticId && step.CosmeticType == audit.cosmeticType);
        if (removed == null)
            return MorvicResult.CreateFail(ErrorCodes.CosmeticRemoval_TransactionNotFound,
                $"CosmeticRemovedTransactionStep with removal cosmetic id {audit.cosmeticId}"
                    + $" and cosmetic type {audit.cosmeticType} not found.");
        // The step is marked first, so that a repeated command doesn't find it again.
        transactions.MarkTransactionStepSeen(removed);
        return cosmeticRemovalSystem.Cmd_ClaimCosmeticRemovalReward(removed.CosmeticId, removed.CosmeticType);
    }
}
