/*
 * Keeps a list of records in the player's profile, each tying a shop item to rewards calculated in
 * advance and to the id of the product that pays for it. Cmd_UpdateState adds a record, the
 * lookups find it by item, product or sku, and claiming, clearing or sanitising takes it out
 * again. A change to the list is followed by InvalidateBeatmapRewardCache, and new code that edits
 * Items must keep to that.
 */
namespace Kestrine.Rules.Shop.Purchases;

/// <summary>
/// Pending store payments for items of the configured shop. The player gets what they saw, even if the shop has changed when the payment
/// arrives. Until then, the item's songs are reserved.
/// </summary>
public sealed class UserShopIAPState(MyProfileTO profileTO)
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly UserPurchasingV2 userPurchasing = null!;
    [Inject] readonly PendingIAPStateValidation pendingIAPStateValidation = null!;
    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    /// <summary>
    /// If the profile has no state yet, a new one is stored in it, so edits to Items change the
    /// profile's own data.
    /// </summary>
    public ShopIAPStateTO Data { get; } = profileTO.iapState ??= new(profileTO.Root);
    public List<ShopIAPStateItemTO> Items => Data.stateItems;

    public bool HasAnyPendingPurchasingRewards() => Items.Count > 0;
    /// <summary>
    /// Duplicates are prevented per shop item, not per product id, so two records can share an id.
    /// The one added first is returned.
    /// </summary>
    public ShopIAPStateItemTO? GetForIAPPurchaseProduct(string iapPurchaseProductId) =>
        Items.Find(item => item.IAPProductId == iapPurchaseProductId);
    public ShopIAPStateItemTO? GetForIAPTemplate(IAPTemplate? template) => template == null ? null : GetForIAPPurchaseProduct(template.id);
    public ShopIAPStateItemTO? GetForShopItem(ShopItemTemplate? template) =>
        template == null ? null : Items.Find(item => item.IAPPurchasingShopItem == template);
    /// <summary>
    /// Records hold a product id but no sku, so each id is looked up in the config. A product that
    /// is no longer there gives null and can't match.
    /// </summary>
    public ShopIAPStateItemTO? GetForSkuTemplate(IAPSkuTemplate? sku) =>
        sku == null ? null : Items.Find(item => gameConfig.GetIAPTemplateById(item.IAPProductId)?.iapSku == sku);
    public bool HasDataForShopItemTemplate(ShopItemTemplate? template) => GetForShopItem(template) != null;
    public bool HasDataForIAPTemplate(IAPTemplate? template) => GetForIAPTemplate(template) != null;
    public BaseRewardCollectionTO? GetPendingPurchaseRewards(ShopItemTemplate? template) =>
        GetForShopItem(template)?.IAPPurchasingPreCalculatedRewards;
    public BaseRewardCollectionTO? GetPendingPurchaseRewards(IAPTemplate? template) =>
        GetForIAPTemplate(template)?.IAPPurchasingPreCalculatedRewards;

    public List<BeatmapTemplate> GetBeatmapsFromPendingIAPs()
    {
        List<BeatmapTemplate> beatmaps = [];
        foreach (var item in Items) PurchasingUtils.GetBeatmapsFromRewardCollection(item.IAPPurchasingPreCalculatedRewards, beatmaps);
        return beatmaps;
    }

    /// <returns>Whether the rewards were stored. They are stored once per item, and only if it is sold in a store.</returns>
    public bool Cmd_UpdateState(ShopItemTemplate forShopItem, BaseRewardCollectionTO rewards)
    {
        // A second call for the same item keeps the rewards stored first, even if it passes
        // different ones.
        if (HasDataForShopItemTemplate(forShopItem)
            || forShopItem.PurchasableTemplate is not IAPPurchasableTemplate { IAPTemplate: { } product })
            return false;
        Items.Add(new(Data.Root)
        {
            IAPPurchasingShopItem = forShopItem, IAPPurchasingPreCalculatedRewards = rewards, IAPProductId = product.id,
            DateCreated = kestrineTime.Timestamp,
        });
        // Runs after the add, so the new record counts towards the limit.
        RemoveIfHitMaximumCountInProfile();
        userPurchasing.InvalidateBeatmapRewardCache();
        return true;
    }

    /// <summary>
    /// Drops a payment if there are too many. Payments that give only currencies are dropped first, since their rewards can be calculated
    /// again.
    /// </summary>
    void RemoveIfHitMaximumCountInProfile()
    {
        var max = gameConfig.ShopSettings.ShopIAPStateItemMaximumCount;
        // A maximum of 0 means no limit. One record is dropped per call, which balances the one
        // just added.
        if (max == 0 || Items.Count <= max) return;
        // Records with null or empty rewards also count as giving only currencies, since null
        // passes the comparison and TrueForAll is true for an empty list.
        var onlyCurrencies =
            Items.FindIndex(
                item => item.IAPPurchasingPreCalculatedRewards?.Rewards.TrueForAll(reward => reward is CurrencyRewardTO) != false);
        // With a maximum of 3 and four records, a currency-only one at index 2 is dropped. If
        // there is none, FindIndex gives -1 and Math.Max turns it into 0, the oldest record.
        Items.RemoveAt(Math.Max(0, onlyCurrencies));
    }

    public void Cmd_IAP_Claimed(PurchasedProductTO product)
    {
        // Removes all records with this product id. Finding none is only logged.
        if (Items.RemoveAll(item => item.IAPProductId == product.productId) == 0)
            Logger.LogCh("ShopIAPStateClientSystem", "Claimed an IAP but didn't remove it from the OLD IAP list. Perhaps from the NEW " +
                "IAP system OR Perhaps list cap came into affect OR was sanitised due to timestamp. id:", product.productId);
        userPurchasing.InvalidateBeatmapRewardCache();
    }

    /// <returns>Whether there was anything to remove.</returns>
    public bool Cmd_ClearState(ShopItemTemplate? forShopItem)
    {
        // Null matches the records that have no shop item.
        var removed = Items.RemoveAll(item => item.IAPPurchasingShopItem == forShopItem);
        userPurchasing.InvalidateBeatmapRewardCache();
        return removed > 0;
    }

    /// <summary>Removes payments that can't be completed any more.</summary>
    public void Cmd_SanitisePendingIAPs()
    {
        // A record without a shop item is removed whatever the flags say; the check of its
        // creation date needs the flag. FindAll returns a separate list, so Items can be changed
        // in the loop below.
        var removed = Items.FindAll(item => item.IAPPurchasingShopItem == null
            || featureFlags.SanitisePendingIAPsOnSessionStart && pendingIAPStateValidation.PendingIAPInvalid(item.DateCreated));
        if (removed.Count == 0) return;
        foreach (var item in removed)
        {
            Logger.LogCh("UserShopIAPState", "Removed:", item.IAPProductId, "pending IAP state items from the profile");
            Items.Remove(item);
            events.Dispatch(new ShopIAPStateSanitisedEvent(item));
        }
        userPurchasing.InvalidateBeatmapRewardCache();
        // Comes last, so that the shop draws songs again only after all outdated records are gone
        // and the cache is invalidated.
        if (featureFlags.ReEvaluateShopItemsAfterSanitisePendingIAPs) shopSystem.Cmd_OnPendingIAPStateChanged();
    }

    /// <summary>
    /// Unlike sanitising, this sends no events and doesn't make the shop draw songs again.
    /// </summary>
    public void Cmd_Cheat_ClearAllState()
    {
        Items.Clear();
        userPurchasing.InvalidateBeatmapRewardCache();
    }
}
