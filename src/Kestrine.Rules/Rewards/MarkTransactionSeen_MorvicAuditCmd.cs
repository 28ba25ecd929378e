namespace Kestrine.Rules.Rewards;

/// <summary>The player has seen a whole reward. Does nothing if it isn't waiting to be shown any more.</summary>
sealed class MarkTransactionSeen_MorvicAuditCmd(UserTransactions transactions) : AuditCommand<MarkTransactionSeen_MorvicAudit>
{
    public override MorvicResult Execute(MarkTransactionSeen_MorvicAudit audit)
    {
        if (transactions.FindTransactionByUid(audit.uid) is { } transaction) transactions.MarkAllTransactionStepsSeen(transaction);
        return MorvicResult.SuccessfulResult;
    }
}
