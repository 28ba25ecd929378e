using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Rewards;

/// <summary>
/// Shows the player at home which rewards they haven't seen yet, for instance because the game was closed. What they leave undecided comes
/// again on the next visit.
/// </summary>
public sealed class UnseenRewards : IHomePopup
{
    /// <summary>Home has its own way to show these.</summary>
    static readonly Type[] TransactionStepTypesHandledInCustomCode =
        [typeof(VenueUnlockedTransactionStep), typeof(SeasonPremiumPassUnlockTransansactionStep)];

    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly GenericRewardProcess genericRewardProcess = null!;
    [Inject] readonly CurrencyCollector currencyCollector = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    readonly HashSet<int> shownInThisVisit = [];

    public HomePopupOrder Order => HomePopupOrder.Rewards;

    [Inject]
    void Listen(Signal<ContextEnabledEvent> cameBack) => cameBack.Add(_ => shownInThisVisit.Clear());

    public IEnumerator? TryShow()
    {
        if (userTransactions.UnSeenTransactions.FirstOrDefault(transaction => transaction.RawSteps.Any(IsNew)) is not { } next) return null;
        foreach (var step in next.RawSteps) shownInThisVisit.Add(step.Uid);
        return Show(next);
    }

    /// <summary>
    /// Shows a transaction's rewards. Currencies from playing just fly to the bar, and so do gifts that their own dialog has shown. A price
    /// that was paid just before the game ended is only taken off the counter. All other rewards have a popup, unless they lie in a pack or
    /// belong to each new profile.
    /// </summary>
    IEnumerator Show(Transaction transaction)
    {
        var isPopup = transaction.Source != RewardSource.ProfileStart && !transaction.RawSteps.OfType<GenericBoxTransactionStep>().Any();
        if (isPopup)
        {
            List<CurrencyTransactionStep> counted = [.. transaction.FindUnseenStepsOfType<CurrencyTransactionStep>().Where(
                step => (step.AmountGained < 0 || ComesWithPlaying(step.Currency) || !step.CanShowReward())
                    && !UserTransactions.StepHasParentOfType<GachaBoxTransactionStep>(step))];
            yield return currencyCollector.CollectCurrencies(null, counted);
            rewardHelper.SendTransactionStepsSeenAudit(counted);
        }
        yield return genericRewardProcess.ShowRewardsProcess(new()
        {
            Transaction = transaction, HandleCurrencyRewardAsPopup = isPopup,
            TransactionStepTypesToIgnore = TransactionStepTypesHandledInCustomCode,
        });
    }

    bool ComesWithPlaying(CurrencyDefinition? currency) => campaignGachaBoxesSystem.IsCurrencyForCampaignGachaBoxes(currency)
        || currency == userSeasons.SeasonPointsCurrency || currency == gameConfig.CommonCurrencies.StarsCurrency;

    bool IsNew(TransactionStep step) =>
        !step.Seen && !UserTransactions.ShouldLeaveTransactionStep(step, TransactionStepTypesHandledInCustomCode)
            && !shownInThisVisit.Contains(step.Uid);
}
