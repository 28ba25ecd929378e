namespace Kestrine.Game.UI.Controls;

/// <summary>The icon of a currency.</summary>
public sealed class CurrencyElement : Component
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] Image? Icon = null;
    [Authored] uint currencyId = 0;
    /// <summary>Whether the icon keeps its own colours. If not, it is tinted in the currency's colour.</summary>
    [Authored] bool dontOverrideColour = true;

    CurrencyDefinition? shown;
    bool autoShowWhenLoaded = true;

    public UIRect? IconRect => Icon ? Icon.Rect : null;
    public Image? IconImage => Icon;

    [Inject]
    void OnInject()
    {
        if (shown == null && currencyId != 0) shown = Config.GameConfig.GetCurrencyById(currencyId);
        ShowCurrency();
    }

    public void Setup(uint id) => Setup(id == 0 ? null : Config.GameConfig.GetCurrencyById(id));

    public void Setup(CurrencyDefinition? currency)
    {
        if (currency is null || currency == shown) return;
        shown = currency;
        // Before the injection the currency is only stored: OnInject shows it.
        if (vantorFactory is not null) ShowCurrency();
    }

    void ShowCurrency()
    {
        if (shown is not { } currency || !Icon) return;
        if (!dontOverrideColour) Icon.Color = currency.GetColour();
        currency.GetSprite(vantorFactory, sprite =>
        {
            // Another currency may have been set meanwhile.
            if (!this || !Icon || shown != currency || !sprite) return;
            Icon.Sprite = sprite;
            if (autoShowWhenLoaded) ShowIcon(true);
        });
    }

    public void ShowIcon(bool show) => GameObjectUtils.SetActiveIfExists(Icon, show);
    public void SetupAutoShowOnLoad(bool show) => autoShowWhenLoaded = show;
}
