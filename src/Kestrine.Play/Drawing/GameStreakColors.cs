/*
 * Bundles the colours that follow the streak, so that they can be blended, compared and passed to
 * listeners as one value. GameStreakColorController blends two of these sets during a fade and
 * uses IsEqualTo to decide whether a new fade is needed. A new field must be added to both
 * methods, or it would keep its default value in each blend and its changes would start no fade.
 */
namespace Kestrine.Play.Drawing;

/// <summary>The colours of everything that depends on the streak.</summary>
public struct GameStreakColors
{
    public Color baseColor, glowColor, perfectBarColor, perfectBarTextColor, vfxColor, whizzbangColor, speakerConeColor,
        scoreColor, uiStageColor;
    /// <summary>Whether the perfect bar is drawn with inverted colours.</summary>
    public bool inverted;

    public static GameStreakColors CreateFromStreakColorData(StreakColorData data) => data.Colors;

    /// <summary>
    /// A flag can't be blended, so inverted switches to the target's value as soon as the fraction
    /// exceeds 0. At 0.01 the colours are still close to the start, but the inversion is already
    /// that of the end.
    /// </summary>
    public static GameStreakColors BlendGameStreakColors(in GameStreakColors start, in GameStreakColors end, float fraction) => new()
    {
        baseColor = Blend(start.baseColor, end.baseColor, fraction),
        glowColor = Blend(start.glowColor, end.glowColor, fraction),
        perfectBarColor = Blend(start.perfectBarColor, end.perfectBarColor, fraction),
        perfectBarTextColor = Blend(start.perfectBarTextColor, end.perfectBarTextColor, fraction),
        vfxColor = Blend(start.vfxColor, end.vfxColor, fraction),
        whizzbangColor = Blend(start.whizzbangColor, end.whizzbangColor, fraction),
        speakerConeColor = Blend(start.speakerConeColor, end.speakerConeColor, fraction),
        scoreColor = Blend(start.scoreColor, end.scoreColor, fraction),
        uiStageColor = Blend(start.uiStageColor, end.uiStageColor, fraction),
        inverted = fraction > 0 ? end.inverted : start.inverted,
    };

    /// <summary>
    /// Each component, including alpha, is interpolated linearly: 0.2 and 0.6 at a fraction of 0.5
    /// give 0.4.
    /// </summary>
    public static Color Blend(Color start, Color end, float fraction) => (Color)Vector4.Lerp(start, end, fraction);

    public readonly bool IsEqualTo(in GameStreakColors other) => inverted == other.inverted
        && AreEqual(baseColor, other.baseColor) && AreEqual(glowColor, other.glowColor) && AreEqual(perfectBarColor, other.perfectBarColor)
        && AreEqual(perfectBarTextColor, other.perfectBarTextColor) && AreEqual(vfxColor, other.vfxColor)
        && AreEqual(whizzbangColor, other.whizzbangColor) && AreEqual(speakerConeColor, other.speakerConeColor)
        && AreEqual(scoreColor, other.scoreColor) && AreEqual(uiStageColor, other.uiStageColor);

    /// <summary>
    /// The limit applies to the squared distance, so colours count as equal if they are less than
    /// 0.00001 apart. This hides rounding errors, while a step of 1/255 in one channel still counts
    /// as a change.
    /// </summary>
    static bool AreEqual(Color a, Color b) => ((Vector4)a - b).LengthSquared() < 1e-10f;
}

public interface IGameStreakColorsChangeListener
{
    /// <summary>
    /// Called for each step of a fade, so implementations should be cheap.
    /// </summary>
    void GameStreakColorsChanged(GameStreakColors colors);
}
