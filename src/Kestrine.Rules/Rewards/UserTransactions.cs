namespace Kestrine.Rules.Rewards;

/// <summary>
/// The transactions that the player hasn't seen yet, such as the rewards of a play or a purchase. They are stored in the profile, so
/// screens can still show them after a restart.
/// </summary>
public sealed partial class UserTransactions(MyProfileTO profileTO)
{
    /// <summary>
    /// The maximum number of stored transactions. Beyond this, the oldest are dropped, except those from which the player can still claim
    /// something.
    /// </summary>
    public const int MaxRecords = 100;

    [Inject] readonly TransactionStepsMapping stepsMapping = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;
    [Inject] readonly UserStarMilestones milestones = null!;
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;

    List<Transaction>? unseenTransactions;

    public PlayerTransactionsTO Data { get; } = profileTO.transactions ??= new(profileTO.Root);

    List<Transaction> Unseen => unseenTransactions ??= [.. Data.unseenTransactions.Select(stepsMapping.CreateTransactionFromTO)];

    /// <summary>Assigns uids to a completed transaction, and stores it.</summary>
    public void AddUnseenTransactions(Transaction transaction)
    {
        var unseen = Unseen;
        var record = transaction.TransactionTo;
        if (record.uid != 0) throw new InvalidOperationException($"For some reason this transaction already have a uid!? {record.uid}");

        record.uid = ++Data.lastUid;
        foreach (var step in transaction.RawSteps)
        {
            if (step.BaseStepTO is not { } stepTo) continue;
            if (stepTo.uid != 0)
                throw new InvalidOperationException($"For some reason this step already have a uid!? {stepTo} -> {stepTo.uid}");
            stepTo.uid = ++Data.lastUid;
        }
        foreach (var step in transaction.RawSteps)
            if (step is { BaseStepTO: { } stepTo, ParentStep: { } parent }) stepTo.parentUid = parent.Uid;

        unseen.Add(transaction);
        Data.unseenTransactions.Add(record);
        DropOldest();
    }

    /// <summary>Removes a transaction from the unseen ones, without marking its steps as seen.</summary>
    public void TransactionHasBeenSeen(Transaction transaction)
    {
        Unseen.Remove(transaction);
        Data.unseenTransactions.Remove(transaction.TransactionTo);
    }

    public void MarkAllTransactionStepsSeen(Transaction transaction)
    {
        foreach (var step in transaction.RawSteps)
            if (!step.Seen) step.Cmd_SetSeen(events);
        TransactionHasBeenSeen(transaction);
    }

    /// <summary>
    /// Marks the steps that needn't be shown any more as seen. Steps from which the player can still choose or claim something stay unseen.
    /// </summary>
    public void MarkSettledTransactionStepsSeen(Transaction transaction)
    {
        foreach (var step in transaction.RawSteps)
            if (!step.Seen && !step.StillOwes) step.Cmd_SetSeen(events);
        if (transaction.HaveAllStepsBeenSeen) TransactionHasBeenSeen(transaction);
    }

    public void MarkTransactionStepSeen(TransactionStep? step)
    {
        if (step == null) return;
        step.Cmd_SetSeen(events);
        if (step.ParentTransaction.HaveAllStepsBeenSeen) TransactionHasBeenSeen(step.ParentTransaction);
    }

    public void Cmd_SanitiseCompleteTransactions()
    {
        foreach (var transaction in Unseen.FindAll(transaction => transaction.HaveAllStepsBeenSeen))
            TransactionHasBeenSeen(transaction);
    }

    /// <summary>Drops announcements of venues for which the player no longer has enough stars.</summary>
    public void Cmd_SanitiseVenueUnlockedTransactions()
    {
        foreach (var transaction in Unseen.FindAll(transaction => !VenueTransactionIsValid(transaction)))
        {
            if (!transaction.StillOwes) TransactionHasBeenSeen(transaction);
            else
                // Only the venue's step is marked as seen. Cmd_SetSeen would also move the player to the venue.
                foreach (var step in transaction.FindAllStepsOfType<VenueUnlockedTransactionStep>()) step.StepTO!.seen = true;
        }
    }

    bool VenueTransactionIsValid(Transaction transaction) =>
        transaction.FindAllStepsOfType<VenueUnlockedTransactionStep>().TrueForAll(step =>
        starMilestonesSystem.FindStarMilestoneGroupForVenue(step.Venue) is { } group
        && group.Milestones.TrueForAll(milestone => milestones.GetMilestoneStatus(milestone) != UserStarMilestones.MilestoneState.Locked));

    /// <summary>Drops the oldest transactions if there are too many.</summary>
    void DropOldest()
    {
        for (var i = 0; i < Unseen.Count && Unseen.Count > MaxRecords;)
            if (Unseen[i].StillOwes) i++;
            else TransactionHasBeenSeen(Unseen[i]);
    }
}
