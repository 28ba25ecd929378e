/*
 * Keeps the list of begun store purchases in the player's profile, together with the rewards
 * promised for each. TrackPurchase adds an entry, PurchasingSystemV2 reads it when the rewards are
 * due, and UntrackPurchase or Cmd_SanitisePendingIAPs removes it. The reserved songs are derived
 * from these entries and from UserShopIAPState, and are cached until InvalidateBeatmapRewardCache
 * is called. Code that changes the entries must therefore reset the cache.
 */
namespace Kestrine.Rules.Shop.Purchases;

/// <summary>Purchases that have begun but aren't completed. The songs in them are reserved: nothing else may give them.</summary>
public sealed class UserPurchasingV2(MyProfileTO profileTO) : BaseSubProfile<PurchasingProfileTO>(profileTO), IPromisedSongs
{
    const string Channel = "PurchasingV2";

    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly UserShopIAPState userShopIAPState = null!;
    [Inject] readonly PurchasingRefresher purchasingRefresher = null!;
    [Inject] readonly PendingIAPStateValidation pendingIAPStateValidation = null!;
    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    /// <summary>
    /// Null means that the list must be built again. It also contains songs from UserShopIAPState,
    /// so a change there makes it outdated as well.
    /// </summary>
    List<BeatmapTemplate>? cachedTrackingBeatmaps;

    protected override PurchasingProfileTO CreateInitialData(TesselRoot root) => new(root);

    public List<PlayerPurchasingItemTO> GetItems() => Data.items;

    /// <summary>Stores a purchase when it begins, with its rewards.</summary>
    public bool TrackPurchase(IAPPurchaseData? purchaseData, BaseRewardCollectionTO? rewards, DateTime auditTimestamp)
    {
        // Each refusal logs a warning and returns false before anything is stored, so a repeated
        // request can't replace the rewards promised first.
        if (purchaseData == null) return Refuse("Asked to track a null purchaseData");
        if (IsTrackingPurchase(purchaseData)) return Refuse("Already tracking purchaseData.id:");
        if (rewards == null) return Refuse("No rewards specified for purchaseData.id:");
        GetItems().Add(new(Data.Root) { Purchase = purchaseData, PreCalculatedRewards = rewards, DateCreated = kestrineTime.Timestamp });
        // The cache is dropped before the refresh, so that systems asking for reserved songs
        // during it get a list that includes the new purchase.
        InvalidateBeatmapRewardCache();
        purchasingRefresher.RefreshAfterChangingAllocation(auditTimestamp);
        Logger.LogCh(Channel, "Now tracking purchaseData.id:", purchaseData.id);
        return true;

        bool Refuse(string reason)
        {
            Logger.WarnCh(Channel, reason, purchaseData?.id ?? "");
            return false;
        }
    }

    public void UntrackPurchase(IAPPurchaseData? purchaseData)
    {
        if (purchaseData == null) Logger.WarnCh(Channel, "Ask to untrack a null purchaseData");
        else UntrackPurchase(purchaseData.id);
    }

    /// <summary>Removes the purchase, so that its songs can be drawn for other offers again.</summary>
    public void UntrackPurchase(string purchaseId)
    {
        // An unknown id removes nothing and isn't treated as an error.
        GetItems().RemoveAll(item => item.Purchase?.id == purchaseId);
        InvalidateBeatmapRewardCache();
        Logger.LogCh(Channel, "Untracking purchaseId:", purchaseId);
    }

    /// <summary>
    /// The null check matters because an entry without a Purchase has a null id too, and would
    /// otherwise match a null purchaseId.
    /// </summary>
    public PlayerPurchasingItemTO? GetTrackedPurchase(string? purchaseId) =>
        purchaseId == null ? null : GetItems().Find(item => item.Purchase?.id == purchaseId);
    public bool IsTrackingPurchase(IAPPurchaseData? purchase) => IsTrackingPurchase(purchase?.id);
    public bool IsTrackingPurchase(string? purchaseId) => !string.IsNullOrEmpty(purchaseId) && GetTrackedPurchase(purchaseId) != null;
    public bool IsTrackingSku(IAPSkuTemplate? iapSku) => iapSku != null && GetItems().Exists(item => item.Purchase?.iapSku == iapSku);

    public bool HasAnyPendingPurchasingRewards() => GetItems().Count > 0 || userShopIAPState.HasAnyPendingPurchasingRewards();
    public bool IsTrackingBeatmap(BeatmapTemplate? beatmap) => beatmap != null && GetAllTrackedBeatmaps().Contains(beatmap);
    public void InvalidateBeatmapRewardCache() => cachedTrackingBeatmaps = null;

    /// <summary>Returns the songs that are reserved for unfinished purchases, without duplicates.</summary>
    public IReadOnlyList<BeatmapTemplate> GetAllTrackedBeatmaps()
    {
        if (cachedTrackingBeatmaps != null) return cachedTrackingBeatmaps;
        List<BeatmapTemplate> beatmaps = [];
        foreach (var item in GetItems()) PurchasingUtils.GetBeatmapsFromRewardCollection(item.PreCalculatedRewards, beatmaps);
        // Union drops songs that occur in both sources, and the result is stored and returned in
        // one step.
        return cachedTrackingBeatmaps = [.. beatmaps.Union(userShopIAPState.GetBeatmapsFromPendingIAPs())];
    }

    /// <summary>Removes purchases that can't be completed any more, which releases their songs.</summary>
    public void Cmd_SanitisePendingIAPs()
    {
        // Entries without purchase data are removed regardless of the flag, since && binds tighter
        // than ||. The age counts only with the flag on: if pending purchases are kept for 3 days,
        // one begun exactly 3 days ago is removed. If the time to keep is zero, only entries with
        // DateTime.MinValue as their date are removed for their age.
        var removed = GetItems().FindAll(item => item.Purchase?.data == null
            || featureFlags.SanitisePendingIAPsOnSessionStart && pendingIAPStateValidation.PendingIAPInvalid(item.DateCreated));
        if (removed.Count == 0) return;
        // FindAll returned a separate list, so entries can be removed from the profile during this
        // loop.
        foreach (var item in removed)
        {
            Logger.LogCh(Channel, "Removed:", item.Purchase?.id ?? "null", " tracked state from the profile (UserPurchasingV2)");
            GetItems().Remove(item);
            events.Dispatch(new PurchasingV2StateSanitisedEvent(item, kestrineTime.Timestamp));
        }
        InvalidateBeatmapRewardCache();
        // Reached only if something was removed, and after the cache reset, so the shop sees the
        // released songs as free.
        if (featureFlags.ReEvaluateShopItemsAfterSanitisePendingIAPs) shopSystem.Cmd_OnPendingIAPStateChanged();
    }

    public void Cmd_Cheat_ClearAllState()
    {
        // Clears only the purchases stored here; the pending state in UserShopIAPState stays.
        GetItems().Clear();
        InvalidateBeatmapRewardCache();
    }
}
