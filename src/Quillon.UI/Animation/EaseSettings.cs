using System.Globalization;
using Vantor.Templates;

namespace Quillon.UI.Animation;

/// <summary>
/// An ease or a curve. Several animations can share a curve from the <see cref="CurveStore"/>. In templates, an ease is written
/// "OutBack", a curve "curve 0,0 0.6,1.1 1,1", and a shared curve "curve 3".
/// </summary>
public sealed class EaseSettings
{
    static bool attemptedToFindCustomCurveStore;
    static CurveStore? customCurveStore;

    [Authored] public Ease Ease = Ease.InOutQuad;
    [Authored] public Curve? Curve;
    /// <summary>The id of a curve in the curve store. 0 if <see cref="Curve"/> is used.</summary>
    [Authored] public int CustomCurveId;

    Curve? cachedCustomStoreCurve;

    static EaseSettings()
    {
        TemplateValues.Register(Parse);
        Engine.Resetting += static () =>
        {
            attemptedToFindCustomCurveStore = false;
            customCurveStore = null;
        };
    }

    public EaseSettings() { }

    public EaseSettings(int customCurveId)
    {
        Ease = Ease.Custom;
        CustomCurveId = customCurveId;
    }

    public EaseSettings(Curve curve)
    {
        Ease = Ease.Custom;
        Curve = curve;
    }

    public EaseSettings(Ease ease) => Ease = ease;

    public Curve? GetCachedCustomStoreCurve() => cachedCustomStoreCurve ??= GetCustomCurveSetting(CustomCurveId)?.Curve;

    public static CurveStore? GetCustomCurveStore()
    {
        if (attemptedToFindCustomCurveStore) return customCurveStore;
        attemptedToFindCustomCurveStore = true;
        // This checks whether the store exists, since loading a missing one would log a warning. Games without shared curves have none.
        return customCurveStore = Assets.Has<CurveStore>("CurveStore") ? Assets.Load<CurveStore>("CurveStore") : null;
    }

    public static CurveStore.CurveSetting? GetCustomCurveSetting(int customCurveId)
    {
        var store = GetCustomCurveStore();
        return store != null ? store[customCurveId] : null;
    }

    static EaseSettings Parse(string text)
    {
        if (!text.StartsWith("curve "))
            return Enum.TryParse<Ease>(text, ignoreCase: true, out var ease) && !char.IsDigit(text[0]) ? new(ease)
                : throw new FormatException($"\"{text}\" is no ease; there are {string.Join(", ", Enum.GetNames<Ease>())}, and curves.");
        var curve = text["curve ".Length..];
        return int.TryParse(curve, CultureInfo.InvariantCulture, out var id) ? new(id) : new(Curve.Parse(curve));
    }
}
