/*
 * Looks up the steps of a transaction by whether the player has seen them and by their class. The
 * untyped queries hand their filters to TransactionStep.Matches, while the generic ones go through
 * the private OfType, which filters by the type parameter first. Queries that return a list
 * collect it in AddTo. They read the live step list and leave it unchanged, whereas
 * GetCollatedSteps merges and sorts a copy and keeps the result in collatedSteps.
 */
namespace Kestrine.Rules.Rewards;

public sealed partial class Transaction
{
    /// <summary>
    /// This is a view of the live list and not a copy, so adding a step while a caller enumerates
    /// it makes the enumeration throw.
    /// </summary>
    public IReadOnlyList<TransactionStep> RawSteps => steps;
    public int UnseenStepCount => steps.Count(step => !step.Seen);
    /// <summary>
    /// True for a transaction without steps. Steps without a record count as seen, so they don't
    /// hold this back.
    /// </summary>
    public bool HaveAllStepsBeenSeen => steps.TrueForAll(step => step.Seen);
    public bool StillOwes => steps.Exists(step => step.StillOwes);

    public bool HasTransactionSteps() => steps.Count > 0;

    // Steps also match if their class derives from the given type. Results are appended to the passed list, if there is one.

    public TransactionStep? FindStep(
        YesNoAny isSeen, IReadOnlyList<Type>? stepTypesToInclude = null, IReadOnlyList<Type>? stepTypesToIgnore = null) =>
        steps.Find(step => step.Matches(isSeen, stepTypesToInclude, stepTypesToIgnore));

    /// <summary>
    /// A passed list is not cleared, so one list can gather the results of several queries.
    /// </summary>
    public List<TransactionStep> FindSteps(
        YesNoAny isSeen, IReadOnlyList<Type>? stepTypesToInclude = null, IReadOnlyList<Type>? stepTypesToIgnore = null,
        List<TransactionStep>? contents = null) =>
        AddTo(contents, steps.Where(step => step.Matches(isSeen, stepTypesToInclude, stepTypesToIgnore)));

    public List<TransactionStep> FindUnseenSteps(
        IReadOnlyList<Type>? stepTypesToInclude = null, IReadOnlyList<Type>? stepTypesToIgnore = null,
        List<TransactionStep>? contents = null) =>
        FindSteps(YesNoAny.No, stepTypesToInclude, stepTypesToIgnore, contents);

    /// <summary>
    /// The first match in the order in which the steps were added, or null if there is none.
    /// </summary>
    public T? FindStepOfType<T>(YesNoAny isSeen, IReadOnlyList<Type>? stepTypesToIgnore = null) where T : TransactionStep =>
        OfType<T>(isSeen, stepTypesToIgnore).FirstOrDefault();

    public T? FindUnseenStepOfType<T>(IReadOnlyList<Type>? stepTypesToIgnore = null) where T : TransactionStep =>
        FindStepOfType<T>(YesNoAny.No, stepTypesToIgnore);

    public List<T> FindStepsForType<T>(
        YesNoAny isSeen, IReadOnlyList<Type>? stepTypesToIgnore = null, List<T>? contents = null) where T : TransactionStep =>
        AddTo(contents, OfType<T>(isSeen, stepTypesToIgnore));

    public List<T> FindAllStepsOfType<T>(
        IReadOnlyList<Type>? stepTypesToIgnore = null, List<T>? contents = null) where T : TransactionStep =>
        FindStepsForType(YesNoAny.Any, stepTypesToIgnore, contents);

    public List<T> FindUnseenStepsOfType<T>(
        IReadOnlyList<Type>? stepTypesToIgnore = null, List<T>? contents = null) where T : TransactionStep =>
        FindStepsForType(YesNoAny.No, stepTypesToIgnore, contents);

    /// <summary>
    /// Looks one level up only: a step whose grandparent is a P, but whose parent isn't, is left
    /// out.
    /// </summary>
    public List<T> FindStepsForTypeWithDirectParentOfType<T, P>(
        YesNoAny isSeen, List<T>? contents = null) where T : TransactionStep where P : TransactionStep =>
        AddTo(contents, OfType<T>(isSeen, null).Where(step => step.ParentStep is P));

    public List<T> FindUnseenStepsForTypeWithDirectParentOfType<T, P>(List<T>? contents = null) where T : TransactionStep
        where P : TransactionStep =>
        FindStepsForTypeWithDirectParentOfType<T, P>(YesNoAny.No, contents);

    /// <summary>Returns the steps in the order in which they should be shown, with similar ones merged. Cached.</summary>
    public List<TransactionStep> GetCollatedSteps(bool collateCategories = false)
    {
        if (collatedSteps != null) return collatedSteps;
        List<TransactionStep> merged = [.. steps];
        // The count is read again on each pass because TryCollate removes the later steps that it
        // merges. With steps A, B, C where A absorbs C, the list shrinks to A, B and the loop ends
        // after B.
        for (var i = 0; i < merged.Count; i++)
            merged[i].TryCollate(merged, i, collateCategories: false);
        // Order is a stable sort, so steps that compare as equal, as they do by default, stay in
        // the order in which they were added.
        return collatedSteps = [.. merged.Order(Comparer<TransactionStep>.Create((a, b) => a.CompareTo(b)))];
    }

    /// <summary>
    /// The include list is null, which lets all types pass, because the type parameter has already
    /// done that filtering.
    /// </summary>
    IEnumerable<T> OfType<T>(YesNoAny isSeen, IReadOnlyList<Type>? stepTypesToIgnore) where T : TransactionStep =>
        steps.OfType<T>().Where(step => step.Matches(isSeen, null, stepTypesToIgnore));

    static List<T> AddTo<T>(List<T>? contents, IEnumerable<T> found)
    {
        contents ??= [];
        // The query is lazy and runs only here, while the results are being appended.
        contents.AddRange(found);
        return contents;
    }
}
