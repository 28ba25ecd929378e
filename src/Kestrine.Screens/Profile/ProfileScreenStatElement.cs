namespace Kestrine.Screens.Profile;

/// <summary>Something that a profile counts, and how much there is of it.</summary>
public sealed class ProfileScreenStatElement : UIElement
{
    [Authored] TamberText valueLabel = null!;
    /// <summary>A text around the "value". Without one, the value stands alone.</summary>
    [Authored] string sentence = "";
    /// <summary>Instead of showing a dash.</summary>
    [Authored] bool hideWithoutValue = false;

    /// <param name="showsNone">0 says something, too.</param>
    public void SetCount(int count, bool showsNone = false)
    {
        Object.Active = true;
        if (count < 1 && !showsNone) SetDash();
        else if (sentence == "") valueLabel.SetLoc(count);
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

    /// <summary>There is nothing of it yet.</summary>
    public void SetDash()
    {
        Object.Active = !hideWithoutValue;
        valueLabel.SetLoc("rank-not-set-dash");
    }
}
