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
        var enough = providers.Where(item => CountGems(item) >= amount).ToList();
        var chosen = isForContinue ? gameConfig.ShopSettings.defaultContinueGemsPurchaseItem : null;
        return enough.Find(item => item.GetTemplate() == chosen) ?? enough.FirstOrDefault() ?? providers.LastOrDefault();
    }

    int CountGems(LegacyShopItem item) => item.GetPurchasable()?.GetRewards()?.Rewards.OfType<CurrencyRewardTemplate>()
        .Where(reward => reward.Currency == gameConfig.CommonCurrencies.HardCurrency).Sum(static reward => reward.Amount) ?? 0;
}
