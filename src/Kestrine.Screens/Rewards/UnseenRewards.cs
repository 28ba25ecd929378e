using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Rewards;

/// <summary>
/// Shows rewards on the home screen that the player hasn't seen yet, for instance because the game was closed. If the player doesn't decide
/// what to do with a reward, it is shown again on their next visit.
/// </summary>
public sealed class UnseenRewards : IHomePopup
{
    /// <summary>The types of steps that other parts of the home screen show.</summary>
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
    /// Shows a transaction's rewards. Most currencies get a popup, but those that the player has earned by playing, for example, just fly
    /// to the currency bar.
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
