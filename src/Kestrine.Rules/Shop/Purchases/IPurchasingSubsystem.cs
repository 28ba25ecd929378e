namespace Kestrine.Rules.Shop.Purchases;

/// <summary>One kind of offer, as the purchase sees it: what it costs, whether it may be bought now, and what it gives.</summary>
public interface IPurchasingSubsystem
{
    /// <summary>Returns null if the rewards can't be determined.</summary>
    BaseRewardCollectionTO? GetRewards(BasePurchaseDataPayload purchaseDataPayload);
    BaseSkuMapping? GetSkuMapping(BasePurchaseDataPayload purchaseDataPayload);
    PurchasingSystemV2.CanPurchaseResult CanPurchase(BasePurchaseDataPayload purchasePayload);
    void OnPurchaseComplete(BasePurchaseDataPayload purchaseDataPayload) { }
    List<IAPPurchaseData>? GetAllPossibleIAPPurchaseDataForSession();
    /// <summary>Called when the playable songs have changed: an offer may promise songs that can't be given any more.</summary>
    void Cmd_EnsureAllocatedBeatmapsValid() { }
    void IAPSystemInitialised() { }
    /// <summary>Reports a payment for which nothing can be given any more. Not needed if the payload holds nothing to report.</summary>
    void SendFailedToRecoverPurchaseAudit(BasePurchaseDataPayload purchaseDataPayload) { }
    /// <summary>Asked right before the rewards are given.</summary>
    bool FinalCanPurchase(BasePurchaseDataPayload purchaseDataPayload);
}
