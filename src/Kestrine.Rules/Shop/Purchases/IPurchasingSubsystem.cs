namespace Kestrine.Rules.Shop.Purchases;

/// <summary>One kind of offer, as the purchase sees it: what it costs, whether it may be bought now, and what it gives.</summary>
public interface IPurchasingSubsystem
{
    /// <summary>None when they can't be worked out.</summary>
    BaseRewardCollectionTO? GetRewards(BasePurchaseDataPayload purchaseDataPayload);
    BaseSkuMapping? GetSkuMapping(BasePurchaseDataPayload purchaseDataPayload);
    PurchasingSystemV2.CanPurchaseResult CanPurchase(BasePurchaseDataPayload purchasePayload);
    void OnPurchaseComplete(BasePurchaseDataPayload purchaseDataPayload) { }
    List<IAPPurchaseData>? GetAllPossibleIAPPurchaseDataForSession();
    /// <summary>Songs that an offer promises may have become the player's since.</summary>
    void Cmd_EnsureAllocatedBeatmapsValid() { }
    void IAPSystemInitialised() { }
    /// <summary>Not for payloads that hold nothing to report.</summary>
    void SendFailedToRecoverPurchaseAudit(BasePurchaseDataPayload purchaseDataPayload) { }
    /// <summary>Asked right before the rewards are given.</summary>
    bool FinalCanPurchase(BasePurchaseDataPayload purchaseDataPayload);
}
