/*
 * Offers a single shop item that sells a fixed amount of a currency for name changes.
 * GetActiveShopItem creates the item once the settings exist and the player can change their name;
 * the shop list and the purchase checks go through it. Reward and price are read from the
 * settings, while the type of the payload alone tells that a purchase belongs here.
 */
namespace Kestrine.Rules.Shop;

/// <summary>Sells name changes, which are a currency of their own.</summary>
public sealed class PlayerNameChangeShopSystem : IShopSubSystem, IPurchasingSubsystem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly PlayerNameChangeSystem playerNameChangeSystem = null!;
    [Inject] readonly UserPurchasingV2 userPurchasing = null!;

    /// <summary>
    /// Null until an offer was possible for the first time. A failed attempt isn't remembered, so
    /// the conditions are checked again at the next call.
    /// </summary>
    PlayerNameChangeShopItem? shopItem;

    PlayerNameChangeSettings? Settings => gameConfig.ShopSettings.PlayerNameChangeSettings;

    /// <summary>Returns the offer. Once created, it is never withdrawn, so that a payment that has begun isn't refused.</summary>
    public PlayerNameChangeShopItem? GetActiveShopItem() =>
        shopItem ??= Settings is { } settings && playerNameChangeSystem.CanChangeName() ? new(settings, userPurchasing) : null;

    public static PlayerNameChangePurchaseDataPayload? GetPayload(BasePurchaseDataPayload? payload) =>
        payload as PlayerNameChangePurchaseDataPayload;

    /// <summary>
    /// Once the item exists, CanChangeName isn't asked again, and only the type of the payload
    /// decides.
    /// </summary>
    public bool TestPayloadValid(BasePurchaseDataPayload? payload) => GetPayload(payload) != null && GetActiveShopItem() != null;

    public void PopulateShopItemsInto(List<IShopItem> items)
    {
        if (GetActiveShopItem() is { } item) items.Add(item);
    }

    /// <summary>
    /// The offer has no end, so time alone never requires a refresh.
    /// </summary>
    public DateTime? GetTimeToRefreshShopItemList() => null;

    public BaseRewardCollectionTO? GetRewards(BasePurchaseDataPayload purchaseDataPayload)
    {
        // Needs the settings but not the shop item, so a paid name change is rewarded even if no
        // offer has been created yet.
        if (GetPayload(purchaseDataPayload) == null || Settings is not { } settings) return null;
        CurrencyRewardTemplate reward = new(settings.Root) { Currency = settings.currency, Amount = settings.amount };
        return new(settings.Root) { Rewards = [new BasicTemplateRewardTO(settings.Root) { rewardTemplate = reward }] };
    }

    /// <summary>
    /// There is only one price, so the payload isn't looked at. Null without settings.
    /// </summary>
    public BaseSkuMapping? GetSkuMapping(BasePurchaseDataPayload purchaseDataPayload) => Settings?.pricePoint;

    public PurchasingSystemV2.CanPurchaseResult CanPurchase(BasePurchaseDataPayload purchasePayload) => TestPayloadValid(purchasePayload)
        ? PurchasingSystemV2.CanPurchaseResult.CreateSuccess() : PurchasingSystemV2.CanPurchaseResult.CreateFail("No Event Reward");

    /// <summary>
    /// Creates the offer if it is possible now. The list is empty if there is no offer or it has no
    /// purchase data.
    /// </summary>
    public List<IAPPurchaseData> GetAllPossibleIAPPurchaseDataForSession() =>
        GetActiveShopItem()?.PurchaseDataWrapper.IAPPurchaseData is { } purchase ? [purchase] : [];
    /// <summary>
    /// Repeats the test of CanPurchase. A payment that began with an existing offer passes, because
    /// the offer is kept.
    /// </summary>
    public bool FinalCanPurchase(BasePurchaseDataPayload purchaseDataPayload) => TestPayloadValid(purchaseDataPayload);
}

public sealed class PlayerNameChangeShopItem : IShopItem
{
    /// <summary>
    /// Used as the purchase id, the analytics product id and the unique shop id, which therefore
    /// stay equal.
    /// </summary>
    const string ShopId = "shop-player-name-change";

    readonly UserPurchasingV2 userPurchasing;

    public PlayerNameChangeShopItem(PlayerNameChangeSettings settings, UserPurchasingV2 userPurchasing)
    {
        PlayerNameChangeSettings = settings;
        this.userPurchasing = userPurchasing;
        // The wrapper already exists here, since property initialisers run before the
        // constructor's body. IsPurchaseInProgress reads the purchase data that is set up by this
        // call.
        PurchaseDataWrapper.Setup(ShopId, settings.pricePoint, new PlayerNameChangePurchaseDataPayload(settings.Root)
        {
            trackingData = new(settings.Root) { rewardSource = RewardSource.PlayerNameChange, analyticsIAPProductId = ShopId },
        });
    }

    public PlayerNameChangeSettings PlayerNameChangeSettings { get; }
    public ShopPurchaseDataWrapper PurchaseDataWrapper { get; } = new();
    public ShopCategoryTemplate? Category => PlayerNameChangeSettings.category;
    public VantorAsset? ShopItemPrefab => PlayerNameChangeSettings.shopItemPrefab;
    public int CategoryOrdering => PlayerNameChangeSettings.categoryOrdering;
    public DateTime? ExpiryTime => null;
    public string UniqueShopId => ShopId;
    public bool RoosteringEnabled => false;
    /// <summary>
    /// Asks on each read, so the shared item reflects a payment that starts or ends after its
    /// creation.
    /// </summary>
    public bool IsPurchaseInProgress => userPurchasing.IsTrackingPurchase(PurchaseDataWrapper.IAPPurchaseData);
}
