using Vantor.Animation;
using GradientMode = Kestrine.Model.Cosmetics.GradientMode;

namespace Kestrine.Game.Configuration;

/// <summary>Makes engine values of configured ones. Each call makes a new one: keep what is used every frame.</summary>
public static class EngineConversions
{
    const int MostGradientKeys = 8;

    public static Curve ToCurve(this AnimationCurveTO curve) =>
        new([.. curve.keyFrames.Select(key => new CurveKey(key.time, key.value, key.inTangent, key.outTangent))])
        {
            Before = (CurveWrap)curve.preWrapMode,
            After = (CurveWrap)curve.postWrapMode,
        };

    /// <param name="reverseGradient">Mirrors it.</param>
    public static Gradient ToGradient(this GradientTO gradient, bool reverseGradient = false)
    {
        float Time(float time) => reverseGradient ? 1 - time : time;
        return new(
            [.. Fit(gradient.ColorKeys).Select(key => new ColorKey(Color.TryParse(key.Color, out var colour) ? colour : Color.White, Time(key.Time)))],
            [.. Fit(gradient.AlphaKeys).Select(key => new AlphaKey(key.Alpha, Time(key.Time)))])
        { Fixed = gradient.Mode == GradientMode.Fixed };
    }

    public static Gradient ToGradient(this CompactGradientTO gradient) => new(
        [.. Fit(gradient.colorKeys).Select(key => new ColorKey(ColourUtils.ToColour(key.color), key.time))],
        [.. Fit(gradient.alphaKeys).Select(key => new AlphaKey(key.alpha, key.time))])
    { Fixed = gradient.mode == GradientMode.Fixed };

    public static Vector2 ToVector2(this Vec2 vector) => new(vector.x, vector.y);

    public static Vector3 ToVector3(this Vec3 vector) => new(vector.x, vector.y, vector.z);

    public static Quaternion ToQuaternion(this Quat rotation) => new(rotation.x, rotation.y, rotation.z, rotation.w);

    /// <summary>An engine gradient has room for eight keys; of more, the last one must survive, since it ends the gradient.</summary>
    static IEnumerable<T> Fit<T>(T[] keys) => keys.Length <= MostGradientKeys ? keys : keys.Take(MostGradientKeys - 1).Append(keys[^1]);
}
