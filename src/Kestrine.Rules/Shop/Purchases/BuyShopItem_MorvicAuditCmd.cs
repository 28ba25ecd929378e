/*
 * Runs one purchase of a configured shop item, paid either with game currency or through a store.
 * BuyShopItem first finds the item, or rebuilds it from the profile for a store payment, and then
 * lets CheckPurchase refuse before anything is changed. After that it takes the cost, hands the
 * item over through the shop system, claims the store payment if there is one, completes the
 * transaction, refreshes the shop and raises the completion event. One transaction carries the
 * cost, the rewards and the analytics labels through all these steps.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;
using RewardSource = Kestrine.Model.Player.RewardSource;

namespace Kestrine.Rules.Shop.Purchases;

/// <summary>Buys an item of the configured shop. An item that was paid for in a store is given even if it has left the shop.</summary>
sealed class BuyShopItem_MorvicAuditCmd(
    IMorvicDiContainer container, ShopSystem shopSystem, ShopSubSystems shopSubSystems, UserCurrencies userCurrencies,
    UserShopIAPState userShopIAPState, UserIAPs userIAPs,
    IAPClaimingProcess iapClaimingProcess, SongLegalStatusUtils songLegalStatusUtils, VideoAdsProfileSystem videoAdsProfileSystem,
    IRewardSystem rewardSystem,
    IMorvicAnalytics analytics, IMorvicEventDispatcher events) : AuditCommand<BuyShopItem_MorvicAudit>
{
    public override MorvicResult Execute(BuyShopItem_MorvicAudit audit) =>
        BuyShopItem(audit.ToBuy, audit.IAPPurchasesProduct, audit.timestamp, audit.RewardSource, null);

    /// <summary>
    /// A caller may pass its own transaction, which is then filled and completed here. With null, a
    /// new one is created from rewardSource, but only after all checks have passed.
    /// </summary>
    public MorvicResult BuyShopItem(
        ShopItemTemplate? template, PurchasedProductTO? product, DateTime timestamp, RewardSource rewardSource, Transaction? transaction)
    {
        if (template == null) return MorvicResult.CreateFail(ErrorCodes.BuyShopItemNullItem, "No shop item specified.");
        var purchasable = PurchasableFactory.FromShopItemTemplate(template);
        // Comes before the item lookup, so a payment reported twice succeeds without giving
        // anything again, even if the item has since left the shop. IsAlreadyClaimed is true only
        // for a product with a purchase id, so product is not null inside.
        if (purchasable?.IsIAP() == true && iapClaimingProcess.IsAlreadyClaimed(product))
        {
            iapClaimingProcess.AnnounceClaimed(product!);
            return MorvicResult.SuccessfulResult;
        }
        var item = shopSystem.GetRecordedItem(template);
        // Must be noted now, because item is assigned below and Cmd_PurchaseItem still needs to
        // know where it came from.
        var isRecovered = item == null;
        if (item == null)
        {
            // Only a store payment may be recovered. An item for game currency has cost the player
            // nothing yet, so it is simply refused. A template without purchasable data also ends
            // here if the shop has no record of it.
            if (purchasable?.IsIAP() != true)
                return MorvicResult.CreateFail(ErrorCodes.BuyShopItemNotInShop, "Shop item template not in shop list.");
            if (!userShopIAPState.HasDataForShopItemTemplate(template))
                return MorvicResult.CreateFail(ErrorCodes.BuyShopItemShopSystemCouldNotRetrieveItemToBuy,
                    "Tried to recover the shop item to buy from the data in the profile but failed. itemTemplateToBuy:" + template.id);
            // Rebuilds the item with the rewards stored for the pending purchase, so the player
            // gets what was on offer when the payment began.
            item = container.CreateInstance<LegacyShopItem>();
            item.InitFromPendingIAPPurchase(template, userShopIAPState.GetPendingPurchaseRewards(template));
        }
        if (purchasable == null)
            return MorvicResult.CreateFail(ErrorCodes.BuyShopItemNullPurchasable, "Item doesn't have purchasable data.");
        if (CheckPurchase(item, purchasable, product, timestamp) is { IsSuccessful: false } refusal) return refusal;

        transaction ??= rewardSystem.CreateTransaction(rewardSource);
        Describe(transaction, item, purchasable, product);
        var cost = purchasable.GetCost();
        // The result is not examined, since CheckPurchase has already confirmed with CanAfford
        // that the balance covers the cost.
        userCurrencies.TryDecrease(cost, transaction);
        if (!purchasable.IsIAP()) Track(template, cost);
        if (!shopSystem.Cmd_PurchaseItem(item, transaction, timestamp, isRecovered))
            return MorvicResult.CreateFail(ErrorCodes.BuyShopItemShopSystemPurchaseFailed, "ShopSystem purchase item failed.");
        if (purchasable.IsIAP())
        {
            // CheckPurchase has refused a store item without a product, so product is not null
            // here. The claim counts the transaction's premium currency as bought and reports its
            // balance changes, so it has to follow Cmd_PurchaseItem.
            iapClaimingProcess.Cmd_ClaimIAPItem(transaction, product!);
            userIAPs.Cmd_SetLastPurchaseTime(timestamp);
            videoAdsProfileSystem.Cmd_UpdateVideoAdsProfileIfNecessary();
            shopSubSystems.Cmd_OnIAP(template);
        }
        transaction.Complete();
        shopSystem.Cmd_RefreshShop(timestamp);
        events.Dispatch(new BuyShopItemCompleteEvent(
            template, item.GetTitleForAudit(), item.GetSubtitleForAudit(), AuditHelpers.GetBalanceChanges(transaction), rewardSource));
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>Checks everything that can prevent the purchase, before the player pays.</summary>
    MorvicResult CheckPurchase(LegacyShopItem item, IPurchasableItem purchasable, PurchasedProductTO? product, DateTime timestamp)
    {
        var isIAP = purchasable.IsIAP();
        // Owning the content blocks only purchases with game currency. For a store item the
        // right-hand side is false, so a payment already made is not refused for that reason.
        if (!shopSystem.CanPurchaseItemTemplate(item.GetTemplate(), timestamp, isIAP) || !isIAP && shopSystem.OwnsContentOf(item))
            return MorvicResult.CreateFail(ErrorCodes.BuyShopItemCannotPurchaseItem, "Item didn't pass the purchase test.");
        // Null means that no song is withdrawn. The precalculated rewards are checked only if the
        // configured ones pass, and as a deep copy, so the check cannot alter the rewards that the
        // item will give.
        if ((songLegalStatusUtils.CheckRewardsLegalState(purchasable.GetRewards())
            ?? songLegalStatusUtils.CheckRewardsTOLegalState(
                (BaseRewardCollectionTO?)item.GetPrecalculatedRewards()?.DeepCopy())) is { } withdrawn)
            return MorvicResult.CreateFail(withdrawn.ErrorCode, withdrawn.ErrorMessage);
        if (!userCurrencies.CanAfford(purchasable.GetCost()))
            return MorvicResult.CreateFail(ErrorCodes.CanNotAfford, "Can't afford shop item.");
        // Has to be known here, because Cmd_PurchaseItem runs only after the cost was taken.
        if (!shopSystem.CanFillBoxes(item))
            return MorvicResult.CreateFail(ErrorCodes.BuyShopItemShopSystemPurchaseFailed, "ShopSystem purchase item failed.");

        if (!isIAP) return MorvicResult.SuccessfulResult;
        if (product == null)
            return MorvicResult.CreateFail(
                ErrorCodes.BuyShopItemShopSystemNoIAPPurchaseItem, "Is an IAP but doesn't have IAPPurchasesProduct.");
        return MorvicResult.SuccessfulResult;
    }

    static void Describe(Transaction transaction, LegacyShopItem item, IPurchasableItem purchasable, PurchasedProductTO? product)
    {
        // The first match wins: gems from a video ad keep their own name even if the item is a
        // store product, then store products are labelled, and the rest counts as shop.
        transaction.Analytics_RewardSourceString =
            transaction.Source == RewardSource.VideoAdFreeGems ? nameof(RewardSource.VideoAdFreeGems)
            : purchasable.IsIAP() ? IAPRewardSource
            : ShopRewardSource;
        transaction.Analytics_IAP_ProductId = item.GetTemplate()?.PurchasableTemplate.GetIAPGameProductId();
        transaction.Analytics_IAP_PurchaseId = product?.purchaseId;
        transaction.Analytics_Iap_Bundle_End_Time = item.GetShowEndTimeWithoutCheatTimeSkip();
        transaction.Analytics_AddBalances = true;
        // Songs from a box are reported under the label of the item's first box instead of the
        // general source.
        if (item.GetFirstGachaBoxReward()?.GachaBox?.box is { } box)
            transaction.SetCustomAnalyticSourceForType(typeof(SongAddedTransactionStep), box.idLabel);
    }

    /// <summary>
    /// Called only for purchases with game currency. An item without a cost or currency is still
    /// tracked, but without the spending and balance fields.
    /// </summary>
    void Track(ShopItemTemplate template, CurrencyAmountTO? cost)
    {
        var evt = new MorvicAnalyticEvent(PurchaseEvent).Add(Item, template.PurchasableTemplate?.idLabel).Add(ItemQuantity, 1);
        if (cost?.currency is { } currency)
        {
            evt.Add(CurrencySpendType, currency.id).Add(CurrencySpendAmount, cost.amount);
            userCurrencies.AddCurrencyBalanceAnalytic(currency, evt);
        }
        analytics.Track(evt);
    }
}
