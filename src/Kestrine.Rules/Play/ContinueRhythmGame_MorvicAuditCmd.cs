/*
 * Works out the price of continuing from the active game and the audit's star index and retry
 * count, sets it to zero if a watched ad covers it, and then takes it from the player's
 * currencies. Analytics and the event come after the payment, so a continue that can't be paid for
 * reports nothing.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;
using RewardSource = Kestrine.Model.Player.RewardSource;

namespace Kestrine.Rules.Play;

/// <summary>Continues a failed play, for gems or for a watched ad.</summary>
sealed class ContinueRhythmGame_MorvicAuditCmd : AuditCommand<ContinueRhythmGame_MorvicAudit>
{
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly UserActiveRhythmGame activeGame = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly IMorvicAnalytics analytics = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    public override MorvicResult Execute(ContinueRhythmGame_MorvicAudit audit)
    {
        var type = activeGame.ActiveBeatmapTemplate.GetBeatmapType();
        var cost = activeGame.CalculateRetryCost(type, audit.starIndex, audit.retryCount);
        // All three must hold: a free continue is available, this beatmap type allows it, and the
        // active game accepts an ad for this star and retry. Otherwise the free continue isn't
        // used up and the full price applies.
        if (userVideoAds.ContinueGameplayForFreeAvailable && userVideoAds.IsContinueGameplayAvailableForBeatmapType(type)
            && activeGame.CanUseVideoAdForRetry(type, audit.starIndex, audit.retryCount))
        {
            Logger.LogCh("Game", "Using free continue gameplay because we watched a video ad.");
            // Setting the amount to zero, instead of returning early, keeps the free continue on
            // the same path as a paid one, so it is still tracked.
            cost.amount = 0;
            userVideoAds.Cmd_UseContinueGameplayForFree();
        }

        var transaction = rewardSystem.CreateTransaction(RewardSource.RhythmGameContinue);
        if (!userCurrencies.TryDecrease(cost, transaction))
            return MorvicResult.CreateFail(ErrorCodes.CanNotAfford, "Can't afford to continue rhythm game");
        // A transaction to which no steps were added is left uncompleted.
        if (transaction.HasTransactionSteps()) transaction.Complete();

        Track(audit, cost);
        // Only paid continues raise the event. Its balance changes are read from the transaction,
        // so this has to follow the payment.
        if (cost.amount > 0)
            events.Dispatch(new ContinueRhythmGameEvent(
                AuditHelpers.GetBalanceChanges(transaction), activeGame.ActiveBeatmapTemplate, (int)activeGame.ActiveBeatmapTemplateId));
        return MorvicResult.SuccessfulResult;
    }

    void Track(ContinueRhythmGame_MorvicAudit audit, CurrencyAmountTO cost)
    {
        if (!analytics.Enabled) return;
        // A free continue is also sent as a purchase, with a spend amount of 0.
        var purchase = new MorvicAnalyticEvent(PurchaseEvent).Add(Item, "song_continue").Add(ItemQuantity, 1)
            .Add(CurrencySpendType, cost.currency_id).Add(CurrencySpendAmount, cost.amount);
        userCurrencies.AddCurrencyBalanceAnalytic(cost.currency, purchase);
        analytics.Track(purchase);
        analytics.Track(new MorvicAnalyticEvent(BeatmapContinueEvent).Add(PlayId, activeGame.ActiveGameUniqueId)
            .Add(StageIndex, audit.starIndex));
    }
}
