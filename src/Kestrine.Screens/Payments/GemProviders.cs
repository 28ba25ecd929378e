namespace Kestrine.Screens.Payments;

/// <summary>Finds the gem packs that the shop sells.</summary>
public sealed class GemProviders
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly BuyingHelperIAPV2 buyingHelperIAPV2 = null!;
    [Inject] readonly BuyingStatusChecker buyingStatusChecker = null!;

    public IReadOnlyList<LegacyShopItem> SortedByAmount =>
        [.. FindOnSale(gameConfig.ShopSettings.shopItemsToConsiderAsGemProviders).OrderBy(CountGems)];

    IEnumerable<LegacyShopItem> FindOnSale(params ShopItemTemplate?[] wanted) => !buyingStatusChecker.IsShopEnabled() ? [] :
        shopSystem.GetCurrentShopItems().OfType<LegacyShopItem>()
            .Where(item => wanted.Contains(item.GetTemplate()) && buyingHelperIAPV2.FindProduct(item) != null);

    /// <summary>
    /// Returns the smallest pack that is enough, or the largest if none is. For continuing a song, a pack that is configured for this
    /// purpose comes first, if it is enough.
    /// </summary>
    public LegacyShopItem? FindBest(int amount, bool isForContinue)
    {
        if (isForContinue && FindOnSale(gameConfig.ShopSettings.defaultContinueGemsPurchaseItem).FirstOrDefault() is { } chosen
            && CountGems(chosen) >= amount) return chosen;
        var providers = SortedByAmount.Where(item => CountGems(item) > 0).ToList();
        return providers.FirstOrDefault(item => CountGems(item) >= amount) ?? providers.LastOrDefault();
    }

    public bool HasEnoughForContinue(int amount) => FindBest(amount, isForContinue: true) is { } best && CountGems(best) >= amount;

    int CountGems(LegacyShopItem item) => item.GetTemplate().GetCurrencyRewardAmount(gameConfig.CommonCurrencies.HardCurrency);
}
