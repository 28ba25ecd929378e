namespace Kestrine.Rules.Rewards;

/// <summary>Marks a whole transaction as seen. Does nothing if it isn't stored any more.</summary>
sealed class MarkTransactionSeen_MorvicAuditCmd(UserTransactions transactions) : AuditCommand<MarkTransactionSeen_MorvicAudit>
{
    public override MorvicResult Execute(MarkTransactionSeen_MorvicAudit audit)
    {
        if (transactions.FindTransactionByUid(audit.uid) is { } transaction) transactions.MarkAllTransactionStepsSeen(transaction);
        return MorvicResult.SuccessfulResult;
    }
}
