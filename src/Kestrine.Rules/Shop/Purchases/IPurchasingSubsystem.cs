namespace Kestrine.Rules.Shop.Purchases;

/// <summary>Provides the purchase data for one kind of offers: the price, whether it can be bought now, and the rewards.</summary>
public interface IPurchasingSubsystem
{
    /// <summary>Returns null if the rewards can't be determined.</summary>
    BaseRewardCollectionTO? GetRewards(BasePurchaseDataPayload purchaseDataPayload);
    BaseSkuMapping? GetSkuMapping(BasePurchaseDataPayload purchaseDataPayload);
    PurchasingSystemV2.CanPurchaseResult CanPurchase(BasePurchaseDataPayload purchasePayload);
    void OnPurchaseComplete(BasePurchaseDataPayload purchaseDataPayload) { }
    List<IAPPurchaseData>? GetAllPossibleIAPPurchaseDataForSession();
    /// <summary>Called when the playable songs have changed, since an offer may contain songs that can't be given any more.</summary>
    void Cmd_EnsureAllocatedBeatmapsValid() { }
    void IAPSystemInitialised() { }
    /// <summary>Reports a payment whose rewards can't be given any more. Not needed if the payload contains nothing to report.</summary>
    void SendFailedToRecoverPurchaseAudit(BasePurchaseDataPayload purchaseDataPayload) { }
    /// <summary>Whether the rewards can still be given. Checked right before giving them.</summary>
    bool FinalCanPurchase(BasePurchaseDataPayload purchaseDataPayload);
}
