/*
 * Records each transaction announced by a signal, together with the local time, and writes the
 * list to the log from a console menu entry. The constructor subscribes and adds the menu entry,
 * and OnDiDestroyed undoes both, so the container has to call it at the end. Entries are only ever
 * added, which keeps the list in order of arrival.
 */
using Quillon.UI.Console;

namespace Kestrine.Workshop.Overlay;

public readonly record struct HistoricalTransaction(Transaction Transaction, DateTime Timestamp);

/// <summary>Remembers what the player received and spent in this session. The console writes it into the log.</summary>
public sealed class TransactionInspectorDataCollector : IDiDestroyedHandler
{
    const string MenuPath = "Write transactions";

    readonly Signal<Transaction> onTransactionCreatedSignal;
    readonly UserTransactions userTransactions;
    readonly List<HistoricalTransaction> historicalTransactions = [];

    public TransactionInspectorDataCollector(Signal<Transaction> onTransactionCreatedSignal, UserTransactions userTransactions)
    {
        this.onTransactionCreatedSignal = onTransactionCreatedSignal;
        this.userTransactions = userTransactions;
        onTransactionCreatedSignal.Add(OnTransactionCreated);
        ZephConsole.AddMenu(MenuPath, Write);
    }

    /// <summary>The transactions, the oldest first.</summary>
    public IReadOnlyList<HistoricalTransaction> HistoricalTransactions => historicalTransactions;

    /// <summary>Whether parts of the transaction are still to be shown to the player.</summary>
    public bool IsHistoricalTransactionStillActive(HistoricalTransaction entry) =>
        entry.Transaction is { TransactionTo: { } stored } && userTransactions.FindTransactionByUid(stored.uid) != null;

    /// <summary>
    /// Without this, the signal and the console would keep the collector alive and go on calling
    /// it.
    /// </summary>
    public void OnDiDestroyed()
    {
        onTransactionCreatedSignal.Remove(OnTransactionCreated);
        ZephConsole.RemoveMenu(MenuPath);
    }

    void OnTransactionCreated(Transaction transaction) => historicalTransactions.Add(new(transaction, DateTime.Now));

    /// <summary>
    /// The mark for unseen transactions is worked out at the time of writing, so an entry can carry
    /// it in one write and lack it in the next. An empty list gives a single line saying so.
    /// </summary>
    void Write()
    {
        if (historicalTransactions.Count == 0) Logger.InfoCh("Transactions", "There were none yet.");
        foreach (var entry in historicalTransactions)
            Logger.InfoCh("Transactions", $"{entry.Timestamp:T} {entry.Transaction.Source}: "
                + string.Join(", ", entry.Transaction.RawSteps.Select(static step => step.GetType().Name))
                + (IsHistoricalTransactionStillActive(entry) ? " (not seen yet)" : ""));
    }
}
