/*
 * Shows an amount with its currency and, for a real cost, toggles between affordable and not. The
 * Initialise overload that takes a CurrencyAmountTO remembers the cost, and UpdateState compares
 * it with the player's currencies. The other overloads only display an amount, so they clear the
 * remembered cost. A currency signal, if there is one, repeats the check when the cost's currency
 * changes.
 */
namespace Kestrine.Game.Widgets.Currencies;

public sealed class CostElementState : TypedFlowMultiToggle<CostElementState.State>
{
    public enum State { CanAfford = 0, CantAfford = 1 }
}

/// <summary>Shows what something costs, and whether the player can afford it.</summary>
public sealed class CostElement : UIElement
{
    [Inject] readonly UserCurrencies currencies = null!;
    [Inject(Optional = true)] readonly Signal<TransactionStepUnseenEvent<CurrencyTransactionStep>>? currencyChangedSignal = null;

    [Authored] CostElementState? state = null;
    [Authored] TamberText? currencyText = null;
    [Authored] CurrencyElement? CurrencyElement = null;
    [Authored] SceneObject? freeMarker = null;
    [Authored] bool highlightIfCantAfford = true;
    [Authored] bool addCurrencyName = false;
    [Authored] string translationId = "";

    /// <summary>
    /// The cost to check against the player's currencies, or null if only an amount is displayed.
    /// </summary>
    CurrencyAmountTO? currencyAmountTO;

    public UIRect? CurrencyIconRect => CurrencyElement ? CurrencyElement.IconRect : null;

    protected override void OnStarted() => currencyChangedSignal?.Add(change =>
    {
        if (currencyAmountTO != null && change.Step.Currency == currencyAmountTO.currency) UpdateState();
    }, this);

    public void Initialise(CurrencyRewardTemplate reward) => Initialise(reward.Currency, reward.Amount);

    public void Initialise(CurrencyDefinition? currency, int amount)
    {
        // Cleared before UpdateState, which then returns at once, so a reward isn't judged as
        // something to pay.
        currencyAmountTO = null;
        SetAmount(currency, amount);
        GameObjectUtils.SetActiveIfExists(freeMarker, false);
        UpdateState();
    }

    public void Initialise(CurrencyAmountTO cost)
    {
        currencyAmountTO = cost;
        SetAmount(cost.currency, cost.amount);
        // Only a cost of exactly 0 shows the marker; the amount is still written into the label.
        GameObjectUtils.SetActiveIfExists(freeMarker, cost.amount == 0);
        UpdateState();
    }

    /// <summary>
    /// Changes only the label and the icon. The next Initialise writes the amount again and brings
    /// the icon back.
    /// </summary>
    public void SetAsFree()
    {
        if (currencyText) currencyText.SetLoc("currency-free");
        if (CurrencyElement) CurrencyElement.ShowIcon(false);
    }

    public void SetLoc(TamberLangTranslator text)
    {
        if (currencyText) currencyText.SetLoc(text);
    }

    void SetAmount(CurrencyDefinition? currency, int amount)
    {
        if (currencyText)
        {
            // A translation of its own takes precedence over addCurrencyName. With neither, an
            // amount of 50 is shown as the bare number.
            if (translationId.Length > 0)
                currencyText.SetLoc(TamberLang.GetTranslator(translationId).Bind("amount", amount).Bind("currencyName", currency?.NameLoc)
                    .Bind("currencySprite", currency?.SpriteIndex ?? 0));
            else if (addCurrencyName)
                currencyText.SetLoc(
                    TamberLang.GetTranslator("amount-with-currency-name").Bind("amount", amount).Bind("currencyName", currency?.NameLoc));
            else
                currencyText.SetLoc(amount);
        }
        if (!CurrencyElement) return;
        CurrencyElement.ShowIcon(true);
        CurrencyElement.Setup(currency);
    }

    /// <summary>
    /// Without the currency signal nothing repeats this check, so the caller has to do so after the
    /// player's currencies change.
    /// </summary>
    public void UpdateState()
    {
        if (!state || currencyAmountTO == null || !highlightIfCantAfford) return;
        var canAfford = currencies.CanAfford(currencyAmountTO);
        state[(int)CostElementState.State.CanAfford] = canAfford;
        state[(int)CostElementState.State.CantAfford] = !canAfford;
    }
}
