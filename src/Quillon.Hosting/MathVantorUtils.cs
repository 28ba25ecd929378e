using System.Numerics;

namespace Quillon.Hosting;

/// <summary>Statistics of measured values (0 if there are none), and interpolation between points.</summary>
public static class MathVantorUtils
{
    public static float Average(IEnumerable<float>? values) => values?.DefaultIfEmpty().Average() ?? 0;

    public static float StandardDeviation(IEnumerable<float>? values)
    {
        float[] all = [.. values ?? []];
        var mean = Average(all);
        return MathF.Sqrt(Average(all.Select(value => (value - mean) * (value - mean))));
    }

    public static float Median(IReadOnlyList<float>? listSorted) =>
        listSorted is not { Count: > 0 } ? 0 : (listSorted[(listSorted.Count - 1) / 2] + listSorted[listSorted.Count / 2]) * 0.5f;

    public static float MedianUnsorted(IEnumerable<float>? unsortedList) => Median([.. (unsortedList ?? []).Order()]);

    /// <summary>
    /// Returns the dot product, limited to -1 to 1. Rounding errors could exceed that range, and an arc cosine would then be NaN.
    /// </summary>
    public static float SafeDot(Vector3 a, Vector3 b) => Math.Clamp(Vector3.Dot(a, b), -1, 1);

    /// <summary>
    /// Interpolates from a to b while t goes from x to y. The result stays at a or b outside that range. x may be larger than y.
    /// </summary>
    public static Vector3 Interpclamp(Vector3 a, Vector3 b, float t, float x, float y) =>
        Vector3.Lerp(a, b, x == y ? 0 : Math.Clamp((t - x) / (y - x), 0, 1));

    /// <summary>Interpolates from a through b to c while t goes from x through y to z.</summary>
    public static Vector3 Interpclamp(Vector3 a, Vector3 b, Vector3 c, float t, float x, float y, float z) =>
        t <= y == y < z ? Interpclamp(a, b, t, x, y) : Interpclamp(b, c, t, y, z);

    /// <summary>Interpolates from a through b and c to d while t goes from w through x and y to z.</summary>
    public static Vector3 Interpclamp(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t, float w, float x, float y, float z)
    {
        var isBeforeB = w < z ? t <= x : t >= x;
        return isBeforeB ? Interpclamp(a, b, t, w, x) : Interpclamp(b, c, d, t, x, y, z);
    }

    public static Vector2 Interpclamp(Vector2 a, Vector2 b, float t, float x, float y) => Flat(Interpclamp(Deep(a), Deep(b), t, x, y));

    public static Vector2 Interpclamp(Vector2 a, Vector2 b, Vector2 c, float t, float x, float y, float z) =>
        Flat(Interpclamp(Deep(a), Deep(b), Deep(c), t, x, y, z));

    public static Vector2 Interpclamp(Vector2 a, Vector2 b, Vector2 c, Vector2 d, float t, float w, float x, float y, float z) =>
        Flat(Interpclamp(Deep(a), Deep(b), Deep(c), Deep(d), t, w, x, y, z));

    static Vector3 Deep(Vector2 v) => new(v, 0);
    static Vector2 Flat(Vector3 v) => new(v.X, v.Y);
}
