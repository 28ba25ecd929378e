using Kestrine.Game.Commands;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>Finds configured offers that the home screen should show: each when it is new, and again shortly before it ends.</summary>
public sealed class ShopItemAlerts(
    ShopSystem shopSystem, BuyingStatusChecker buyingStatusChecker, KestrineTime kestrineTime, IMorvicClient morvicClient,
    GameConfig gameConfig, Requirements requirements, ShopOffers shopOffers)
{
    public LegacyShopItem? FindForDialog() => requirements.IsRequirementsMet(gameConfig.FtueConfig.shopEnabledReq)
        ? Find(static template => template.showOnHomescreenDialog) : null;

    public LegacyShopItem? FindForBubble() => Find(static template => template.showOnHomescreenBubble);

    /// <summary>
    /// Returns the first offer that should be shown now. Offers for real money are skipped until the store has sent their price, since the
    /// shop doesn't show them before that.
    /// </summary>
    LegacyShopItem? Find(Predicate<ShopItemTemplate> isMeant) => !buyingStatusChecker.IsShopEnabled() ? null
        : shopSystem.GetShopItemsWithAlertsToShow().Find(item => isMeant(item.GetTemplate()!) && shopOffers.Describe(item) != null);

    public void MarkShown(LegacyShopItem item) => morvicClient.Execute(new SetShopItemAlertShownDate_MorvicAudit(gameConfig.Root)
    {
        shopItemId = item.GetTemplate()!.id, time = kestrineTime.TimestampWithoutCheatTime,
    });
}
