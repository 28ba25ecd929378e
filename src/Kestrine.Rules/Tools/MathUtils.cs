namespace Kestrine.Rules.Tools;

/// <summary>Calculations with the same results on device and server. The precision of each operation must stay.</summary>
public static class MathUtils
{
    public const double Epsilon = double.Epsilon;
    public const float InchesToCentimetres = 2.54f, CentimetersToInches = 0.393701f;

    public static float Clamp(float value, float min, float max) => value < min ? min : value > max ? max : value;

    public static float GetValueOrDefault(float? v) => v ?? 0;

    public static double GetFloatTo2dp(float f) => Math.Round((double)f, 2);

    public static bool Approximately(float a, float b) =>
        MathF.Abs(b - a) < Math.Max(1e-6f * Math.Max(MathF.Abs(a), MathF.Abs(b)), 8 * Epsilon);

    public static bool Approximately(float a, float b, double epsilon) => MathF.Abs(b - a) < epsilon;

    /// <summary>Maps t from the range x to y onto the range a to b. Results are clamped to a and b. x may be greater than y.</summary>
    public static float Interpclamp(float a, float b, float t, float x, float y) =>
        GetEnd(a, b, t, x, y) ?? (b - a) * ((t - x) / (y - x)) + a;

    public static double Interpclamp(double a, double b, double t, double x, double y) =>
        GetEnd(a, b, t, x, y) ?? (b - a) * (((float)t - x) / (y - x)) + a;

    public static float Interpclamp(float a, float b, DateTime t, DateTime x, DateTime y) =>
        GetEnd(a, b, t, x, y) ?? (float)((t - x).TotalSeconds / (y - x).TotalSeconds * (b - a)) + a;

    /// <summary>Maps t from the range x to y onto the dates from a to b, in whole seconds after a.</summary>
    public static DateTime Interpclamp(DateTime a, DateTime b, float t, float x, float y) =>
        GetEnd(a, b, t, x, y) ?? a.AddSeconds(MorvicMath.RoundToInt((float)((b - a).TotalSeconds * ((t - x) / (y - x)))));

    /// <summary>Interpolates between three points: x maps to a, y to b, z to c.</summary>
    public static float Interpclamp(float a, float b, float c, float t, float x, float y, float z) =>
        t <= y == z > y ? Interpclamp(a, b, t, x, y) : Interpclamp(b, c, t, y, z);

    /// <summary>Interpolates between four points: w maps to a, x to b, y to c, z to d.</summary>
    public static float Interpclamp(float a, float b, float c, float d, float t, float w, float x, float y, float z)
    {
        var isNearA = z > w ? t <= x : t >= y;
        return isNearA ? Interpclamp(a, b, c, t, w, x, y) : Interpclamp(b, c, d, t, x, y, z);
    }

    /// <summary>Returns a or b if t lies beyond x or y, and null while it lies between them.</summary>
    static TValue? GetEnd<TValue, T>(TValue a, TValue b, T t, T x, T y) where TValue : struct where T : IComparable<T>
    {
        var direction = x.CompareTo(y);
        if (direction == 0) return a;
        var toX = t.CompareTo(x);
        var toY = t.CompareTo(y);
        if (toX < 0 && toY < 0) return direction < 0 ? a : b;
        if (toX > 0 && toY > 0) return direction > 0 ? a : b;
        return null;
    }
}
