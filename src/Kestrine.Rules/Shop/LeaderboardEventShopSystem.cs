/*
 * Offers what a live leaderboard event has for sale as an item in the shop, and keeps count of the
 * purchases. The system fills in the steps that EventShopSystem leaves open: whether the offers
 * are enabled, which events get an item, and how a purchase is read and counted. The item's
 * constructor packs the event, rewards and price into a payload, and Read takes the same fields
 * out again, so the two have to change together.
 */
namespace Kestrine.Rules.Shop;

/// <summary>The offers of showdowns.</summary>
public sealed class LeaderboardEventShopSystem : EventShopSystem<LeaderboardEventShopItem>
{
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly LiveOpsLeaderboardEventSettings settings = null!;

    protected override bool IsEnabled => featureFlags.LeaderboardEventsShopEnabled;

    /// <summary>
    /// Null, another kind of event, a missing price or an empty reward list all give false.
    /// CreateItem relies on this check for its cast and for a price and rewards that exist.
    /// </summary>
    public static bool CanHaveLeaderboardShopItem(BaseLiveOpsEventTemplate? liveOpsEvent) =>
        liveOpsEvent is LiveOpsLeaderboardEventTemplate { shopEnabled: true, shopPricePoint: not null, shopRewards.Length: > 0 };

    protected override LeaderboardEventShopItem? CreateItem(BaseLiveOpsEventTemplate liveOpsEvent) =>
        CanHaveLeaderboardShopItem(liveOpsEvent) ? new((LiveOpsLeaderboardEventTemplate)liveOpsEvent, settings, userPurchasing) : null;

    protected override int GetCategoryOrdering(int position) => settings.shopCategoryOrdering;

    /// <summary>
    /// A payload of another type gives null, while a purchase without an event id gets id 0.
    /// SendFailedToRecoverPurchaseAudit accepts both, and dispatches its event with 0 and nulls
    /// where nothing could be read.
    /// </summary>
    protected override EventPurchase? Read(BasePurchaseDataPayload? payload) =>
        payload is not LeaderboardEventShopPurchaseDataPayload purchase ? null : new(
            purchase.leaderboardEvent_Nullable_id ?? 0, purchase.leaderboardEvent_Nullable as LiveOpsLeaderboardEventTemplate,
            purchase.pricePoint, purchase.rewards);

    protected override int GetNumberOfPurchases(BaseLiveOpsEventTO record) => (record as LiveOpsLeaderboardEventTO)?.numShopPurchases ?? 0;

    protected override void CountPurchase(BaseLiveOpsEventTO record)
    {
        if (record is LiveOpsLeaderboardEventTO showdown) showdown.numShopPurchases++;
    }

    public override void SendFailedToRecoverPurchaseAudit(BasePurchaseDataPayload purchaseDataPayload)
    {
        var purchase = Read(purchaseDataPayload);
        events.Dispatch(new LeaderboardEventShopSystem_PurchaseFailedToRecoverEvent(
            purchase?.EventId ?? 0, purchase?.Event as LiveOpsLeaderboardEventTemplate, purchase?.PricePoint, purchase?.Rewards));
    }
}

public sealed class LeaderboardEventShopItem : EventShopItem
{
    readonly LiveOpsLeaderboardEventSettings settings;

    /// <summary>
    /// The cool-off extends the sale past the event's end and the adjustment shortens it: an end at
    /// 12:00 with a cool-off of 2 hours and an adjustment of 30 minutes expires at 13:30.
    /// </summary>
    public LeaderboardEventShopItem(
        LiveOpsLeaderboardEventTemplate leaderboardEvent, LiveOpsLeaderboardEventSettings settings, UserPurchasingV2 userPurchasing) : base(
        leaderboardEvent, $"shop-leaderboard-event-{leaderboardEvent.id}",
        leaderboardEvent.endTime + leaderboardEvent.eventEndedCooloffDuration - ShopTimes.AtLeastZero(settings.shopExpiryTimeAdjustment),
        userPurchasing)
    {
        this.settings = settings;
        // Must be set before SetupPurchase, since Rewards and PricePoint read through Event and
        // would throw while it is null.
        Event = leaderboardEvent;
        SetupPurchase(new LeaderboardEventShopPurchaseDataPayload(settings.Root)
        {
            leaderboardEvent_Nullable = leaderboardEvent, rewards = Rewards, pricePoint = PricePoint,
        }, RewardSource.ShopSongLeaderboardEvent);
    }

    public LiveOpsLeaderboardEventTemplate Event { get; }
    public override ShopCategoryTemplate? Category => settings.shopCategory;
    public override VantorAsset? ShopItemPrefab => settings.shopItemPrefab;
    public override BaseSkuMapping? PricePoint => Event.shopPricePoint;
    public override BaseRewardTemplate[] Rewards => Event.shopRewards;
    public override int MaxPurchases => Event.shopMaxPurchases;
}
