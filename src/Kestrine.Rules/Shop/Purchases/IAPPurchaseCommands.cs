/*
 * Holds the commands that carry a store purchase from its start to its end. Starting one checks
 * the offer and tracks its rewards in UserPurchasingV2, and completing one gives the rewards and
 * claims the payment, which also ends the tracking. Clearing ends the tracking without giving
 * anything. The last command refreshes what depends on reserved songs.
 */
namespace Kestrine.Rules.Shop.Purchases;

/// <summary>Stores the rewards of a purchase before the store charges for it.</summary>
sealed class StartIAPPurchase_MorvicAuditCmd(UserPurchasingV2 userPurchasing, PurchasingSystemV2 purchasing)
    : AuditCommand<StartIAPPurchase_MorvicAudit>
{
    public override MorvicResult Execute(StartIAPPurchase_MorvicAudit audit)
    {
        if (audit.purchaseData is not { } purchase)
            return MorvicResult.CreateFail(ErrorCodes.IAPPurchase_NoPurchaseDataInfo, "No purchaseData passed to audit");
        ShopPurchaseDataWrapper wrapper = new();
        wrapper.Setup(purchase);
        // The checks only read, and tracking comes last, so a refused start leaves no purchase
        // behind.
        var canPurchase = purchasing.CanPurchase(wrapper);
        if (!canPurchase.IsSuccessful) return MorvicResult.CreateFail(ErrorCodes.IAPPurchase_CanNotPurchase, canPurchase.ErrorMessage);
        if (purchasing.IsPurchaseAlreadyInProgress(purchase))
            return MorvicResult.CreateFail(
                ErrorCodes.IAPPurchase_AlreadyTrackingPurchase, "A purchase of this item is already in progress");

        if (purchase.iapSku is not { } sku) return MorvicResult.CreateFail(ErrorCodes.IAPPurchase_SkuNotProvided, "No sku given in audit");
        if (purchasing.GetSkuMapping(wrapper) is not { } mapping)
            return MorvicResult.CreateFail(
                ErrorCodes.IAPPurchase_SkuCouldNotGetMapping, "Tried to find sku mapping for provided sku:" + sku.id);
        // The price is looked up again from the offer and compared by id with the one in the
        // audit. This stops a purchase whose price has changed since the player saw it.
        var offered = IAPSkuMappingLookupV2.GetIAPSku(mapping);
        if (offered?.id != sku.id)
            return MorvicResult.CreateFail(ErrorCodes.IAPPurchase_SkuMappingDoesNotMatchProvided,
                $"Provided sku: {sku.id}, didn't match lookup: {offered?.id}");

        // Rewards that can't be determined refuse the purchase here, while the player has not been
        // charged.
        if (purchasing.GetRewards(wrapper) is not { } rewards)
            return MorvicResult.CreateFail(ErrorCodes.IAPPurchase_PurchasingSystemReturnedNullRewards,
                "Asked the purchasing system for a list of rewards and it failed");
        // TrackPurchase can still refuse. This gives the same error code as the check for a
        // purchase in progress, so callers can treat both alike.
        return userPurchasing.TrackPurchase(purchase, rewards, audit.timestamp) ? MorvicResult.SuccessfulResult
            : MorvicResult.CreateFail(ErrorCodes.IAPPurchase_AlreadyTrackingPurchase, "UserPurchasing was already tracking purchase");
    }
}

/// <summary>
/// Gives the rewards of a store payment, but only once. If nothing can be given, the command still succeeds, but its
/// <see cref="CompleteIAPPurchaseEvent"/> reports the failure. The payment then stays open, and is retried when the game next starts.
/// </summary>
sealed class CompleteIAPPurchase_MorvicAuditCmd(
    PurchasingSystemV2 purchasing, IRewardSystem rewardSystem, IAPClaimingProcess iapClaimingProcess, UserCurrencies userCurrencies,
    VideoAdsProfileSystem videoAdsProfileSystem,
    UserIAPs userIAPs, IMorvicEventDispatcher events) : AuditCommand<CompleteIAPPurchase_MorvicAudit>
{
    public override MorvicResult Execute(CompleteIAPPurchase_MorvicAudit audit)
    {
        if (audit.purchasedProduct is not { } product)
            return MorvicResult.CreateFail(ErrorCodes.NullObject, "audit.purchasedProduct is null.");
        // A repeated report gives nothing, but raises both events again: the claim, so that the
        // store can be told, and a success with an empty transaction list for whoever waits for
        // the completion.
        if (iapClaimingProcess.IsAlreadyClaimed(product))
        {
            iapClaimingProcess.AnnounceClaimed(product);
            events.Dispatch(new CompleteIAPPurchaseEvent([], CompleteIAPPurchaseStatus.Success));
            return MorvicResult.SuccessfulResult;
        }

        var trackingData = audit.purchaseData?.data?.trackingData;
        // A payment may arrive without purchase data or tracking data. It is still processed, with
        // its source reported as Unknown.
        var source = trackingData?.rewardSource ?? RewardSource.Unknown;
        ShopPurchaseDataWrapper wrapper = new();
        wrapper.Setup(audit.purchaseData);

        // The first function creates transactions when they are needed, and the second one labels
        // the main transaction. Bought premium currency is counted in that callback, which matters
        // for the claim below.
        var result = purchasing.MakePurchase(new(wrapper, CompleteTransaction: true, () => rewardSystem.CreateTransaction(source), main =>
        {
            main.Analytics_RewardSourceString = KestrineAnalyticsConstants.IAPRewardSource;
            PurchaseAnalytics.Describe(main, trackingData);
            // Without tracking data the purchase id is left out and no balances are added to the
            // analytics.
            if (trackingData != null) main.Analytics_IAP_PurchaseId = product.purchaseId;
            main.Analytics_AddBalances = trackingData != null;
            userCurrencies.AddToBoughtIAPPremiumBalance(main);
        }));
        // Returns before the claim, so the payment does not enter the history and a retry is not
        // taken for a repetition.
        if (!result.IsSuccessful)
        {
            events.Dispatch(new CompleteIAPPurchaseEvent([], result.ConvertToCompleteEventStatus()));
            return MorvicResult.SuccessfulResult;
        }

        // Null if the purchase produced no transaction, which the claim below accepts. The events
        // and the claim describe only this first transaction, while the final event carries all of
        // them.
        var transaction = result.AllTransactions.FirstOrDefault();
        events.DispatchAllocated(new BuyShopItemCompleteEventV2(
            PurchaseAnalytics.GetProductId(trackingData) ?? product.productId, IsIAP: true, AuditHelpers.GetBalanceChanges(transaction),
            result.RewardsGiven, null, transaction, source));

        // Uses the V2 method because the callback above has already counted the bought currency;
        // Cmd_ClaimIAPItem would count it a second time.
        iapClaimingProcess.Cmd_ClaimIAPItemV2(transaction, product);
        userIAPs.Cmd_SetLastPurchaseTime(audit.timestamp);
        videoAdsProfileSystem.Cmd_UpdateVideoAdsProfileIfNecessary();
        // Raised last, so handlers find the payment claimed and the ad profile updated.
        events.Dispatch(new CompleteIAPPurchaseEvent(result.AllTransactions, result.ConvertToCompleteEventStatus()));
        return MorvicResult.SuccessfulResult;
    }
}

/// <summary>Removes a purchase that was cancelled or has failed.</summary>
sealed class ClearIAPPurchase_MorvicAuditCmd(UserPurchasingV2 userPurchasing) : AuditCommand<ClearIAPPurchase_MorvicAudit>
{
    public override MorvicResult Execute(ClearIAPPurchase_MorvicAudit audit)
    {
        // Gives and claims nothing. Once the purchase is no longer tracked, a new one for the same
        // item can pass the check for purchases in progress.
        userPurchasing.UntrackPurchase(audit.iapPurchaseData);
        return MorvicResult.SuccessfulResult;
    }
}

/// <summary>Updates boxes, cases and offers after a purchase has released its reserved songs, since these can be drawn again.</summary>
sealed class PurchasingRefreshAfterAlloc_MorvicAuditCmd(PurchasingRefresher purchasingRefresher)
    : AuditCommand<PurchasingRefreshAfterAlloc_MorvicAudit>
{
    public override MorvicResult Execute(PurchasingRefreshAfterAlloc_MorvicAudit audit)
    {
        // Uses the audit's timestamp, so the refresh is calculated for the time of the command.
        purchasingRefresher.RefreshAfterChangingAllocation(audit.timestamp);
        return MorvicResult.SuccessfulResult;
    }
}
