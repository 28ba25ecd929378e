/*
 * Finds the segment of the thresholds that holds t, then blends the two values at its ends. Values
 * need at least as many entries as thresholds, and thresholds must not be empty.
 */
namespace Kestrine.Game.UI.Looks;

/// <summary>Blends between points at given thresholds, and holds the outer ones beyond. Thresholds rise or fall.</summary>
public static class PiecewiseLinear
{
    public static float Interpclamp(float t, ReadOnlySpan<float> values, ReadOnlySpan<float> thresholds)
    {
        var (from, to, fraction) = Locate(t, thresholds);
        return float.Lerp(values[from], values[to], fraction);
    }

    public static Vector3 Interpclamp(float t, ReadOnlySpan<Vector3> values, ReadOnlySpan<float> thresholds)
    {
        var (from, to, fraction) = Locate(t, thresholds);
        return Vector3.Lerp(values[from], values[to], fraction);
    }

    static (int From, int To, float Fraction) Locate(float t, ReadOnlySpan<float> thresholds)
    {
        var direction = thresholds[^1] < thresholds[0] ? -1 : 1;
        for (var i = 1; i < thresholds.Length; i++)
        {
            // The last segment is never skipped, so a t beyond it is clamped to its end. For 0,
            // 10, 20 and t 15, this gives segment 1 to 2 at 0.5.
            if (i < thresholds.Length - 1 && (t - thresholds[i]) * direction > 0) continue;
            // Negative for falling thresholds, as is the numerator, so the fraction still runs
            // from 0 to 1.
            var way = thresholds[i] - thresholds[i - 1];
            return (i - 1, i, way == 0 ? 0 : Math.Clamp((t - thresholds[i - 1]) / way, 0, 1));
        }
        return (0, 0, 0);
    }
}
