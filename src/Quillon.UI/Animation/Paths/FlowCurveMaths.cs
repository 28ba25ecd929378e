namespace Quillon.UI.Animation.Paths;

/// <summary>A curve that <see cref="Flow.CurveMaths"/> hasn't got.</summary>
public static class FlowCurveMaths
{
    /// <summary>Drawn towards all points, through the first (0) and the last (1).</summary>
    public static Vector3 Bezier(IReadOnlyList<Vector3> controlPoints, float t)
    {
        if (t is < 0 or > 1) throw new ArgumentException("value can only range from 0 to 1", nameof(t));
        if (controlPoints.Count == 0) throw new ArgumentException("doesn't contain any points", nameof(controlPoints));
        return BezierInPlace([.. controlPoints], t);
    }

    /// <summary>Uses up the points, and goes on beyond both ends, as eases that overshoot need it.</summary>
    internal static Vector3 BezierInPlace(Span<Vector3> points, float t)
    {
        for (var count = points.Length - 1; count > 0; count--)
            for (var i = 0; i < count; i++) points[i] = Vector3.Lerp(points[i], points[i + 1], t);
        return points[0];
    }
}
