namespace Kestrine.Screens.Shop;

/// <summary>Whether there is a shop on this device.</summary>
public sealed class BuyingStatusChecker
{
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    public bool IsShopEnabled() => featureFlags.IsEnabled(gameConfig.ShopSettings.ShopEnabled);
}
