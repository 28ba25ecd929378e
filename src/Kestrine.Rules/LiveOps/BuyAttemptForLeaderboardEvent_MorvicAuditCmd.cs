/*
 * Sells one extra attempt for the room that the player is in. Execute makes its checks before it
 * creates the transaction, so a refused purchase takes no currency. After that it pays, raises the
 * allowance through the event's handler, reports the purchase and completes the transaction.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Buys another attempt in a showdown's room, as long as there is time for it.</summary>
sealed class BuyAttemptForLeaderboardEvent_MorvicAuditCmd(
    UserLiveOpsEvents liveOpsEvents, LiveOpsEventHandlers liveOpsEventHandlers, UserCurrencies currencies, IRewardSystem rewardSystem,
    UserTransactions userTransactions, IMorvicAnalytics analytics, IMorvicEventDispatcher events)
    : AuditCommand<BuyAttemptForLeaderboardEvent_MorvicAudit>
{
    public override MorvicResult Execute(BuyAttemptForLeaderboardEvent_MorvicAudit audit)
    {
        if (audit.game is not { } template)
            return MorvicResult.CreateFail(ErrorCodes.NullRef, "Game template is null for BuyAttemptForLeaderboardEvent_MorvicAudit");
        // A showdown that isn't running shares its error code with a closed room below; the
        // message tells them apart.
        if (liveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(template) is not { } showdown)
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_BuyTicketState,
                "Failed to find active event " + template.idLabel);
        // Attempts are for the present room only: the next room begins with new ones.
        if (!showdown.InAnActiveLeaderboard || !showdown.IsRoomOpenForPlays())
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_BuyTicketState,
                "No room to play in for event " + template.idLabel);
        var cost = showdown.BuyAttemptCost;
        if (!currencies.CanAfford(cost))
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_CanNotAfford,
                $"Can not afford to buy extra attempts, cost {cost?.amount}. owned {currencies.GetActualValue(cost?.currency)} " +
                $"for event {template.idLabel}");

        // The payment is booked on this transaction, from which the balance changes for the event
        // are read.
        var transaction = rewardSystem.CreateTransaction(RewardSource.SongLeaderboardEventBuyAttempt);
        currencies.TryDecrease(cost, transaction);
        // Assumes that a handler exists for a showdown that was found; a null here would throw
        // after the payment.
        liveOpsEventHandlers.GetHandlerTyped<LiveOpsLeaderboardEventHandler>(showdown)!.Cmd_IncreaseAttemptAllowance();
        // With a null cost the amount is 0, and the report leaves out the spending fields.
        EventPurchases.Track(analytics, currencies, showdown, KestrineAnalyticsConstants.live_event_item_extra_play, 1, cost?.currency,
            cost?.amount ?? 0);
        events.Dispatch(new BuyAttemptForLeaderboardEvent(template.idLabel, showdown.Template, WasForVideoAd: false,
            AuditHelpers.GetBalanceChanges(transaction)));
        transaction.Complete();
        // Leaves no step of this purchase waiting to be shown to the player.
        userTransactions.MarkAllTransactionStepsSeen(transaction);
        return MorvicResult.SuccessfulResult;
    }
}
