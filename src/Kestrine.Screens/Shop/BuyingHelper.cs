using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Shop;

/// <summary>Whether the player can pay. Whoever sells something asks here first, so that all say the same when it isn't enough.</summary>
public sealed class BuyingHelper
{
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    /// <summary>The menus have them. Nobody is sent to a store in the middle of a play.</summary>
    [Inject(Optional = true)] readonly GemProviders? gemProviders = null;

    public bool CanAfford(CurrencyAmountTO? cost) => userCurrencies.CanAfford(cost);

    public bool CanAffordOrShowDialog(CurrencyAmountTO? cost) =>
        cost?.currency is not { } currency || CanAffordOrShowDialog(currency, cost.amount);

    /// <summary>Tells the player what is missing. Gems can be had at once, where a store sells them.</summary>
    public bool CanAffordOrShowDialog(CurrencyDefinition currency, int amount)
    {
        var owned = userCurrencies.GetActualValue(currency);
        if (owned >= amount) return true;
        if (featureFlags.NotEnoughGemsShowIAPPopup && currency == gameConfig.CommonCurrencies.HardCurrency
            && gemProviders?.SortedByAmount.Count > 0)
        {
            screenManager.RequestDialog<BuyGemsDialog>(dialog => dialog.Setup(amount - owned));
            return false;
        }
        screenManager.ShowWarning(TamberLang.GetTranslator("currency-not-enough").Bind("currency", currency.NameLoc)
            .Bind("amount", amount).Bind("owned", owned).Bind("required", amount - owned));
        return false;
    }
}
