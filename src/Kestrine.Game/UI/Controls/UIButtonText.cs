namespace Kestrine.Game.UI.Controls;

public sealed class UIButtonText : UIButton
{
    [Authored] TamberText? textObject = null;
    [Authored] PriceTint? priceTint = null;

    /// <summary>Whether the button stands out as the one to tap. If no other button has a text, Enter presses it at once.</summary>
    [Authored] public bool IsPrimary { get; private set; }

    /// <summary>
    /// Whether this is the button with which most players continue. Enter presses it at once, even if there are other buttons.
    /// </summary>
    [Authored] public bool IsDefaultButton { get; private set; }

    public TamberText? Label => textObject;

    public void SetLoc(Translation? entry)
    {
        if (textObject)
            textObject.SetLoc(entry);
    }

    public void SetLoc(TamberLangTranslator? translator)
    {
        if (textObject)
            textObject.SetLoc(translator);
    }

    public void SetLoc(string id)
    {
        if (textObject)
            textObject.SetLoc(id);
    }

    public void SetLoc(int value)
    {
        if (textObject)
            textObject.SetLoc(value);
    }

    public void SetLoc(LangParamTranslation translation)
    {
        if (textObject)
            textObject.SetLoc(translation);
    }

    public void SetLoc(CharArray buffer)
    {
        if (textObject)
            textObject.SetLoc(buffer);
    }

    public void ClearLoc()
    {
        if (textObject)
            textObject.ClearLoc();
    }

    /// <summary>Sets the label's text. An empty text is ignored.</summary>
    public void SetText(string? text)
    {
        if (textObject && !string.IsNullOrEmpty(text))
            textObject.SetLocalisedText(text);
    }

    public bool HasCharacter(char character) => textObject && textObject.Font is { } font && font.Has(character);

    /// <summary>Shows what a press costs, or that it is free.</summary>
    public void ShowPrice(CurrencyDefinition? currency, int amount)
    {
        ShowCurrencyIcon(amount > 0);
        if (amount == 0) SetLoc("currency-free");
        else
        {
            SetLoc(amount);
            SetCurrency(currency);
        }
        if (priceTint) priceTint.Show(currency, amount);
    }

    /// <summary>Shows a price in real money, as formatted by the store.</summary>
    public void ShowPrice(string price)
    {
        ShowCurrencyIcon(false);
        SetText(price);
        if (priceTint) priceTint.ShowMoney();
    }
}
