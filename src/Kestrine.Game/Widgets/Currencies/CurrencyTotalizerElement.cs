namespace Kestrine.Game.Widgets.Currencies;

/// <summary>What has changed a counter's number: code or an animation.</summary>
public enum CurrencyTotaliserSource { FromCode = 0, FromAnimation = 1 }

/// <summary>
/// Shows how much of a currency the player has, without gains that they haven't seen yet. The <see cref="CurrencyHUD"/> counts the number
/// up while new gains fly to the counter.
/// </summary>
public class CurrencyTotalizerElement : UIElement
{
    [Inject] protected readonly EventBus eventBus = null!;
    [Inject(Optional = true)] protected readonly UserCurrencies? userCurrencies = null;

    [Authored] CurrencyElement? currencyElement = null;
    [Authored] TamberText? valueLabel = null;
    [Authored] UIButton? button = null;
    [Authored] uint currency = 0;
    /// <summary>Whether the counter shows the actual amount when it appears, including gains that the player hasn't seen yet.</summary>
    [Authored] bool updateValueOnEnable = false;
    /// <summary>Played when an animation increases the counter's number.</summary>
    [Authored] FlowMotion? landed = null;

    /// <summary>Whether the counter shows a given amount rather than what the player has.</summary>
    bool isGiven;

    public int Value { get; private set; }
    public virtual UIRect IconTransform => Icon is { } icon && icon ? icon.Rect : Object.Rect!;
    public Image? Icon => currencyElement ? currencyElement.IconImage : null;
    public virtual CurrencyDefinition? Currency => currency == 0 ? null : Config.GameConfig.GetCurrencyById(currency);

    [Inject]
    void Listen()
    {
        if (currencyElement) currencyElement.Setup(Currency);
        if (button) button.AddListener(HandleSelected);
    }

    protected override void OnStarted()
    {
        if (!isGiven) InitialiseCurrencyValue();
    }

    protected override void OnEnabled()
    {
        if (updateValueOnEnable) UpdateToLatestValues();
    }

    public virtual void SetNewValue(int value, CurrencyTotaliserSource source)
    {
        var rises = source == CurrencyTotaliserSource.FromAnimation && value > Value;
        Value = value;
        if (valueLabel) valueLabel.SetLoc(value);
        if (rises && landed) landed.PlayFromStart();
    }

    /// <summary>Called before the first icon flies to the counter.</summary>
    public virtual void StartCurrencyChange() { }
    /// <summary>Called when the last flying icon has reached the counter.</summary>
    public virtual void EndCurrencyChange() { }

    public void InitialiseCurrency(CurrencyDefinition definition)
    {
        SetCurrency(definition);
        InitialiseCurrencyValue();
    }

    public void Populate(CurrencyDefinition definition, int amount)
    {
        isGiven = true;
        SetCurrency(definition);
        SetNewValue(amount, CurrencyTotaliserSource.FromCode);
    }

    void SetCurrency(CurrencyDefinition definition)
    {
        currency = definition.id;
        if (currencyElement) currencyElement.Setup(definition);
    }

    public void InitialiseCurrencyValue()
    {
        if (userCurrencies != null && Currency is { } shown)
            SetNewValue(userCurrencies.GetLastSeenValue(shown), CurrencyTotaliserSource.FromCode);
    }

    public void UpdateToLatestValues()
    {
        if (userCurrencies != null && Currency is { } shown)
            SetNewValue(userCurrencies.GetActualValue(shown), CurrencyTotaliserSource.FromCode);
    }

    public virtual void HandleSelected()
    {
        if (Currency?.HowToGetHelpText is { } help) eventBus.Fire(new ShowInfoPopup(help));
    }
}
