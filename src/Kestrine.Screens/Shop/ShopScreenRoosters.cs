using Kestrine.Game.Commands;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>
/// The badge on the shop's tab. It shows the number of free gifts. If there are none, it shows how many offers are new since the player's
/// last visit.
/// </summary>
public sealed class ShopScreenRoosters : IMenuTabBadge
{
    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly ShopSubSystems shopSubSystems = null!;
    [Inject] readonly ShopSubSystemRoosters shopSubSystemRoosters = null!;
    [Inject] readonly ShopOffers shopOffers = null!;
    [Inject] readonly ShopItemAlerts shopItemAlerts = null!;
    [Inject] readonly BuyingStatusChecker buyingStatusChecker = null!;
    [Inject] readonly LegacyShopSystemRoosters legacyShopSystemRoosters = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserRoosters userRoosters = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly DailyGiftAd dailyGiftAd = null!;
    [Inject] readonly LeaderboardEventBundleBoxSystem showdownBoxSystem = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;

    [Inject]
    void Listen(Signal<BuyShopItemHelperEvent> bought) => bought.Add(purchase =>
    {
        if (purchase is not { PurchaseComplete: true, ShopItem: LegacyShopItem item }) return;
        if (LegacyShopSystemRoosters.GetNewItemClaimableId(item.GetTemplate()) is { } badge && userRoosters.Contains(new(badge, false)))
            morvicClient.Execute(new MarkSeenRooster_MorvicAudit(gameConfig.Root) { query = badge });
    });

    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Shop;

    public int Count
    {
        get
        {
            if (!buyingStatusChecker.IsShopEnabled()) return 0;
            if (CountGifts() is > 0 and var gifts) return gifts;
            List<IShopItem> offers = [];
            shopSubSystems.PopulateShopItemsInto(offers);
            // The shop doesn't show offers that have no price yet.
            offers.RemoveAll(offer => !IsNew(offer) || shopOffers.Describe(offer) == null);
            if (IsBubbleDue) return offers.Count;
            return legacyShopSystemRoosters.GetRoosterCountForNewItems() + legacyShopSystemRoosters.GetRoosterCountForNewItemClaimable()
                + (shopSystem.GetCurrentShopItems().Exists(dailyGiftAd.CanWatch) ? 1 : 0) + offers.Count;
        }
    }

    public bool CanBeClaimed => CountGifts() > 0;

    /// <summary>
    /// Whether a speech bubble on the shop's tab is about to show a configured offer. If so, the badge doesn't count configured offers.
    /// </summary>
    bool IsBubbleDue => shopItemAlerts.FindForBubble() != null;

    int CountGifts()
    {
        if (!featureFlags.FreeGemsRoosterEnabled || !shopSubSystems.IsShopUnlocked() || IsBubbleDue) return 0;
        return shopSystem.GetCurrentShopItems().Sum(CountGifts) + (FindFreeShowdownBox() == null ? 0 : 1);
    }

    /// <summary>Returns how many times the player can claim this offer as a gift.</summary>
    int CountGifts(LegacyShopItem item)
    {
        if (item.GetTemplate()?.PurchasableTemplate is not { } sold || sold != gameConfig.ShopSettings.FreeGemsPurchasble) return 0;
        if (shopOffers.Describe(item) is not { IsFree: true, IsSoldOut: false, PurchasesLeft: var left }) return 0;
        return dailyGiftAd.IsGift(item.GetTemplate()) ? dailyGiftAd.CountWithinReach(item) : left ?? 1;
    }

    /// <summary>Returns the current showdown's box if the player can get it for free. Otherwise null.</summary>
    IShopItem? FindFreeShowdownBox() =>
        showdownBoxSystem.FindBuyableBox(userLiveOpsEvents.FindAnyTyped<LiveOpsLeaderboardEvent>()?.Template) is { } box
        && shopOffers.Describe(box) is { IsFree: true, IsSoldOut: false } ? box : null;

    /// <summary>
    /// Returns the free box of the showdown if it is the only gift, since players would have to scroll far down to find it. Other gifts are
    /// at the top of the page.
    /// </summary>
    public IShopItem? FindHiddenGift() => CountGifts() == 1 ? FindFreeShowdownBox() : null;

    public void VisitedShopTab()
    {
        if (legacyShopSystemRoosters.GetRoosterCountForNewItems() > 0)
            morvicClient.Execute(new MarkSeenRooster_MorvicAudit(
                gameConfig.Root) { query = LegacyShopSystemRoosters.GetNewItemsPrefix(), openEnded = true });
    }

    public bool IsNew(IShopItem item) => item.RoosteringEnabled && !shopSubSystemRoosters.HasSeenRooster(item);

    public void MarkSeen(IShopItem item)
    {
        if (IsNew(item)) morvicClient.Execute(shopSubSystemRoosters.CreateAuditToMarkSeen(item));
    }
}
