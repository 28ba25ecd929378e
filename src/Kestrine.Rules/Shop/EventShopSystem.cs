namespace Kestrine.Rules.Shop;

/// <summary>The event, price and rewards that a purchase's payload names.</summary>
public readonly record struct EventPurchase(
    uint EventId, BaseLiveOpsEventTemplate? Event, BaseSkuMapping? PricePoint, BaseRewardTemplate[] Rewards);

/// <summary>
/// Sells one kind of offer that belongs to events, to players who take part in the event. If the player pays with the game's own
/// currencies, the price, the rewards and the limit are those of the event's current configuration. If they pay in a store, they get what
/// was promised when the payment began, even after the event.
/// </summary>
public abstract class EventShopSystem<TItem> : IShopSubSystem, IPurchasingSubsystem where TItem : EventShopItem
{
    /// <summary>Offers are registered with stores this long before their event starts, since stores must know them in advance.</summary>
    static readonly TimeSpan storeLead = TimeSpan.FromDays(16);

    [Inject] protected readonly UserPurchasingV2 userPurchasing = null!;
    [Inject] protected readonly IMorvicEventDispatcher events = null!;
    [Inject] readonly LiveOpsEventConfig liveOpsEventConfig = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly LiveOpsEventSchedules schedules = null!;

    TItem[]? allItems;

    public TItem[] AllItems => allItems ??= !IsEnabled ? [] : [.. liveOpsEventConfig.LiveOpsEvents.Select(CreateItem).OfType<TItem>()
        .Select(ShiftToPlayersTime)];

    protected virtual bool IsEnabled => true;

    /// <summary>Returns null for events without an offer of this kind.</summary>
    protected abstract TItem? CreateItem(BaseLiveOpsEventTemplate liveOpsEvent);
    protected abstract int GetCategoryOrdering(int position);
    /// <summary>Returns null for payloads of another kind.</summary>
    protected abstract EventPurchase? Read(BasePurchaseDataPayload? payload);
    protected abstract int GetNumberOfPurchases(BaseLiveOpsEventTO record);
    protected abstract void CountPurchase(BaseLiveOpsEventTO record);

    /// <summary>Converts the item's expiry time to UTC, since some events end by each player's own clock.</summary>
    TItem ShiftToPlayersTime(TItem item)
    {
        item.SafeExpiryTime = schedules.TryUnshiftFromLocalTime(item.SafeExpiryTime, item.EventTemplate.useLocalTime);
        return item;
    }

    /// <summary>Returns the items on sale in the events in which the player takes part.</summary>
    public List<TItem> GetActiveItems()
    {
        var items = AllItems.Where(item => item.SafeExpiryTime > kestrineTime.Timestamp
            && userLiveOpsEvents.Find(item.EventTemplate) is { } running && !running.CanEndEventNow() && !IsSoldOut(item)).ToList();
        for (var i = 0; i < items.Count; i++) items[i].CategoryOrdering = GetCategoryOrdering(i);
        return items;
    }

    public int GetNumberOfPurchases(TItem item) =>
        userLiveOpsEvents.Find(item.EventTemplate)?.BaseData is { } record ? GetNumberOfPurchases(record) : 0;
    public bool IsSoldOut(TItem item) => item.MaxPurchases > 0 && GetNumberOfPurchases(item) >= item.MaxPurchases;

    public bool TestPayloadValid(BasePurchaseDataPayload? payload) => Read(payload) is { Rewards.Length: > 0, PricePoint: not null };

    TItem? FindOffer(EventPurchase purchase) => GetActiveItems().Find(item => item.EventTemplate == purchase.Event);
    static bool IsPaidInGame(EventPurchase purchase) => purchase.PricePoint is SkuMappingGameCurrency;

    public void PopulateShopItemsInto(List<IShopItem> items) => items.AddRange(GetActiveItems());
    public DateTime? GetTimeToRefreshShopItemList() => GetActiveItems().Min(item => item.ExpiryTime);

    public BaseRewardCollectionTO? GetRewards(BasePurchaseDataPayload purchaseDataPayload)
    {
        if (Read(purchaseDataPayload) is not { } purchase) return null;
        if ((IsPaidInGame(purchase) ? FindOffer(purchase)?.Rewards : purchase.Rewards) is not { } rewards) return null;
        var root = purchaseDataPayload.Root;
        var given = rewards.Select(
            reward => new BasicTemplateRewardTO(root) { rewardTemplate = reward, Source = RewardSource.ShopThemedBox });
        return new(root) { Rewards = [.. given] };
    }

    public BaseSkuMapping? GetSkuMapping(BasePurchaseDataPayload purchaseDataPayload)
    {
        if (Read(purchaseDataPayload) is not { } purchase) return null;
        return IsPaidInGame(purchase) ? FindOffer(purchase)?.PricePoint : purchase.PricePoint;
    }

    public PurchasingSystemV2.CanPurchaseResult CanPurchase(BasePurchaseDataPayload purchasePayload) => FinalCanPurchase(purchasePayload)
        ? PurchasingSystemV2.CanPurchaseResult.CreateSuccess() : PurchasingSystemV2.CanPurchaseResult.CreateFail("No Event Reward");

    public bool FinalCanPurchase(BasePurchaseDataPayload purchaseDataPayload) =>
        TestPayloadValid(purchaseDataPayload) && Read(purchaseDataPayload) is { } purchase
        && (!IsPaidInGame(purchase) || FindOffer(purchase) != null);

    public void OnPurchaseComplete(BasePurchaseDataPayload purchaseDataPayload)
    {
        if (userLiveOpsEvents.Find(Read(purchaseDataPayload)?.Event)?.BaseData is { } record) CountPurchase(record);
    }

    public List<IAPPurchaseData> GetAllPossibleIAPPurchaseDataForSession() => [.. AllItems
        .Where(item => item.SafeExpiryTime > kestrineTime.Timestamp && item.EventTemplate.startTime < kestrineTime.Timestamp + storeLead)
        .Select(item => item.PurchaseDataWrapper.IAPPurchaseData).OfType<IAPPurchaseData>()];

    public abstract void SendFailedToRecoverPurchaseAudit(BasePurchaseDataPayload purchaseDataPayload);
}

/// <summary>An offer of an event.</summary>
public abstract class EventShopItem(
    BaseLiveOpsEventTemplate liveOpsEvent, string uniqueShopId, DateTime safeExpiryTime, UserPurchasingV2 userPurchasing) : IShopItem
{
    public BaseLiveOpsEventTemplate EventTemplate { get; } = liveOpsEvent;
    public string UniqueShopId { get; set; } = uniqueShopId;
    /// <summary>The offer ends a little before the event, so that a purchase can still be completed.</summary>
    public DateTime SafeExpiryTime { get; set; } = safeExpiryTime;
    public DateTime? ExpiryTime => SafeExpiryTime;
    public int CategoryOrdering { get; set; }
    public bool RoosteringEnabled => false;
    public ShopPurchaseDataWrapper PurchaseDataWrapper { get; } = new();
    public bool IsPurchaseInProgress => userPurchasing.IsTrackingPurchase(PurchaseDataWrapper.IAPPurchaseData);

    public abstract ShopCategoryTemplate? Category { get; }
    public abstract VantorAsset? ShopItemPrefab { get; }
    public abstract BaseSkuMapping? PricePoint { get; }
    public abstract BaseRewardTemplate[] Rewards { get; }
    /// <summary>The maximum number of purchases. Below 1, there is no limit.</summary>
    public abstract int MaxPurchases { get; }

    protected void SetupPurchase(BasePurchaseDataPayload payload, RewardSource rewardSource)
    {
        payload.trackingData =
            new(payload.Root)
            {
                rewardSource = rewardSource, analyticsIAPProductId = UniqueShopId, analyticsIAPBundleEndTime = SafeExpiryTime,
            };
        PurchaseDataWrapper.Setup(UniqueShopId, PricePoint, payload);
    }
}
