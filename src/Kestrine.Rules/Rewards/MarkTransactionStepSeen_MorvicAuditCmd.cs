/*
 * Looks up the audit's uids one by one in UserTransactions, marks what is found as seen, and
 * reports success once the loop has ended.
 */
namespace Kestrine.Rules.Rewards;

/// <summary>Marks single steps of transactions as seen.</summary>
sealed class MarkTransactionStepSeen_MorvicAuditCmd(UserTransactions transactions) : AuditCommand<MarkTransactionStepSeen_MorvicAudit>
{
    public override MorvicResult Execute(MarkTransactionStepSeen_MorvicAudit audit)
    {
        foreach (var uid in audit.uids) transactions.MarkTransactionStepSeen(transactions.FindStepByUid(uid));
        return MorvicResult.SuccessfulResult;
    }
}
