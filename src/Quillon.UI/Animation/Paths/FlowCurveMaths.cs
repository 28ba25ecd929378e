namespace Quillon.UI.Animation.Paths;

/// <summary>A Bézier curve with any number of points, which <see cref="Flow.CurveMaths"/> doesn't offer.</summary>
public static class FlowCurveMaths
{
    /// <summary>Returns a point on the Bézier curve from the first control point (t = 0) to the last (t = 1).</summary>
    public static Vector3 Bezier(IReadOnlyList<Vector3> controlPoints, float t)
    {
        if (t is < 0 or > 1) throw new ArgumentException("value can only range from 0 to 1", nameof(t));
        if (controlPoints.Count == 0) throw new ArgumentException("doesn't contain any points", nameof(controlPoints));
        return BezierInPlace([.. controlPoints], t);
    }

    /// <summary>
    /// Like <see cref="Bezier"/>, but overwrites the control points, and accepts t outside 0 to 1, for eases that overshoot.
    /// </summary>
    internal static Vector3 BezierInPlace(Span<Vector3> points, float t)
    {
        for (var count = points.Length - 1; count > 0; count--)
            for (var i = 0; i < count; i++) points[i] = Vector3.Lerp(points[i], points[i + 1], t);
        return points[0];
    }
}
