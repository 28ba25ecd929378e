using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>What the shop has for people without gems.</summary>
public sealed class GemProviders
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly BuyingHelperIAPV2 buyingHelperIAPV2 = null!;

    public IReadOnlyList<LegacyShopItem> SortedByAmount =>
    [
        .. shopSystem.GetCurrentShopItems().OfType<LegacyShopItem>()
            .Where(item => gameConfig.ShopSettings.shopItemsToConsiderAsGemProviders.Contains(item.GetTemplate())
                && buyingHelperIAPV2.FindProduct(item) != null).OrderBy(CountGems),
    ];

    /// <summary>The largest when none is enough.</summary>
    public LegacyShopItem? FindSmallest(int amount)
    {
        var providers = SortedByAmount;
        return providers.FirstOrDefault(item => CountGems(item) >= amount) ?? providers.LastOrDefault();
    }

    int CountGems(LegacyShopItem item) => item.GetPurchasable()?.GetRewards()?.Rewards.OfType<CurrencyRewardTemplate>()
        .Where(reward => reward.Currency == gameConfig.CommonCurrencies.HardCurrency).Sum(static reward => reward.Amount) ?? 0;
}
