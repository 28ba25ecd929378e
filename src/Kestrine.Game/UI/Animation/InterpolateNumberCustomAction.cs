namespace Kestrine.Game.UI.Animation;

/// <summary>
/// Counts a number in a text. If the label has a translation, the number replaces "value" in it, otherwise the label shows only the number.
/// </summary>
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
