using Kestrine.Game.Commands;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>
/// Finds the configured offers that the home screen points out: each when it is new, and once more shortly before its end.
/// </summary>
public sealed class ShopItemAlerts(
    ShopSystem shopSystem, BuyingStatusChecker buyingStatusChecker, KestrineTime kestrineTime, IMorvicClient morvicClient,
    GameConfig gameConfig, Requirements requirements, ShopOffers shopOffers)
{
    public LegacyShopItem? FindForDialog() => requirements.IsRequirementsMet(gameConfig.FtueConfig.shopEnabledReq)
        ? Find(static template => template.showOnHomescreenDialog) : null;

    public LegacyShopItem? FindForBubble() => Find(static template => template.showOnHomescreenBubble);

    /// <summary>
    /// Returns the first offer that is due. An offer for real money is left out until the store has named its price, since the shop doesn't
    /// show it before.
    /// </summary>
    LegacyShopItem? Find(Predicate<ShopItemTemplate> isMeant) => !buyingStatusChecker.IsShopEnabled() ? null
        : shopSystem.GetShopItemsWithAlertsToShow().Find(item => isMeant(item.GetTemplate()!) && shopOffers.Describe(item) != null);

    public void MarkShown(LegacyShopItem item) => morvicClient.Execute(new SetShopItemAlertShownDate_MorvicAudit(gameConfig.Root)
    {
        shopItemId = item.GetTemplate()!.id, time = kestrineTime.TimestampWithoutCheatTime,
    });
}
