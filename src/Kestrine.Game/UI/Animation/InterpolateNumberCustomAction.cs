namespace Kestrine.Game.UI.Animation;

/// <summary>Counts a number in a text. It takes the place of "value" in the translation, or stands alone where the text has none.</summary>
public sealed class InterpolateNumberCustomAction : CountingCustomAction
{
    protected override void Show(TamberText text, int number)
    {
        if (text.GetTranslationObject is { } translation && Lang.Tran(translation) != "")
            text.SetLoc(TamberLang.GetTranslator(text.LocalisedKey).Bind("value", number));
        else
            text.SetLoc(number);
    }
}
