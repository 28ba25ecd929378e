using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>What the shop has for people without gems.</summary>
public sealed class GemProviders
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly BuyingHelperIAPV2 buyingHelperIAPV2 = null!;
    [Inject] readonly BuyingStatusChecker buyingStatusChecker = null!;

    public IReadOnlyList<LegacyShopItem> SortedByAmount => !buyingStatusChecker.IsShopEnabled() ? [] :
    [
        .. shopSystem.GetCurrentShopItems().OfType<LegacyShopItem>()
            .Where(item => gameConfig.ShopSettings.shopItemsToConsiderAsGemProviders.Contains(item.GetTemplate())
                && buyingHelperIAPV2.FindProduct(item) != null).OrderBy(CountGems),
    ];

    /// <summary>
    /// The smallest that is enough, or the largest when none is. Somebody who would play on is offered what the configuration chose.
    /// </summary>
    public LegacyShopItem? FindBest(int amount, bool isForContinue)
    {
        var providers = SortedByAmount;
        // It needn't be one of the others.
        if (isForContinue && buyingStatusChecker.IsShopEnabled()
            && shopSystem.GetShopItemForTemplate(gameConfig.ShopSettings.defaultContinueGemsPurchaseItem) is { } chosen
            && CountGems(chosen) >= amount && buyingHelperIAPV2.FindProduct(chosen) != null)
            return providers.FirstOrDefault(item => item.GetTemplate() == chosen.GetTemplate()) ?? chosen;
        return providers.FirstOrDefault(item => CountGems(item) >= amount) ?? providers.LastOrDefault();
    }

    int CountGems(LegacyShopItem item) => item.GetPurchasable()?.GetRewards()?.Rewards.OfType<CurrencyRewardTemplate>()
        .Where(reward => reward.Currency == gameConfig.CommonCurrencies.HardCurrency).Sum(static reward => reward.Amount) ?? 0;
}
