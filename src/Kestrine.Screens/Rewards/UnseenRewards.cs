using System.Collections;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Rewards;

/// <summary>
/// At home, the player sees what they were given and haven't seen: also what a closed game has kept from them.
/// What they leave undecided comes again on the next visit.
/// </summary>
public sealed class UnseenRewards : IHomePopup
{
    /// <summary>Home has its own way to show these.</summary>
    static readonly Type[] TransactionStepTypesHandledInCustomCode =
        [typeof(VenueUnlockedTransactionStep), typeof(SeasonPremiumPassUnlockTransansactionStep)];

    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly GenericRewardProcess genericRewardProcess = null!;

    readonly HashSet<int> shownInThisVisit = [];

    public HomePopupOrder Order => HomePopupOrder.Rewards;

    [Inject]
    void Listen(Signal<ContextEnabledEvent> cameBack) => cameBack.Add(_ => shownInThisVisit.Clear());

    public IEnumerator? TryShow()
    {
        if (userTransactions.UnSeenTransactions.FirstOrDefault(transaction => transaction.RawSteps.Any(IsNew)) is not { } next) return null;
        foreach (var step in next.RawSteps) shownInThisVisit.Add(step.Uid);
        return genericRewardProcess.ShowRewardsProcess(
            new() { Transaction = next, TransactionStepTypesToIgnore = TransactionStepTypesHandledInCustomCode });
    }

    bool IsNew(TransactionStep step) =>
        !step.Seen && !UserTransactions.ShouldLeaveTransactionStep(step, TransactionStepTypesHandledInCustomCode)
            && !shownInThisVisit.Contains(step.Uid);
}
