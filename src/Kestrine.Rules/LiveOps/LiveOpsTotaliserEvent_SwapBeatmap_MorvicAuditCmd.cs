/*
 * Sells the player a different song in place of one on offer in a totaliser event. Execute checks
 * the request, the event, the price and that a replacement exists, all before it takes money. It
 * then completes the payment in its own transaction, swaps the song, and reports the purchase to
 * analytics and listeners.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Replaces a song on offer by another one, for a price.</summary>
sealed class LiveOpsTotaliserEvent_SwapBeatmap_MorvicAuditCmd(
    UserLiveOpsEvents liveOpsEvents, IRewardSystem rewardSystem, UserCurrencies currencies, UserTransactions userTransactions,
    IMorvicAnalytics analytics, IMorvicEventDispatcher events) : AuditCommand<LiveOpsTotaliserEvent_SwapBeatmap_MorvicAudit>
{
    public override MorvicResult Execute(LiveOpsTotaliserEvent_SwapBeatmap_MorvicAudit audit)
    {
        if (audit.game is not { } template)
            return MorvicResult.CreateFail(
                ErrorCodes.NullRef, "Game template is null for LiveOpsTotaliserEvent_SwapBeatmap_MorvicAuditCmd");
        if (audit.beatmap is not { } beatmap)
            return MorvicResult.CreateFail(ErrorCodes.NullRef, "Beatmap is null for LiveOpsTotaliserEvent_SwapBeatmap_MorvicAuditCmd");
        if (liveOpsEvents.FindTyped<LiveOpsTotaliserEvent>(template) is not { } totaliser)
            return MorvicResult.CreateFail(ErrorCodes.TotaliserEvent_MissingEvent, "Failed to find active event " + template.idLabel);
        var cost = totaliser.PayToSingleSongSwapCost;
        // An event without a swap currency fails here too, so the payment below has a currency to
        // use.
        if (totaliser.PayToSwapSongCurrency is not { } hard || !currencies.CanAfford(hard, cost))
            return MorvicResult.CreateFail(
                ErrorCodes.TotaliserEvent_PayToSwapSongState,
                $"Can not afford to pay to refresh, cost {cost}. owned {currencies.ActualHardCurrencyAmount}");
        // Only looks whether there is another song, so that nobody pays for a swap that can't
        // happen. The swap itself is left to RefreshBeatmap.
        if (totaliser.FindReplacement(beatmap) == null)
            return MorvicResult.CreateFail(ErrorCodes.TotaliserEvent_PayToSwapSongState, "No other song for " + beatmap.idLabel);

        var transaction = rewardSystem.CreateTransaction(RewardSource.Unknown);
        currencies.TryDecrease(hard, cost, transaction);
        transaction.Complete();
        userTransactions.MarkAllTransactionStepsSeen(transaction);
        var other = totaliser.RefreshBeatmap(beatmap, fromVideoAd: false);
        EventPurchases.TrackWithBalances(analytics, currencies, totaliser, KestrineAnalyticsConstants.TotaliserSongSwap, 1, hard, cost);
        // If the swap returns no song, the event carries null and the id 0.
        events.Dispatch(new TotaliserEventSongSwapEvent(beatmap, (int)beatmap.id, other, (int)(other?.id ?? 0), totaliser.Template,
            AuditHelpers.GetBalanceChanges(transaction)));
        return MorvicResult.SuccessfulResult;
    }
}
