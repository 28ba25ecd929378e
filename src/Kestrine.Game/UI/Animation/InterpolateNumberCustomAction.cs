namespace Kestrine.Game.UI.Animation;

/// <summary>The number takes the place of "value" in the text's translation, or stands alone where it has none.</summary>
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
