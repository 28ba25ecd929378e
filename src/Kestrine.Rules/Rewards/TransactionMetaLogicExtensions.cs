/*
 * Lets callers query steps without checking for null first. Queries on a transaction forward to
 * its Find methods, and those on a step search the step's ParentTransaction and keep its direct
 * children. The MatchesType methods are the type tests that TransactionStep.Matches builds on.
 */
namespace Kestrine.Rules.Rewards;

/// <summary>Queries for the steps of a transaction, or for the child steps of a step. Null has no steps.</summary>
public static class TransactionMetaLogicExtensions
{
    public static List<TransactionStep> GetChildTransactionSteps(this Transaction? transaction, YesNoAny isSeen) =>
        transaction?.FindSteps(isSeen) ?? [];
    public static List<TransactionStep> GetUnseenTransactionSteps(this Transaction? transaction) =>
        transaction.GetChildTransactionSteps(YesNoAny.No);

    public static List<T> GetUnseenTransactionStepsForType<T>(
        this Transaction? transaction, YesNoAny isSeen = YesNoAny.No) where T : TransactionStep =>
        transaction?.FindStepsForType<T>(isSeen) ?? [];

    /// <summary>
    /// The parent must have been added to a transaction before, since that is what sets the
    /// ParentTransaction searched here.
    /// </summary>
    public static List<TransactionStep> GetChildTransactionSteps(this TransactionStep? parentTransactionStep, YesNoAny isSeen) =>
        parentTransactionStep.GetChildTransactionStepsForType<TransactionStep>(isSeen);
    public static List<TransactionStep> GetUnseenChildTransactionSteps(this TransactionStep? parentTransactionStep) =>
        parentTransactionStep.GetChildTransactionSteps(YesNoAny.No);

    /// <summary>
    /// The null check matters beyond avoiding an exception: steps without a parent have a null
    /// ParentStep, so comparing with null would select them all. Parents are compared by reference,
    /// and grandchildren are not included.
    /// </summary>
    public static List<T> GetChildTransactionStepsForType<T>(
        this TransactionStep? parentTransactionStep, YesNoAny isSeen) where T : TransactionStep =>
        parentTransactionStep == null ? []
            : [.. parentTransactionStep.ParentTransaction.FindStepsForType<T>(isSeen)
                .Where(step => step.ParentStep == parentTransactionStep)];
    public static List<T> GetUnseenChildTransactionStepsForType<T>(this TransactionStep? parentTransactionStep) where T : TransactionStep =>
        parentTransactionStep.GetChildTransactionStepsForType<T>(YesNoAny.No);

    /// <summary>
    /// False if either the step or the type is null.
    /// </summary>
    public static bool MatchesType(this TransactionStep? transactionStep, Type? typeToCheck) =>
        typeToCheck?.IsInstanceOfType(transactionStep) == true;

    /// <summary>
    /// A null list matches any step, but an empty one matches none. That is why Matches tests its
    /// ignore list for null itself; otherwise a missing list would ignore every step.
    /// </summary>
    public static bool MatchesType(this TransactionStep? transactionStep, IReadOnlyList<Type>? typesToCheck) =>
        transactionStep != null && (typesToCheck == null || typesToCheck.Any(type => transactionStep.MatchesType(type)));
}
