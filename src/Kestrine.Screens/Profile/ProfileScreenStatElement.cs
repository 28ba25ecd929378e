namespace Kestrine.Screens.Profile;

/// <summary>A line of a profile: what it counts, and how much there is.</summary>
public sealed class ProfileScreenStatElement : UIElement
{
    [Authored] TamberText valueLabel = null!;

    public void SetLoc(int value) => valueLabel.SetLoc(value);
    public void SetLoc(TamberLangTranslator translator) => valueLabel.SetLoc(translator);
    public void SetLocalised(string text) => valueLabel.SetLocalisedText(text);
    public void SetDash() => valueLabel.SetLoc("rank-not-set-dash");

    /// <summary>Nothing yet is a dash.</summary>
    public void SetCount(int count)
    {
        if (count < 1) SetDash();
        else SetLoc(count);
    }
}
