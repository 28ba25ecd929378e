namespace Kestrine.Game.Widgets;

/// <summary>The icon of a currency.</summary>
public sealed class CurrencyElement : Component
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] Image Icon = null!;

    CurrencyDefinition? shown;

    public void Setup(CurrencyDefinition? currency)
    {
        if (currency is null || currency == shown) return;
        shown = currency;
        currency.GetSprite(vantorFactory, sprite =>
        {
            // Another one may have been asked for meanwhile.
            if (this && shown == currency && sprite)
                Icon.Sprite = sprite;
        });
    }

    public void ShowIcon(bool show) => Icon.Object.Active = show;
}
