namespace Kestrine.Rules.Shop;

/// <summary>The bundles on sale.</summary>
public sealed class LiveOpsBundlesSystem
{
    // empty yet: the shop's owner fills these in
    public IReadOnlyList<LiveOpsBundleShopItem> AllValidatedBundles => [];
    public PurchasingSystemV2.CanPurchaseResult CanPurchaseResult(BasePurchaseDataPayload? payload) => PurchasingSystemV2.CanPurchaseResult.CreateFail("");
    public void RewardLiveOpsBundle(LiveOpsBundleShopItem bundle, Transaction? transactionToUse, bool completeTransaction, RewardSource rewardSource) { }
    public void InvalidateCache() { }
    public void Cmd_NewDeluxeSongsAdded() { }
    public void Cmd_NewCardsReceived() { }
}
