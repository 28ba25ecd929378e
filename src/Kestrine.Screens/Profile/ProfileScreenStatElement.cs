namespace Kestrine.Screens.Profile;

/// <summary>Something that a profile counts, and how much there is of it. What there is nothing of yet isn't shown, as a rule.</summary>
public sealed class ProfileScreenStatElement : UIElement
{
    [Authored] TamberText valueLabel = null!;
    /// <summary>A text around the "value". Without one, the value stands alone.</summary>
    [Authored] string sentence = "";

    /// <param name="showsNone">0 says something, too.</param>
    public void SetCount(int count, bool showsNone = false)
    {
        Object.Active = showsNone || count > 0;
        if (sentence == "") valueLabel.SetLoc(count);
        else valueLabel.SetLoc(TamberLang.GetTranslator(sentence).Bind("value", count));
    }

    public void SetLoc(TamberLangTranslator translator)
    {
        Object.Active = true;
        valueLabel.SetLoc(translator);
    }

    public void SetLoc(Translation translation) => SetLoc(TamberLang.GetTranslator(translation));

    public void SetLocalised(string text)
    {
        Object.Active = true;
        if (sentence == "") valueLabel.SetLocalisedText(text);
        else valueLabel.SetLoc(TamberLang.GetTranslator(sentence).Bind("value", text));
    }

    public void Hide() => Object.Active = false;
}
