/*
 * Handles a request to buy an offer with a currency of the game. Execute first runs checks that
 * change no balance: the payload must lead to a subsystem that allows the purchase, the price must
 * match, and rewards must exist. Only then does it take the payment, into a transaction that it
 * hands to PurchasingSystemV2.MakePurchase, which adds the rewards to it and completes it. Payment
 * and rewards therefore share one transaction. The events go out last, after MakePurchase has
 * reported success.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;
using RewardSource = Kestrine.Model.Player.RewardSource;

namespace Kestrine.Rules.Shop.Purchases;

/// <summary>
/// Buys an offer for a currency of the game, at the offer's own price. The price in the request only shows which price the player saw.
/// </summary>
sealed class MakeGameCurrencyPurchase_MorvicAuditCmd(
    PurchasingSystemV2 purchasing, UserCurrencies userCurrencies, IRewardSystem rewardSystem, IMorvicAnalytics analytics,
    IMorvicEventDispatcher events)
    : AuditCommand<MakeGameCurrencyPurchase_MorvicAudit>
{
    public override MorvicResult Execute(MakeGameCurrencyPurchase_MorvicAudit audit)
    {
        if (audit.purchaseData is not { } purchase)
            return MorvicResult.CreateFail(ErrorCodes.GamePurchase_PurchaseDataIsNull, "audit is null.");
        if (string.IsNullOrEmpty(purchase.id))
            return MorvicResult.CreateFail(ErrorCodes.GamePurchase_PurchaseIdIsNull, "Game currency buy has a null id.");
        // Only the game currency half of the wrapper is set, so its Payload is purchase.data. If
        // that is null, no subsystem is found and CanPurchase returns a failure, which is why data
        // needs no null check of its own here.
        ShopPurchaseDataWrapper wrapper = new();
        wrapper.Setup(purchase);
        var canPurchase = purchasing.CanPurchase(wrapper);
        if (!canPurchase.IsSuccessful) return MorvicResult.CreateFail(ErrorCodes.GamePurchase_CanNotPurchase, canPurchase.ErrorMessage);
        // The mapping comes from the subsystem that handles the payload, not from the request.
        // Once both prices are known to be equal, purchase.cost can be charged below.
        if (CheckPrice(purchase, purchasing.GetSkuMapping(wrapper)) is { IsSuccessful: false } wrongPrice) return wrongPrice;
        // MakePurchase works out the rewards again, but only after the payment. Asking here
        // refuses an offer without rewards while the balance is still untouched.
        if (purchasing.GetRewards(wrapper) == null)
            return MorvicResult.CreateFail(ErrorCodes.GamePurchase_CanNotGetRewards, "Couldn't get rewards from game currency purchase.");
        // MakePurchase repeats this check, but by then the currency has been taken. Running it
        // here as well lets a refusal come before the payment.
        if (!purchasing.PassesFinalCheck(wrapper))
            return MorvicResult.CreateFail(ErrorCodes.PurchasingFailedMakePurchaseFailedForGameCurrency,
                "PurchasingSystem.MakePurchase failed for id: " + purchase.id);

        var trackingData = purchase.data?.trackingData;
        var source = trackingData?.rewardSource ?? RewardSource.Unknown;
        // This one transaction receives the payment from TryDecrease and then the rewards, because
        // the setup below returns it as the main transaction. Creating a second one for the
        // rewards would separate them from their price.
        var transaction = rewardSystem.CreateTransaction(source);
        if (!userCurrencies.TryDecrease(purchase.cost, transaction))
            return MorvicResult.CreateFail(ErrorCodes.PurchasingFailedCouldNotAffordGameCurrency,
                "Went to buy something for game currency but couldn't afford it. Shouldn't get to the audit stage. id: " + purchase.id);
        // The cost can't be null here, because CheckPrice has refused a missing cost or currency.
        Track(purchase.cost!, trackingData);
        // MakePurchase calls the second lambda after adding the rewards and before completing the
        // transaction, so the analytics fields are set by the time it completes.
        var result = purchasing.MakePurchase(new(wrapper, CompleteTransaction: true, () => transaction, main =>
        {
            main.Analytics_RewardSourceString = ShopRewardSource;
            PurchaseAnalytics.Describe(main, trackingData);
        }));
        if (!result.IsSuccessful)
            return MorvicResult.CreateFail(ErrorCodes.PurchasingFailedMakePurchaseFailedForGameCurrency,
                "PurchasingSystem.MakePurchase failed for id: " + purchase.id);
        // Without a product id in the tracking data, the event carries the id of the purchase
        // instead.
        events.DispatchAllocated(new BuyShopItemCompleteEventV2(
            PurchaseAnalytics.GetProductId(trackingData) ?? purchase.id, IsIAP: false, AuditHelpers.GetBalanceChanges(transaction),
            result.RewardsGiven, null, transaction, source));
        events.Dispatch(new CompleteGameCurrencyPurchaseEvent(result.AllTransactions, CompleteGameCurrencyPurchaseStatus.Success));
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>
    /// Looks for missing values before comparing, so that each failure has its own error.
    /// Currencies are compared by id and amounts must be equal in both directions: with a mapping
    /// of 450, a request with 500 is refused just like one with 400.
    /// </summary>
    static MorvicResult CheckPrice(GameCurrencyPurchaseData purchase, BaseSkuMapping? mapping)
    {
        if (mapping == null) return MorvicResult.CreateFail(ErrorCodes.GamePurchase_FailedSkuMappingNull, "Sku mapping was null.");
        if (mapping is not SkuMappingGameCurrency inGame)
            return MorvicResult.CreateFail(ErrorCodes.GamePurchase_FailedSkuIsIAPSku,
                "Got an IAP sku from the sub system in the game currency purchase flow.");
        if (purchase.cost is not { currency: { } currency } cost)
            return MorvicResult.CreateFail(ErrorCodes.GamePurchase_FailedCostWasNull, "Cost currency from audit was null");
        if (inGame.currency is not { currency: { } askedCurrency } asked)
            return MorvicResult.CreateFail(ErrorCodes.GamePurchase_FailedCostWasNull, "Cost currency from mapping was null");

        if (currency.id != askedCurrency.id)
            return MorvicResult.CreateFail(ErrorCodes.GamePurchase_FailedCostDidNotMatch,
                $"Cost currency from audit did not match, audit:{currency.id}, mapping:{askedCurrency.id}");
        if (cost.amount != asked.amount)
            return MorvicResult.CreateFail(ErrorCodes.GamePurchase_FailedCostAmountDidNotMatch,
                $"Cost amount from audit did not match, audit:{cost.amount}, mapping:{asked.amount}");
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>
    /// Reports the spending as a single item. The item's id is left out when there is no tracking
    /// data, while the currency, the amount and the balances are added either way.
    /// </summary>
    void Track(CurrencyAmountTO cost, IAPPurchaseDataPayloadTrackingData? trackingData)
    {
        var evt = new MorvicAnalyticEvent(PurchaseEvent).Add(ItemQuantity, 1).Add(CurrencySpendType, cost.currency?.id)
            .Add(CurrencySpendAmount, cost.amount);
        if (trackingData != null) evt.Add(Item, trackingData.analyticsIAPProductId);
        userCurrencies.AddCurrencyBalanceAnalytic(cost.currency, evt);
        userCurrencies.AddCommonCurrenciesToAnalyticEvent(evt);
        analytics.Track(evt);
    }
}
