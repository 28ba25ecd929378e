/*
 * Keeps the chosen song and its cycle in the player's profile, and derives the offer from them.
 * Starting a session or updating the system stores a new choice when the profile's data no longer
 * matches the current cycle. GetActiveShopItem turns the stored choice into a shop item, which the
 * shop list, the rewards and the purchase check all use. Two objects are cached: the item, rebuilt
 * when the cycle or song changes, and one store purchase shared by all cycles. UpdateIAPSkuDetails
 * exchanges data between them.
 */
namespace Kestrine.Rules.Shop;

/// <summary>
/// Offers one song at a special price, a different one in each cycle. The song only depends on the player and the cycle, so that every
/// device shows the same one.
/// </summary>
public sealed class FeaturedSongSystem : IShopSubSystem, IPurchasingSubsystem
{
    public const string ShopPurchaseId = "featured-song";

    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly UserFeaturedSongProfile featuredSongProfile = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly ShopFeaturedSongSettings settings = null!;
    [Inject] readonly IMorvicDiContainer container = null!;
    [Inject] readonly IMorvicPlayerData playerData = null!;
    [Inject] readonly BeatmapPickerSystem beatmapPickerSystem = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserPurchasingV2 userPurchasing = null!;

    FeaturedSongShopItem? cacheShopItem;
    /// <summary>
    /// Null until FeaturedSongIAPPurchaseDataForPayments is first read with a store price; until
    /// then UpdateIAPSkuDetails does nothing.
    /// </summary>
    IAPPurchaseData? cachedIAPPurchaseData;

    public long GetRotationCycleNow() => settings.cycleSettings.GetRotationCycleForTime(kestrineTime.Timestamp);

    public BeatmapTemplate? PickBeatmapForRotationCycle(long rotationCycle)
    {
        if (settings.beatmapPicker is not { } picker) return null;
        // The seed combines the player's creation time with the cycle: a profile created at 1000
        // ms gets 1000 + 3 * 223 = 1669 in cycle 3 and 1892 in cycle 4. Changing the formula
        // changes the songs that players are offered.
        var random = MorvicRandom.CreateFromLong(playerData.ProfileCreationTime.ToUnixMs() + rotationCycle * 223);
        return beatmapPickerSystem.Evaluate(picker, random, null).beatmaps.FirstOrDefault();
    }

    /// <summary>
    /// While the profile's data matches the cycle, the stored song is kept, even if the picker
    /// would now choose another one.
    /// </summary>
    public void Cmd_CacheProfileDataIfNecessary()
    {
        var cycle = GetRotationCycleNow();
        if (!featureFlags.FeaturedSongEnabled || featuredSongProfile.IsCachedDataTheSame(cycle)) return;
        featuredSongProfile.Data.cycle = cycle;
        featuredSongProfile.Data.featuredSong = PickBeatmapForRotationCycle(cycle);
    }

    /// <summary>The current offer. Null while a store payment for it is in progress.</summary>
    public FeaturedSongShopItem? GetActiveShopItem()
    {
        if (!featureFlags.FeaturedSongEnabled || featuredSongProfile.Data is not { featuredSong: { } beatmap, cycle: var cycle })
            return null;
        // Without a cached item, the first comparison is already true, so the second never reads a
        // null item.
        if (cacheShopItem?.Cycle != cycle || cacheShopItem.Beatmap != beatmap)
        {
            cacheShopItem = container.CreateInstance<FeaturedSongShopItem>();
            // The offer ends when the next cycle starts: the item of cycle 41 expires at the start
            // of cycle 42.
            cacheShopItem.Setup(beatmap, cycle, ShopPurchaseId, settings.cycleSettings?.GetStartTimeForCycle(cycle + 1));
            UpdateIAPSkuDetails(cacheShopItem);
        }
        // Checks the shared purchase rather than the item's own, since the store knows the offer
        // by the one id that all cycles use.
        return userPurchasing.IsTrackingPurchase(cachedIAPPurchaseData) ? null : cacheShopItem;
    }

    /// <summary>The purchase to register with the store. It is the same in every cycle.</summary>
    public IAPPurchaseData? FeaturedSongIAPPurchaseDataForPayments =>
        settings.pricePoint is not SkuMappingIAP price ? null : cachedIAPPurchaseData ??= new(price.Root)
    {
        id = ShopPurchaseId, iapSku = IAPSkuMappingLookupV2.GetIAPSku(price),
        data = new FeaturedSongPurchaseDataPayload(price.Root) { shopItemId = "default", trackingData = new(price.Root) },
    };

    /// <summary>
    /// Copies in both directions. The item receives the store's details, and the shared purchase
    /// receives the item's data in place of its initial payload, whose shopItemId is "default".
    /// </summary>
    public void UpdateIAPSkuDetails(FeaturedSongShopItem? item)
    {
        if (cachedIAPPurchaseData == null || item?.PurchaseDataWrapper.IAPPurchaseData is not { } purchase) return;
        purchase.SkuDetails = cachedIAPPurchaseData.SkuDetails;
        cachedIAPPurchaseData.data = purchase.data;
    }

    /// <summary>Returns the song and the additional rewards.</summary>
    public BaseRewardCollectionTO GetRewards(string? shopItemId)
    {
        BaseRewardCollectionTO rewards = new(settings.Root);
        // An id from another cycle yields an empty collection, not null: "featured-song40" no
        // longer matches once the item is "featured-song41".
        if (GetActiveShopItem() is not { } item || item.UniqueShopId != shopItemId) return rewards;
        BeatmapSelectionTO selection = new(settings.Root) { beatmaps = [item.Beatmap], beatmapPool = [item.Beatmap] };
        rewards.Rewards = [new FeaturedSongRewardTO(settings.Root) { BeatmapSelection = selection }, .. item.ExtraRewards];
        return rewards;
    }

    public void Cmd_OnSessionStarted()
    {
        if (!featureFlags.FeaturedSongEnabled) return;
        // Comes before the validity check, so that a song picked just now is checked as well.
        Cmd_CacheProfileDataIfNecessary();
        Cmd_EnsureAllocatedBeatmapsValid();
    }

    public bool NeedsToUpdateSystem() => !featuredSongProfile.IsCachedDataTheSame(GetRotationCycleNow());
    public void Cmd_UpdateSystem() => Cmd_CacheProfileDataIfNecessary();

    public void PopulateShopItemsInto(List<IShopItem> items)
    {
        if (GetActiveShopItem() is { } item) items.Add(item);
    }

    public DateTime? GetTimeToRefreshShopItemList() =>
        featureFlags.FeaturedSongEnabled ? settings.cycleSettings?.GetStartTimeForCycle(GetRotationCycleNow() + 1) : null;

    /// <summary>
    /// A payload of another kind gives a null id, which matches no item and so leads to an empty
    /// collection.
    /// </summary>
    public BaseRewardCollectionTO GetRewards(BasePurchaseDataPayload purchaseDataPayload) =>
        GetRewards((purchaseDataPayload as FeaturedSongPurchaseDataPayload)?.shopItemId);
    public BaseSkuMapping? GetSkuMapping(BasePurchaseDataPayload purchaseDataPayload) => settings.pricePoint;

    public PurchasingSystemV2.CanPurchaseResult CanPurchase(BasePurchaseDataPayload purchasePayload)
    {
        if (purchasePayload is not FeaturedSongPurchaseDataPayload payload)
            return PurchasingSystemV2.CanPurchaseResult.CreateFail("FeaturedSongSystem null payload");
        if (GetActiveShopItem() is not { } item) return PurchasingSystemV2.CanPurchaseResult.CreateFail("No actives shop item");
        // Refuses a payload made for an earlier cycle, whose song is no longer the one on offer.
        if (payload.shopItemId != item.UniqueShopId)
            return PurchasingSystemV2.CanPurchaseResult.CreateFail(
                $"Payload ShopItemId {(string.IsNullOrEmpty(payload.shopItemId) ? "NULL" : payload.shopItemId)}"
                    + $" does not match CurrentShopItem {item.UniqueShopId}");
        if (userBeatmaps.IsOwned(item.Beatmap)) return PurchasingSystemV2.CanPurchaseResult.CreateFail("Song is already owned");
        return PurchasingSystemV2.CanPurchaseResult.CreateSuccess();
    }

    /// <summary>
    /// Reading the property also creates the shared purchase that UpdateIAPSkuDetails depends on.
    /// The list is empty if the feature is off or the price is not a store price.
    /// </summary>
    public List<IAPPurchaseData> GetAllPossibleIAPPurchaseDataForSession() =>
        featureFlags.FeaturedSongEnabled && FeaturedSongIAPPurchaseDataForPayments is { } purchase ? [purchase] : [];

    /// <summary>
    /// Clears only the song and leaves the cycle as it is. GetActiveShopItem then returns null, so
    /// there is no offer until another song is stored.
    /// </summary>
    public void Cmd_EnsureAllocatedBeatmapsValid()
    {
        if (featuredSongProfile.Data.featuredSong is { } beatmap && !campaignSongs.IsUserPlayable(beatmap))
            featuredSongProfile.Data.featuredSong = null;
    }

    /// <summary>
    /// An item built before the store was ready has no store details yet, and GetActiveShopItem
    /// copies them only when it builds an item, so they are copied again here.
    /// </summary>
    public void IAPSystemInitialised() => UpdateIAPSkuDetails(GetActiveShopItem());
    public bool FinalCanPurchase(BasePurchaseDataPayload purchaseDataPayload) => true;
}

/// <summary>The song at a special price.</summary>
public sealed class FeaturedSongShopItem(ShopFeaturedSongSettings settings) : IShopItem
{
    public BeatmapTemplate Beatmap { get; set; } = null!;
    public long Cycle { get; set; }
    public string UniqueShopId { get; set; } = "";
    public DateTime? ExpiryTime { get; set; }
    public int CategoryOrdering { get; set; }
    public ShopPurchaseDataWrapper PurchaseDataWrapper { get; } = new();

    public ShopCategoryTemplate? Category => settings.category;
    public VantorAsset? ShopItemPrefab => settings.shopItemPrefab;
    public VantorAsset? ShopDetailsDialogPrefab => settings.itemDetailsPrefab;
    public BaseRewardTO[] ExtraRewards => settings.extraRewards;
    public bool RoosteringEnabled => false;
    public bool IsIAP => PurchaseDataWrapper.IsIAP();
    public bool IsGameCurrency => PurchaseDataWrapper.IsGameCurrencyPurchase();
    public CurrencyAmountTO? GameCurrencyCost => PurchaseDataWrapper.GameCurrencyPurchaseData?.cost;

    /// <summary>
    /// Has to run before the item is used, since Beatmap is null until then. UniqueShopId must be
    /// set before the payload is created, because the payload copies it.
    /// </summary>
    public void Setup(BeatmapTemplate beatmap, long cycle, string shopPurchaseId, DateTime? cycleEndTime)
    {
        Beatmap = beatmap;
        Cycle = cycle;
        UniqueShopId = shopPurchaseId + cycle;
        ExpiryTime = cycleEndTime;
        // The purchase id is the same in each cycle, while the payload's shopItemId includes the
        // cycle; that is how CanPurchase and GetRewards tell cycles apart.
        PurchaseDataWrapper.Setup(shopPurchaseId, settings.pricePoint, new FeaturedSongPurchaseDataPayload(settings.Root)
        {
            shopItemId = UniqueShopId,
            trackingData = new(settings.Root)
            {
                rewardSource = RewardSource.ShopFeaturedSong, analyticsIAPProductId = shopPurchaseId,
                analyticsIAPBundleEndTime = cycleEndTime ?? DateTime.UnixEpoch,
            },
        });
    }
}
