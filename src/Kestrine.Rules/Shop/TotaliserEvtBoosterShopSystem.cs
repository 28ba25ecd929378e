/*
 * Turns a totaliser event that has a booster price and at least one reward into a shop offer. The
 * offer takes its price, rewards and purchase limit from the event's template, and packs the
 * event, rewards and price into a purchase payload. Read unpacks such a payload into the form
 * shared with the base class, while the number of purchases is kept in the player's record of the
 * event.
 */
namespace Kestrine.Rules.Shop;

/// <summary>Sells boosters for totaliser events.</summary>
public sealed class TotaliserEvtBoosterShopSystem : EventShopSystem<TotaliserEvtBoosterShopItem>
{
    [Inject] readonly LiveOpsTotaliserEventSettings settings = null!;
    [Inject] readonly KestrineTime time = null!;

    /// <summary>
    /// Null, another kind of event, a missing price, and null or empty rewards all give false.
    /// CreateItem relies on this check for its cast.
    /// </summary>
    public static bool CanHaveBoosterShopItem(BaseLiveOpsEventTemplate? liveOpsEvent) =>
        liveOpsEvent is LiveOpsTotaliserEventTemplate { boosterShopPricePoint: not null, boosterShopRewards.Length: > 0 };

    /// <summary>Returns the event's offer of boosters, even if it can't be bought now.</summary>
    public TotaliserEvtBoosterShopItem? GetShopItemForEvent(LiveOpsTotaliserEventTemplate totaliserEvent) =>
        Array.Find(AllItems, item => item.Event == totaliserEvent);

    protected override TotaliserEvtBoosterShopItem? CreateItem(BaseLiveOpsEventTemplate liveOpsEvent) =>
        CanHaveBoosterShopItem(liveOpsEvent) ? new((LiveOpsTotaliserEventTemplate)liveOpsEvent, settings, userPurchasing, time) : null;

    /// <summary>
    /// Positions 0, 1 and 2 give -1, -2 and -3, so a later position gets a lower number.
    /// </summary>
    protected override int GetCategoryOrdering(int position) => -1 - position;

    /// <summary>
    /// A payload of another kind gives null. A missing event id becomes 0, and the event may be
    /// null, so callers must handle both.
    /// </summary>
    protected override EventPurchase? Read(BasePurchaseDataPayload? payload) =>
        payload is not TotaliserEventBoosterPurchaseDataPayload purchase ? null
        : new(
            purchase.event_Nullable_id ?? 0, purchase.event_Nullable as LiveOpsTotaliserEventTemplate, purchase.pricePoint,
            purchase.rewards);

    protected override int GetNumberOfPurchases(BaseLiveOpsEventTO record) =>
        (record as LiveOpsTotaliserEventTO)?.numBoosterShopPurchases ?? 0;

    /// <summary>
    /// Raises the same counter that GetNumberOfPurchases reads; a record of another kind is left
    /// unchanged.
    /// </summary>
    protected override void CountPurchase(BaseLiveOpsEventTO record)
    {
        if (record is LiveOpsTotaliserEventTO totaliser) totaliser.numBoosterShopPurchases++;
    }

    public override void SendFailedToRecoverPurchaseAudit(BasePurchaseDataPayload purchaseDataPayload)
    {
        // Even if this is null, the failure is still reported, with id 0 and no event, price or
        // rewards.
        var purchase = Read(purchaseDataPayload);
        events.Dispatch(new TotaliserEvtBoosterShopSystem_PurchaseFailedToRecoverEvent(
            purchase?.EventId ?? 0, purchase?.Event as LiveOpsTotaliserEventTemplate, purchase?.PricePoint, purchase?.Rewards));
    }
}

public sealed class TotaliserEvtBoosterShopItem : EventShopItem
{
    readonly LiveOpsTotaliserEventSettings settings;
    readonly KestrineTime time;

    public TotaliserEvtBoosterShopItem(
        LiveOpsTotaliserEventTemplate totaliserEvent, LiveOpsTotaliserEventSettings settings, UserPurchasingV2 userPurchasing,
        KestrineTime time) : base(
        totaliserEvent, $"shop-totaliser-event-{totaliserEvent.id}",
        totaliserEvent.endTime - ShopTimes.AtLeastZero(settings.shopExpiryTimeAdjustment), userPurchasing)
    {
        this.settings = settings;
        this.time = time;
        // Must be set before the payload is built, because Rewards and PricePoint read from Event
        // and would otherwise fail on null.
        Event = totaliserEvent;
        SetupPurchase(new TotaliserEventBoosterPurchaseDataPayload(settings.Root)
        {
            event_Nullable = totaliserEvent, rewards = Rewards, pricePoint = PricePoint,
        }, RewardSource.TotaliserEventBoosterShop);
    }

    public LiveOpsTotaliserEventTemplate Event { get; }
    /// <summary>
    /// At exactly SafeExpiryTime the offer has not yet expired.
    /// </summary>
    public bool HasExpired => time.Timestamp > SafeExpiryTime;
    /// <summary>The number of boosters in the offer. Each can be used for one song.</summary>
    public int BoosterCount =>
        Rewards.OfType<CurrencyRewardTemplate>().FirstOrDefault(reward => reward.Currency == settings.boostersCurrency)?.Amount ?? 0;
    public override ShopCategoryTemplate? Category => settings.shopCategory;
    public override VantorAsset? ShopItemPrefab => settings.shopItemPrefab;
    public override BaseSkuMapping? PricePoint => Event.boosterShopPricePoint;
    public override BaseRewardTemplate[] Rewards => Event.boosterShopRewards;
    public override int MaxPurchases => Event.boosterShopMaxPurchases;
}
