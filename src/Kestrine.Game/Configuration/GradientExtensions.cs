using Vantor.Animation;
using GradientMode = Kestrine.Model.Cosmetics.GradientMode;

namespace Kestrine.Game.Configuration;

/// <summary>Converts and blends colour gradients. Surplus keys are removed, since the engine limits their number.</summary>
public static class GradientExtensions
{
    public const int MAX_GRADIENT_KEYS = GradientTO.MAX_GRADIENT_KEYS;

    public static Gradient CreateBlendGradient(Color color1, Color color2) => new(
        [new(color1.WithAlpha(1), 0), new(color2.WithAlpha(1), 1)],
        [new(color1.A, 0), new(color2.A, 1)]);

    public static Gradient ToGradient(this GradientTO gradient, bool reverseGradient = false)
    {
        float Time(float time) => reverseGradient ? 1 - time : time;
        return new(
            [.. Fit(gradient.ColorKeys)
                .Select(key => new ColorKey(GradientStringExtensions.GetColorFromHexString(key.Color), Time(key.Time)))],
            [.. Fit(gradient.AlphaKeys).Select(key => new AlphaKey(key.Alpha, Time(key.Time)))])
        { Fixed = gradient.Mode != GradientMode.Blend };
    }

    public static Gradient ToGradient(this CompactGradientTO? gradient, bool reverseGradient = false)
    {
        float Time(float time) => reverseGradient ? 1 - time : time;
        return gradient is null ? new() : new(
            [.. Fit(gradient.colorKeys).Select(key => new ColorKey(ColourUtils.ToColour(key.color), Time(key.time)))],
            [.. Fit(gradient.alphaKeys).Select(key => new AlphaKey(key.alpha, Time(key.time)))])
        { Fixed = gradient.mode != GradientMode.Blend };
    }

    /// <summary>Returns a gradient of the same brightness, in the hue of another colour.</summary>
    public static Gradient? TintGradient(this Gradient? gradient, Color tint)
    {
        if (gradient is null) return null;
        static float Brightness(Color colour) => Math.Max(colour.R, Math.Max(colour.G, colour.B));
        var brightest = Brightness(tint) is > 0 and var most ? new Color(tint.R / most, tint.G / most, tint.B / most) : Color.White;
        return new([.. gradient.ColorKeys.Select(key => new ColorKey(Shade(Brightness(key.Color)), key.Time))], [.. gradient.AlphaKeys]);

        // Not clamped, since colours that glow are brighter than 1.
        Color Shade(float value) => new(brightest.R * value, brightest.G * value, brightest.B * value);
    }

    public static CompactGradientTO ToCompactGradientTO(this Gradient? gradient) => gradient is null ? new() : new()
    {
        mode = gradient.Fixed ? GradientMode.Fixed : GradientMode.Blend,
        alphaKeys = [.. gradient.AlphaKeys.Select(key => new CompactGradientAlphaKeyTO { alpha = key.Alpha, time = key.Time })],
        colorKeys = [.. gradient.ColorKeys.Select(
            key => new CompactGradientColorKeyTO { color = ColourUtils.ToInt(key.Color), time = key.Time })],
    };

    public static GradientTO ToTO(this Gradient? gradient) => gradient is null ? new() : new()
    {
        Mode = gradient.Fixed ? GradientMode.Fixed : GradientMode.Blend,
        AlphaKeys = [.. gradient.AlphaKeys.Select(key => new GradientAlphaKeyTO { Alpha = key.Alpha, Time = key.Time })],
        ColorKeys = [.. gradient.ColorKeys.Select(
            key => new GradientColorKeyTO { Color = GradientStringExtensions.GetHexFromColor(key.Color), Time = key.Time })],
    };

    public static bool EqualsCompactGradient(this CompactGradientTO? a, CompactGradientTO? b) =>
        a != null && b != null && a.mode == b.mode
        && a.alphaKeys.Select(static key => (key.alpha, key.time)).SequenceEqual(b.alphaKeys.Select(static key => (key.alpha, key.time)))
        && a.colorKeys.Select(static key => (key.color, key.time)).SequenceEqual(b.colorKeys.Select(static key => (key.color, key.time)));

    /// <summary>Returns whether two gradients have the same keys. Their mode is ignored.</summary>
    public static bool Compare(GradientTO a, GradientTO b) =>
        a.AlphaKeys.Select(static key => (key.Alpha, key.Time)).SequenceEqual(b.AlphaKeys.Select(static key => (key.Alpha, key.Time)))
        && a.ColorKeys.Select(static key => (key.Color, key.Time)).SequenceEqual(b.ColorKeys.Select(static key => (key.Color, key.Time)));

    /// <summary>
    /// Interpolates between two gradients. The result has the keys of both, so that it looks exactly like the second one if t is 1.
    /// </summary>
    public static Gradient Lerp(Gradient a, Gradient b, float t)
    {
        Color At(float time) => Color.Lerp(a.Evaluate(time), b.Evaluate(time), t);
        var colorTimes = a.ColorKeys.Select(key => key.Time).Union(b.ColorKeys.Select(key => key.Time)).Order().ToArray();
        var alphaTimes = a.AlphaKeys.Select(key => key.Time).Union(b.AlphaKeys.Select(key => key.Time)).Order().ToArray();
        return new(
            [.. Fit(colorTimes).Select(time => new ColorKey(At(time), time))],
            [.. Fit(alphaTimes).Select(time => new AlphaKey(At(time).A, time))]);
    }

    /// <summary>Animates from one gradient to another. Ends with the second gradient itself, since a blend has the keys of both.</summary>
    public static Tween Blend(Gradient from, Gradient to, float duration, Action<Gradient> show) =>
        Tweens.To(static () => 0f, along => show(along < 1 ? Lerp(from, to, along) : to), 1, duration).SetEase(Ease.Linear);

    /// <summary>Removes surplus keys, but never the last one, which ends the gradient.</summary>
    static IEnumerable<T> Fit<T>(T[] keys) => keys.Length <= MAX_GRADIENT_KEYS ? keys : keys.Take(MAX_GRADIENT_KEYS - 1).Append(keys[^1]);
}
