namespace Kestrine.Screens.Profile;

/// <summary>Shows one of the statistics in a profile.</summary>
public sealed class ProfileScreenStatElement : UIElement
{
    [Authored] TamberText valueLabel = null!;
    /// <summary>Id of a text with the placeholder "value". If empty, only the value is shown.</summary>
    [Authored] string sentence = "";
    /// <summary>Whether the element is hidden if it has no value, instead of showing a dash.</summary>
    [Authored] bool hideWithoutValue = false;

    /// <param name="showsNone">Whether 0 is shown as a number. Otherwise it counts as no value.</param>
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

    /// <summary>Shows that there is no value yet.</summary>
    public void SetDash()
    {
        Object.Active = !hideWithoutValue;
        valueLabel.SetLoc("rank-not-set-dash");
    }
}
