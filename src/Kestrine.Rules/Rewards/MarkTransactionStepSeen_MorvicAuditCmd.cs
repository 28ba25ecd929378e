namespace Kestrine.Rules.Rewards;

/// <summary>The player has seen parts of rewards.</summary>
sealed class MarkTransactionStepSeen_MorvicAuditCmd(UserTransactions transactions) : AuditCommand<MarkTransactionStepSeen_MorvicAudit>
{
    public override MorvicResult Execute(MarkTransactionStepSeen_MorvicAudit audit)
    {
        foreach (var uid in audit.uids) transactions.MarkTransactionStepSeen(transactions.FindStepByUid(uid));
        return MorvicResult.SuccessfulResult;
    }
}
