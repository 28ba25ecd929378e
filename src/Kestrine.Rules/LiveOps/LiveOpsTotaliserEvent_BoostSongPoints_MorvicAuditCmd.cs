/*
 * Spends hard currency to raise the points of a song already played in an active totaliser event.
 * Execute first runs the checks that cost nothing, then takes the payment as the last step that
 * can fail, and only then opens a transaction for the points. Tracking and the dispatched event
 * come at the end, because both report the number of points the handler returned.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Increases the points of a played song, for a price.</summary>
sealed class LiveOpsTotaliserEvent_BoostSongPoints_MorvicAuditCmd(
    LiveOpsTotaliserEventSettings settings, LiveOpsEventHandlers liveOpsEventHandlers, IRewardSystem rewardSystem,
    UserCurrencies currencies, IMorvicAnalytics analytics, IMorvicEventDispatcher events)
    : AuditCommand<LiveOpsTotaliserEvent_BoostSongPoints_MorvicAudit>
{
    public override MorvicResult Execute(LiveOpsTotaliserEvent_BoostSongPoints_MorvicAudit audit)
    {
        if (audit.game is not { } template)
            return MorvicResult.CreateFail(
                ErrorCodes.NullRef, "Game template is null for LiveOpsTotaliserEvent_BoostSongPoints_MorvicAuditCmd");
        if (audit.beatmap is not { } beatmap)
            return MorvicResult.CreateFail(ErrorCodes.NullRef, "Beatmap is null for LiveOpsTotaliserEvent_BoostSongPoints_MorvicAuditCmd");
        if (liveOpsEventHandlers.GetHandlerTyped<LiveOpsTotaliserEventHandler>(template) is not { } handler)
            return MorvicResult.CreateFail(ErrorCodes.TotaliserEvent_MissingEvent, "Failed to find active event " + template.idLabel);
        // Uses the same multiplier as the call that adds the points below, so a player isn't
        // charged for a boost worth less than one point.
        if (handler.GetPointsToAddToPlayedBeatmap(beatmap, settings.gemPointsBoostMultiplier) < 1)
            return MorvicResult.CreateFail(
                ErrorCodes.TotaliserEvent_PayToSwapSongState, "Can not boost song points as the points to add would be 0");
        // TryDecrease tests and takes the amount in one step. A failure return added after it
        // would cost the player the price without a boost.
        var cost = settings.gemPointsBoostCost;
        // Paid outside the transaction, since the payment isn't shown to the player.
        if (currencies.HardCurrencyDefinition is not { } hard || !currencies.TryDecrease(hard, cost, null))
            return MorvicResult.CreateFail(ErrorCodes.TotaliserEvent_PayToSwapSongState,
                $"Can not afford to pay to boost song points, cost {cost}. owned {currencies.ActualHardCurrencyAmount}");

        var transaction = rewardSystem.CreateTransaction(RewardSource.SongEnd);
        var extra = handler.AddPointsToPlayedBeatmap(beatmap, settings.gemPointsBoostMultiplier, transaction);
        transaction.Complete();
        EventPurchases.TrackWithBalances(analytics, currencies, handler.Event, KestrineAnalyticsConstants.TotaliserEventToken, extra, hard,
            cost);
        // The balance changes come from the points' transaction alone, and the payment was made
        // without one.
        events.Dispatch(new TotaliserEventExtraPointsEvent(FromAd: false, handler.Event.Template, transaction, extra,
            AuditHelpers.GetBalanceChanges(transaction)));
        return MorvicResult.SuccessfulResult;
    }
}
