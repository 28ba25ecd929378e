namespace Kestrine.Game.UI.Controls;

/// <summary>Tints a price while the player can't afford it.</summary>
public sealed class PriceTint : Component
{
    [Inject(Optional = true)] readonly UserCurrencies? userCurrencies = null;
    [Inject(Optional = true)] readonly FeatureFlags? featureFlags = null;
    [Inject(Optional = true)] readonly Signal<TransactionStepUnseenEvent<CurrencyTransactionStep>>? currencyChanged = null;

    [Authored] Graphic label = null!;
    [Authored] Color tooDear = Color.White;

    Color? affordable;
    CurrencyDefinition? currency;
    int amount;

    /// <summary>Whether a press costs nothing.</summary>
    public bool IsFree { get; private set; } = true;

    protected override void OnStarted() => currencyChanged?.Add(change =>
    {
        if (change.Step.Currency == currency) Refresh();
    }, this);

    public void Show(CurrencyDefinition? currency, int amount)
    {
        this.currency = currency;
        this.amount = amount;
        IsFree = amount == 0;
        Refresh();
    }

    /// <summary>Sets a price in real money, which is never tinted, since the game can't know whether the player can afford it.</summary>
    public void ShowMoney()
    {
        currency = null;
        IsFree = false;
        Refresh();
    }

    void Refresh()
    {
        affordable ??= label.Color;
        var isTooDear = currency != null && featureFlags is { CanPurchaseMoreGemsFromBundlesPopup: true }
            && userCurrencies?.CanAfford(currency, amount) == false;
        label.Color = isTooDear ? tooDear : affordable.Value;
    }
}
