namespace Vantor.Animation;

public enum Ease : byte
{
    Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart,
    InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic,
    InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce,
    /// <summary>The progress follows a given curve.</summary>
    Custom,
}

public static class Easing
{
    /// <summary>
    /// Returns the eased progress: 0 at 0, and 1 at 1. In between, it may be outside this range. The overshoot is only used by InBack,
    /// OutBack and InOutBack.
    /// </summary>
    public static float Evaluate(this Ease ease, float t, float overshoot = 1.70158f)
    {
        if (ease is Ease.Linear or Ease.Custom) return t;
        if (t <= 0) return 0;
        if (t >= 1) return 1;
        // After Linear, the eases are in groups of three, such as InSine, OutSine and InOutSine. The formulas are for the first of them,
        // and the other two mirror it.
        var family = (ease - Ease.InSine) / 3;
        return ((ease - Ease.InSine) % 3) switch
        {
            0 => In(family, t, overshoot),
            1 => 1 - In(family, 1 - t, overshoot),
            _ when family == Back => Halves(family, t, overshoot * 1.525f),
            _ => Halves(family, t, overshoot),
        };
    }

    const int Back = 8;

    static float Halves(int family, float t, float overshoot) =>
        t < 0.5f ? In(family, t * 2, overshoot) / 2 : 1 - In(family, 2 - t * 2, overshoot) / 2;

    static float In(int family, float t, float overshoot) => family switch
    {
        0 => 1 - MathF.Cos(t * MathF.PI / 2),
        1 => t * t,
        2 => t * t * t,
        3 => t * t * t * t,
        4 => t * t * t * t * t,
        5 => t <= 0 ? 0 : MathF.Pow(2, 10 * (t - 1)),
        6 => 1 - MathF.Sqrt(1 - t * t),
        7 => t is <= 0 or >= 1 ? t : -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1.075f) * MathF.Tau / 0.3f),
        Back => t * t * ((overshoot + 1) * t - overshoot),
        _ => 1 - Bounce(1 - t),
    };

    static float Bounce(float t)
    {
        const float height = 7.5625f, step = 1 / 2.75f;
        if (t < step) return Parabola(t);
        if (t < 2 * step) return Parabola(t - 1.5f * step) + 0.75f;
        if (t < 2.5f * step) return Parabola(t - 2.25f * step) + 0.9375f;
        return Parabola(t - 2.625f * step) + 0.984375f;

        static float Parabola(float x) => height * x * x;
    }
}
