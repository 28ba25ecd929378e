using Kestrine.Game.Commands;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shop;

/// <summary>What waits in the shop: first of all gifts, else what is new since the player was there.</summary>
public sealed class ShopScreenRoosters : IMenuTabBadge
{
    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly ShopOffers shopOffers = null!;
    [Inject] readonly BuyingStatusChecker buyingStatusChecker = null!;
    [Inject] readonly LegacyShopSystemRoosters legacyShopSystemRoosters = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Shop;

    public int Count
    {
        get
        {
            if (!buyingStatusChecker.IsShopEnabled()) return 0;
            var gifts = shopSystem.GetCurrentShopItems().Count(item => shopOffers.Describe(item) is { IsFree: true, IsSoldOut: false });
            return gifts > 0 ? gifts : legacyShopSystemRoosters.GetRoosterCountForNewItems();
        }
    }

    public void VisitedShopTab()
    {
        if (legacyShopSystemRoosters.GetRoosterCountForNewItems() > 0)
            morvicClient.Execute(new MarkSeenRooster_MorvicAudit(gameConfig.Root) { query = LegacyShopSystemRoosters.GetNewItemsPrefix(), openEnded = true });
    }
}
