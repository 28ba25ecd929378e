/*
 * Builds one analytics event per purchase and sends it. CreateReport fills in the item, the
 * spending and the event's own fields; the two Track methods add balances to that and differ in
 * which ones they add. Nothing here changes the player's currencies, so call it after the payment
 * if the balances should reflect it.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.LiveOps;

/// <summary>Reports what the player buys within an event.</summary>
static class EventPurchases
{
    public static MorvicAnalyticEvent CreateReport(IBaseLiveOpsEvent? liveOpsEvent, string? item, int quantity,
        CurrencyDefinition? currency, int amount)
    {
        var evt = new MorvicAnalyticEvent(PurchaseEvent).Add(Item, item).Add(ItemQuantity, quantity);
        // Without a currency the amount is dropped too, so a free item has no spending fields
        // instead of a spend of 0.
        if (currency != null) evt.Add(CurrencySpendType, currency.id).Add(CurrencySpendAmount, amount);
        liveOpsEvent?.AddAnalytics(evt);
        return evt;
    }

    /// <summary>Reports a purchase with the remaining balance of its currency.</summary>
    public static void Track(
        IMorvicAnalytics analytics, UserCurrencies currencies, IBaseLiveOpsEvent? liveOpsEvent, string? item, int quantity,
        CurrencyDefinition? currency, int amount)
    {
        var evt = CreateReport(liveOpsEvent, item, quantity, currency, amount);
        // Balances are added before Track sends the event.
        currencies.AddCurrencyBalanceAnalytic(currency, evt);
        analytics.Track(evt);
    }

    /// <summary>Reports a purchase with the remaining balances of all common currencies.</summary>
    public static void TrackWithBalances(
        IMorvicAnalytics analytics, UserCurrencies currencies, IBaseLiveOpsEvent? liveOpsEvent, string? item, int quantity,
        CurrencyDefinition? currency, int amount)
    {
        var evt = CreateReport(liveOpsEvent, item, quantity, currency, amount);
        // Doesn't depend on the currency spent, so a purchase without one still reports balances.
        currencies.AddCommonCurrenciesToAnalyticEvent(evt);
        analytics.Track(evt);
    }
}
