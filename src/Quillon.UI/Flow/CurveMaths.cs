namespace Quillon.UI.Flow;

public static class CurveMaths
{
    public static Vector3 Bezier(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t)
    {
        var u = 1 - t;
        return u * u * u * p0 + 3 * u * u * t * p1 + 3 * u * t * t * p2 + t * t * t * p3;
    }

    public static Vector3 Bezier(Vector3 p0, Vector3 p1, Vector3 p2, float t)
    {
        var u = 1 - t;
        return u * u * p0 + 2 * u * t * p1 + t * t * p2;
    }

    /// <summary>
    /// Returns a point between the start (t = 0) and the end (t = 1), on a curve that also passes through the previous and the next point.
    /// </summary>
    public static Vector3 CatmullRom(Vector3 prev, Vector3 start, Vector3 end, Vector3 next, float t)
    {
        var t2 = t * t;
        var t3 = t * t * t;
        return (prev * (-t3 + 2 * t2 - t) + start * (3 * t3 - 5 * t2 + 2) + end * (-3 * t3 + 4 * t2 + t) + next * (t3 - t2)) / 2;
    }

    /// <summary>Returns a curve through all positions, with this many points from each to the next.</summary>
    public static Vector3[] CatmullRom(IReadOnlyList<Vector3> positions, int interval, bool closeLoop)
    {
        var spans = positions.Count - (closeLoop ? 0 : 1);
        var curve = new Vector3[interval * spans + 1];
        for (var i = 0; i < curve.Length - 1; i++)
        {
            var span = i / interval;
            curve[i] = CatmullRom(At(span - 1), At(span), At(span + 1), At(span + 2), (float)(i % interval) / interval);
        }
        curve[^1] = At(spans);
        return curve;

        Vector3 At(int i) => positions[closeLoop ? (i + positions.Count) % positions.Count : Math.Clamp(i, 0, positions.Count - 1)];
    }

    public static Vector3[] CatmullRom(int interval, bool closeLoop, params Vector3[] positions) =>
        CatmullRom(positions, interval, closeLoop);

    /// <summary>
    /// Writes the points of a curve into an existing array. The curve passes through <paramref name="stride"/> positions, beginning with
    /// the one at <paramref name="offset"/>. Each section between two positions has <paramref name="interval"/> points, which include
    /// both positions.
    /// </summary>
    public static void CatmullRom(
        IReadOnlyList<Vector3> positions, int offset, int stride, Vector3[] results, int resultsOffset, int interval)
    {
        for (var i = 0; i < stride - 1; i++)
        {
            for (var k = 0; k < interval; k++)
                results[resultsOffset + i * interval + k] = CatmullRom(
                    positions[offset + Math.Max(i - 1, 0)], positions[offset + i], positions[offset + i + 1],
                    positions[offset + Math.Min(i + 2, stride - 1)], interval > 1 ? (float)k / (interval - 1) : 0);
        }
    }
}
