using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Shop;

/// <summary>Whether the player can pay. Whoever sells something asks here first, so that all say the same when it isn't enough.</summary>
public sealed class BuyingHelper
{
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly ScreenManager screenManager = null!;

    public bool CanAfford(CurrencyAmountTO? cost) => userCurrencies.CanAfford(cost);

    public bool CanAffordOrShowDialog(CurrencyAmountTO? cost) =>
        cost?.currency is not { } currency || CanAffordOrShowDialog(currency, cost.amount);

    /// <summary>Tells the player what is missing.</summary>
    public bool CanAffordOrShowDialog(CurrencyDefinition currency, int amount)
    {
        var owned = userCurrencies.GetActualValue(currency);
        if (owned >= amount) return true;
        screenManager.ShowWarning(TamberLang.GetTranslator("currency-not-enough").Bind("currency", currency.NameLoc)
            .Bind("amount", amount).Bind("owned", owned).Bind("required", amount - owned));
        return false;
    }
}
