/*
 * Turns the percent that a VisualIntensitySetter hands to Apply into two colours or an alpha, and
 * passes the result to a single listener. Each Setup first gives the definition to the base class,
 * then stores the listener and the end values between which Apply blends, with the default value
 * as the starting side. The setter passes itself along, so a listener that uses several of them
 * can tell which one has changed.
 */
namespace Kestrine.Play.Drawing;

public interface IVisualIntensityColorSetterChangeListener
{
    void VisualIntensityColorSetterChanged(VisualIntensityColorSetter setter, Color newColorA, Color newColorB);
}

public interface IVisualIntensitySongColorSetterChangeListener
{
    void VisualIntensitySongColorSetterChanged(VisualIntensitySongColorSetter setter, Color newBaseColor, Color newDarkColor);
}

public interface iVisualIntensityAlphaChangeListener
{
    void OnVisualIntensityAlphaChanged(VisualIntensityAlphaSetter setter, float alpha);
}

/// <summary>Fades two colours to two others at high visual intensity.</summary>
public sealed class VisualIntensityColorSetter : VisualIntensitySetter
{
    IVisualIntensityColorSetterChangeListener? listener;
    Color defaultColorA, defaultColorB, alternateColorA, alternateColorB;

    /// <summary>
    /// The colours go in through UpdateColors after the listener is stored, so the refresh there
    /// already reaches the new listener.
    /// </summary>
    public void Setup(VisualIntensityDefinition? definition, IVisualIntensityColorSetterChangeListener listener,
        Color defaultColorA, Color defaultColorB, Color alternateColorA, Color alternateColorB)
    {
        Setup(definition);
        this.listener = listener;
        UpdateColors(defaultColorA, defaultColorB, alternateColorA, alternateColorB);
    }

    public void UpdateColors(Color defaultColorA, Color defaultColorB, Color alternateColorA, Color alternateColorB)
    {
        this.defaultColorA = defaultColorA;
        this.defaultColorB = defaultColorB;
        this.alternateColorA = alternateColorA;
        this.alternateColorB = alternateColorB;
        // A running tween isn't disturbed: Apply reads the fields, so its next step blends with
        // the new colours. Without a tween, this refresh is what brings them to the listener.
        if (!IsTweening) Refresh();
    }

    protected override void Apply(float percent) => listener?.VisualIntensityColorSetterChanged(
        this, Blend(defaultColorA, alternateColorA, percent), Blend(defaultColorB, alternateColorB, percent));
}

/// <summary>
/// Provides two colours. At low visual intensity, both are the default colour. At high intensity, they fade to the song's base colour and
/// dark colour.
/// </summary>
public sealed class VisualIntensitySongColorSetter : VisualIntensitySetter
{
    IVisualIntensitySongColorSetterChangeListener? listener;
    Color defaultColor, baseColor, darkColor;

    public void Setup(VisualIntensityDefinition? definition, IVisualIntensitySongColorSetterChangeListener listener,
        Color defaultColor, Color baseColor, Color darkColor)
    {
        Setup(definition);
        this.listener = listener;
        this.defaultColor = defaultColor;
        this.baseColor = baseColor;
        this.darkColor = darkColor;
    }

    /// <summary>
    /// Both blends start from the same default colour, so the two results only part as percent
    /// rises.
    /// </summary>
    protected override void Apply(float percent) => listener?.VisualIntensitySongColorSetterChanged(
        this, Blend(defaultColor, baseColor, percent), Blend(defaultColor, darkColor, percent));
}

public sealed class VisualIntensityAlphaSetter : VisualIntensitySetter
{
    iVisualIntensityAlphaChangeListener? listener;
    float defaultAlpha, alternativeAlpha;

    public void Setup(
        float defaultAlpha, float alternativeAlpha, VisualIntensityDefinition? definition, iVisualIntensityAlphaChangeListener listener)
    {
        Setup(definition);
        this.listener = listener;
        this.defaultAlpha = defaultAlpha;
        this.alternativeAlpha = alternativeAlpha;
    }

    /// <summary>
    /// float.Lerp doesn't clamp: 0.2 and 1 at percent 0.5 give 0.6, and a percent above 1 would go
    /// past alternativeAlpha.
    /// </summary>
    protected override void Apply(float percent) =>
        listener?.OnVisualIntensityAlphaChanged(this, float.Lerp(defaultAlpha, alternativeAlpha, percent));
}
