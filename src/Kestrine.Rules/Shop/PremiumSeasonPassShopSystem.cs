/*
 * Turns each season that has a price point into a shop item and serves it to two sides, the shop
 * list and the purchasing flow. The list side asks GetActiveShopItem, which depends on the
 * player's active season, on whether the pass is already owned, and on the time. The purchasing
 * side works on the payload that the item's constructor stored in its purchase data: CanPurchase
 * checks it before the payment, GetSkuMapping and GetRewards give price and content, and
 * FinalCanPurchase checks again before the pass is given. The expiry time is read only on the list
 * side, so a valid payload stays valid after the item has left the shop.
 */
namespace Kestrine.Rules.Shop;

/// <summary>Sells the current season's premium pass, but only once to each player.</summary>
public sealed class PremiumSeasonPassShopSystem : IShopSubSystem, IPurchasingSubsystem
{
    [Inject] readonly LiveOpsSeasonConfig liveOpsSeasonConfig = null!;
    [Inject] readonly SeasonSettingsTemplate seasonSettings = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly UserPurchasingV2 userPurchasing = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    /// <summary>
    /// Filled at the first read of AllItems and then kept, so seasons added to the configuration
    /// later do not appear in this instance.
    /// </summary>
    PremiumSeasonPassShopItem[]? allItems;

    public PremiumSeasonPassShopItem[] AllItems => allItems ??= [.. liveOpsSeasonConfig.Seasons
        .Where(season => season.premiumPassPricePoint != null)
        .Select(season => new PremiumSeasonPassShopItem(season, seasonSettings, userPurchasing))];

    /// <summary>
    /// The pattern matches only if there is an active season and its pass is not yet owned, and it
    /// binds that season for the search. The comparison is strict, so the item is gone at the exact
    /// moment of expiry. A season without a price point has no item, and Array.Find then returns
    /// null.
    /// </summary>
    public PremiumSeasonPassShopItem? GetActiveShopItem() =>
        userSeasons is not { ActiveSeason: { } season, PremiumPassActive: false } ? null
        : Array.Find(AllItems, item => item.SeasonTemplate == season && item.ExpiryTime > kestrineTime.Timestamp);

    /// <summary>
    /// A null payload or one of another type fails the type test, which is what lets CanPurchase
    /// cast without a further check. A missing active season fails the nested pattern in the same
    /// way as a missing price point.
    /// </summary>
    public bool TestPayloadValid(BasePurchaseDataPayload? payload) =>
        payload is PremiumSeasonPassPurchaseDataPayload
            && userSeasons is { ActiveSeason.premiumPassPricePoint: not null, PremiumPassActive: false };

    public void PopulateShopItemsInto(List<IShopItem> items)
    {
        if (GetActiveShopItem() is { } item) items.Add(item);
    }

    /// <summary>
    /// The list changes by itself only when the offered item expires. Null means that nothing is on
    /// offer, so there is no time to wait for.
    /// </summary>
    public DateTime? GetTimeToRefreshShopItemList() => GetActiveShopItem()?.ExpiryTime;

    public BaseRewardCollectionTO? GetRewards(BasePurchaseDataPayload purchaseDataPayload)
    {
        if (purchaseDataPayload is not PremiumSeasonPassPurchaseDataPayload) return null;
        // The reward names the player's active season and not the payload's. The two agree after
        // CanPurchase, which accepts only a payload of the active season or one without a season.
        SeasonPremiumPassRewardTemplate pass = new(seasonSettings.Root) { season = userSeasons.ActiveSeason };
        return new(seasonSettings.Root) { Rewards = [new BasicTemplateRewardTO(seasonSettings.Root) { rewardTemplate = pass }] };
    }

    /// <summary>
    /// The payload's own season decides the price, and the active season stands in when the payload
    /// has none. The result is null if neither exists.
    /// </summary>
    public BaseSkuMapping? GetSkuMapping(BasePurchaseDataPayload purchaseDataPayload) =>
        ((purchaseDataPayload as PremiumSeasonPassPurchaseDataPayload)?.season ?? userSeasons.ActiveSeason)?.premiumPassPricePoint;

    /// <summary>Refuses a payload for another season, since its price may differ.</summary>
    public PurchasingSystemV2.CanPurchaseResult CanPurchase(BasePurchaseDataPayload purchasePayload) => TestPayloadValid(purchasePayload)
        && ((PremiumSeasonPassPurchaseDataPayload)purchasePayload).season is var season
        && (season == null || season == userSeasons.ActiveSeason)
        ? PurchasingSystemV2.CanPurchaseResult.CreateSuccess() : PurchasingSystemV2.CanPurchaseResult.CreateFail("No Event Reward");

    /// <summary>
    /// Covers every priced season, whether or not it is on offer now. OfType drops items whose
    /// wrapper holds no purchase data.
    /// </summary>
    public List<IAPPurchaseData> GetAllPossibleIAPPurchaseDataForSession() =>
        [.. AllItems.Select(item => item.PurchaseDataWrapper.IAPPurchaseData).OfType<IAPPurchaseData>()];

    public void SendFailedToRecoverPurchaseAudit(BasePurchaseDataPayload purchaseDataPayload)
    {
        // The soft cast keeps the report going for a payload of another type, which is then sent
        // with season id 0 and no season.
        var payload = purchaseDataPayload as PremiumSeasonPassPurchaseDataPayload;
        events.Dispatch(new PremiumSeasonPassShopSystem_PurchaseFailedToRecoverEvent(payload?.season_id ?? 0, payload?.season));
    }

    /// <summary>
    /// Repeats the test because the player may have received the pass while the payment was
    /// running. PremiumPassActive is then true and the purchase is refused.
    /// </summary>
    public bool FinalCanPurchase(BasePurchaseDataPayload purchaseDataPayload) => TestPayloadValid(purchaseDataPayload);
}

/// <summary>
/// Shop entry for one season. Id, expiry and purchase data are fixed in the constructor, while
/// category, prefab and ordering are read from the settings at each access.
/// </summary>
public sealed class PremiumSeasonPassShopItem : IShopItem
{
    readonly SeasonSettingsTemplate settings;
    readonly UserPurchasingV2 userPurchasing;

    public PremiumSeasonPassShopItem(LiveOpsSeasonTemplate season, SeasonSettingsTemplate settings, UserPurchasingV2 userPurchasing)
    {
        this.settings = settings;
        this.userPurchasing = userPurchasing;
        SeasonTemplate = season;
        // Season 7 gives "shop-season-pass-7". The id must be set before Setup below, which also
        // uses it as the analytics product id, and a later change of the property does not reach
        // that product id.
        UniqueShopId = $"shop-season-pass-{season.seasonNumber}";

        // The adjustment can only bring the end of sale forward. With a season ending at 12:00, an
        // adjustment of two hours gives 10:00, and one of minus two hours counts as zero and gives
        // 12:00.
        var expiry = season.endTime - ShopTimes.AtLeastZero(settings.premiumPassShopExpiryTimeAdjustment);
        ExpiryTime = expiry;
        PurchaseDataWrapper.Setup(UniqueShopId, season.premiumPassPricePoint, new PremiumSeasonPassPurchaseDataPayload(settings.Root)
        {
            season = season,
            trackingData = new(settings.Root)
            {
                rewardSource = RewardSource.ShopSongLeaderboardEvent, analyticsIAPProductId = UniqueShopId,
                analyticsIAPBundleEndTime = expiry,
            },
        });
    }

    public LiveOpsSeasonTemplate SeasonTemplate { get; }
    public LiveOpsSeasonTemplate Event => SeasonTemplate;
    public string UniqueShopId { get; set; }
    public DateTime? ExpiryTime { get; }
    public ShopPurchaseDataWrapper PurchaseDataWrapper { get; } = new();
    public ShopCategoryTemplate? Category => settings.premiumPassShopCategory;
    public VantorAsset? ShopItemPrefab => settings.premiumPassShopItemAsset;
    public int CategoryOrdering => settings.premiumPassShopCategoryOrdering;
    public bool RoosteringEnabled => false;
    public bool IsPurchaseInProgress => userPurchasing.IsTrackingPurchase(PurchaseDataWrapper.IAPPurchaseData);
}

static class ShopTimes
{
    public static TimeSpan AtLeastZero(TimeSpan time) => time > TimeSpan.Zero ? time : TimeSpan.Zero;
}
