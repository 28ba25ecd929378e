/*
 * Finds the player's stored transactions and their steps by uid, source, type, seen state or
 * parent step. The step queries build on GetSteps, which passes a selection of Unseen to StepsOf,
 * and then narrow the result. Unseen is shared with the rest of the class and filled from the
 * profile on first use. Steps already seen are returned too unless a method filters them out,
 * because a transaction can stay stored when only some of its steps have been seen.
 */
namespace Kestrine.Rules.Rewards;

// The returned sequences are evaluated lazily: copy them before marking steps as seen in a loop.
public sealed partial class UserTransactions
{
    /// <summary>
    /// This is the stored list itself, not a copy, so it shrinks when a transaction is marked as
    /// seen.
    /// </summary>
    public IReadOnlyList<Transaction> UnSeenTransactions => Unseen;
    public bool HasUnseenTransactions => Unseen.Count > 0;

    /// <summary>
    /// Transactions and steps take their uids from one counter. A first transaction with two stored
    /// steps gets 1, and its steps 2 and 3, so a step's uid finds nothing here.
    /// </summary>
    public Transaction? FindTransactionByUid(int uid) => Unseen.Find(transaction => transaction.TransactionTo.uid == uid);
    public TransactionStep? FindStepByUid(int uid) => GetAllSteps().FirstOrDefault(step => step.Uid == uid);

    public bool HasUnseenTransactionSteps(IReadOnlyList<Type>? typesToIgnore = null) =>
        GetAllUnseenSteps().Any(step => !ShouldLeaveTransactionStep(step, typesToIgnore));

    /// <summary>Whether the list contains the step's class or a class derived from it.</summary>
    public static bool ShouldLeaveTransactionStep(TransactionStep? transactionStep, IReadOnlyList<Type>? stepsToLeave) =>
        transactionStep != null && stepsToLeave?.Any(transactionStep.GetType().IsAssignableFrom) == true;

    public IEnumerable<Transaction> GetAllTransactions(RewardSource[] sources) =>
        Unseen.Where(transaction => sources.Contains(transaction.Source));
    public IEnumerable<Transaction> GetAllTransactions(RewardSource source) => Unseen.Where(transaction => transaction.Source == source);

    public IEnumerable<TransactionStep> GetAllSteps() => GetSteps<TransactionStep>();
    public IEnumerable<TransactionStep> GetAllSteps(RewardSource source) => GetSteps<TransactionStep>(source);
    public IEnumerable<TransactionStep> GetAllUnseenSteps() => GetUnseenSteps<TransactionStep>();

    public IEnumerable<T> GetSteps<T>() where T : TransactionStep => StepsOf<T>(Unseen);
    public IEnumerable<T> GetSteps<T>(RewardSource[] sources) where T : TransactionStep => StepsOf<T>(GetAllTransactions(sources));
    public IEnumerable<T> GetSteps<T>(RewardSource source) where T : TransactionStep => StepsOf<T>(GetAllTransactions(source));
    public IEnumerable<TransactionStep> GetStepsAsTransactionSteps<T>(RewardSource source) where T : TransactionStep => GetSteps<T>(source);

    public IEnumerable<T> GetUnseenSteps<T>() where T : TransactionStep => GetSteps<T>().Where(step => !step.Seen);
    public IEnumerable<T> GetUnseenSteps<T>(RewardSource source, IReadOnlyList<Type>? typesToIgnore = null) where T : TransactionStep =>
        GetSteps<T>(source).Where(step => !step.Seen && !ShouldLeaveTransactionStep(step, typesToIgnore));

    /// <summary>
    /// A step without a parent never matches, because null is not a P.
    /// </summary>
    public IEnumerable<T> GetStepsWithDirectParent<T, P>() where T : TransactionStep where P : TransactionStep =>
        GetSteps<T>().Where(step => step.ParentStep is P);
    public IEnumerable<T> GetStepsWithDirectParent<T, P>(RewardSource[] sources) where T : TransactionStep where P : TransactionStep =>
        GetSteps<T>(sources).Where(step => step.ParentStep is P);
    public IEnumerable<T> GetStepsWithDirectParent<T, P>(RewardSource source) where T : TransactionStep where P : TransactionStep =>
        GetSteps<T>(source).Where(step => step.ParentStep is P);
    public IEnumerable<T> GetUnseenStepsWithDirectParent<T, P>(RewardSource source) where T : TransactionStep where P : TransactionStep =>
        GetUnseenSteps<T>(source).Where(step => step.ParentStep is P);
    /// <summary>
    /// If step C is below B, and B below A, then C is found here for the types of both A and B, but
    /// by the direct queries only for B's.
    /// </summary>
    public IEnumerable<T> GetStepsWithAnyParent<T, P>(RewardSource source) where T : TransactionStep where P : TransactionStep =>
        GetSteps<T>(source).Where(StepHasParentOfType<P>);

    /// <summary>
    /// The search starts at the parent, so a step that is a P itself does not count.
    /// </summary>
    public static bool StepHasParentOfType<P>(TransactionStep step) where P : TransactionStep
    {
        for (var parent = step.ParentStep; parent != null; parent = parent.ParentStep)
            if (parent is P) return true;
        return false;
    }

    /// <summary>
    /// Marking the last unseen step removes its transaction from Unseen. A query that is still
    /// running reads that list, and would throw when it moves on to the next transaction.
    /// </summary>
    static IEnumerable<T> StepsOf<T>(IEnumerable<Transaction> transactions) where T : TransactionStep =>
        transactions.SelectMany(transaction => transaction.RawSteps).OfType<T>();
}
