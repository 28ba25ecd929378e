namespace Kestrine.Game.Widgets.Currencies;

/// <summary>Shows a price where the template has a place for it: on the button that pays it, on a separate tag, or on both.</summary>
public static class PriceDisplay
{
    public static void Show(UIButton button, CostElement? tag, CurrencyDefinition? currency, int amount)
    {
        if (button is UIButtonText labelled) labelled.ShowPrice(currency, amount);
        if (!tag) return;
        tag.Initialise(currency, amount);
        if (amount == 0) tag.SetAsFree();
    }
}
