namespace Kestrine.Rules.Rewards;

/// <summary>Sums up what a transaction did to each currency.</summary>
public static class AuditHelpers
{
    public readonly record struct BalanceChangesSince(
        Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges, CurrencyTransactionStep? LastSeenStep);

    public static Dictionary<CurrencyDefinition, BalanceChange> GetBalanceChanges(Transaction? transaction) =>
        Sum(transaction?.FindAllStepsOfType<CurrencyTransactionStep>() ?? []);

    /// <summary>
    /// Sums up the changes after the given step. To get the changes of several rewards in one transaction separately, pass the last step
    /// that the previous call has returned.
    /// </summary>
    public static BalanceChangesSince GetBalanceChangesSince(Transaction transaction, CurrencyTransactionStep? lastSeenStep)
    {
        var steps = transaction.FindUnseenStepsOfType<CurrencyTransactionStep>();
        if (lastSeenStep != null) steps.RemoveRange(0, steps.IndexOf(lastSeenStep) + 1);
        return new(Sum(steps), steps.LastOrDefault() ?? lastSeenStep);
    }

    static Dictionary<CurrencyDefinition, BalanceChange> Sum(List<CurrencyTransactionStep> steps)
    {
        Dictionary<CurrencyDefinition, BalanceChange> changes = [];
        foreach (var step in steps)
        {
            if (step.Currency is not { } currency) continue;
            var earlier = changes.GetValueOrDefault(currency, new(step.AmountBefore, 0, 0));
            changes[currency] = new(earlier.Before, step.AmountAfter, earlier.Change + step.AmountGained);
        }
        return changes;
    }
}
