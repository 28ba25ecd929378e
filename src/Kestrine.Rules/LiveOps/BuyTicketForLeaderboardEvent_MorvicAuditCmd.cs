/*
 * Sells tickets for a number of spins that must match a configured offer. The showdown turns that
 * offer into the ticket count and the price, so the two can depend on its state and not just on
 * the request. Execute then books payment and tickets on one transaction, reports the purchase and
 * completes it.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Buys the tickets that are missing for some spins of the wheel.</summary>
sealed class BuyTicketForLeaderboardEvent_MorvicAuditCmd(
    LiveOpsLeaderboardEventSettings settings, UserLiveOpsEvents liveOpsEvents, UserCurrencies currencies, IRewardSystem rewardSystem,
    IMorvicAnalytics analytics, IMorvicEventDispatcher events) : AuditCommand<BuyTicketForLeaderboardEvent_MorvicAudit>
{
    public override MorvicResult Execute(BuyTicketForLeaderboardEvent_MorvicAudit audit)
    {
        if (audit.game is not { } template)
            return MorvicResult.CreateFail(ErrorCodes.NullRef, "Game template is null for BuyTicketForLeaderboardEvent_MorvicAudit");
        // A running showdown without a ticket currency is refused like a missing one, as there
        // would be nothing to sell.
        if (liveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(template) is not { TicketCurrency: { } tickets } showdown)
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_BuyTicketState,
                "Failed to find active event " + template.idLabel);
        // The count must equal an offer's count: with offers for 1 and 10 spins, a request for 5
        // fails.
        if (Array.Find(settings.buySpinCountAndCosts, offer => offer.count == audit.spinCount) is not { } offer)
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_BuyTicketState, $"Invalid spin count {audit.spinCount}.");
        showdown.CalculateBuyTicketAmounts(offer, out var count, out var price);
        // A showdown without a currency for buying tickets also ends here, as unaffordable.
        if (showdown.CurrencyUsedToBuyTickets is not { } hard || !currencies.CanAfford(hard, price))
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_CanNotAfford,
                $"Can not afford to buy gacha ticket, cost {price}. owned {currencies.ActualHardCurrencyAmount}");

        var transaction = rewardSystem.CreateTransaction(RewardSource.SongLeaderboardEventBuyTicket);
        currencies.TryDecrease(hard, price, transaction);
        currencies.Increase(tickets, count, transaction);
        // Comes after both bookings, so the balance changes cover the currency spent and the
        // tickets gained.
        events.Dispatch(new TicketForLeaderboardEventBoughtEvent(showdown.Template, hard, price, tickets, count,
            AuditHelpers.GetBalanceChanges(transaction)));
        // Reports the number of tickets sold, not the number of spins asked for.
        EventPurchases.Track(analytics, currencies, showdown, tickets.idLabel, count, hard, price);
        transaction.AddLiveOpsLeaderboardData(showdown.Template.id, showdown.LeaderboardSegmentIndex, showdown.LeaderboardId);
        transaction.Complete();
        return MorvicResult.SuccessfulResult;
    }
}
