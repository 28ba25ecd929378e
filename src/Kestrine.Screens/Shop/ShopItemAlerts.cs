using Kestrine.Game.Commands;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>Configured offers that home points at: each when it appears, and once more shortly before it goes.</summary>
public sealed class ShopItemAlerts(
    ShopSystem shopSystem, BuyingStatusChecker buyingStatusChecker, KestrineTime kestrineTime, IMorvicClient morvicClient,
    GameConfig gameConfig, Requirements requirements, ShopOffers shopOffers)
{
    public LegacyShopItem? FindForDialog() => requirements.IsRequirementsMet(gameConfig.FtueConfig.shopEnabledReq)
        ? Find(static template => template.showOnHomescreenDialog) : null;

    public LegacyShopItem? FindForBubble() => Find(static template => template.showOnHomescreenBubble);

    /// <summary>What costs money waits for the store's price: until then the shop doesn't have it.</summary>
    LegacyShopItem? Find(Predicate<ShopItemTemplate> isMeant) => !buyingStatusChecker.IsShopEnabled() ? null
        : shopSystem.GetShopItemsWithAlertsToShow().Find(item => isMeant(item.GetTemplate()!) && shopOffers.Describe(item) != null);

    public void MarkShown(LegacyShopItem item) => morvicClient.Execute(new SetShopItemAlertShownDate_MorvicAudit(gameConfig.Root)
    {
        shopItemId = item.GetTemplate()!.id, time = kestrineTime.TimestampWithoutCheatTime,
    });
}
