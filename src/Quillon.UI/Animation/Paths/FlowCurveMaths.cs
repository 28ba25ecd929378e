namespace Quillon.UI.Animation.Paths;

/// <summary>A curve that <see cref="Flow.CurveMaths"/> hasn't got.</summary>
public static class FlowCurveMaths
{
    /// <summary>Drawn towards all points, through the first and the last. Uses up the points.</summary>
    public static Vector3 Bezier(Span<Vector3> points, float t)
    {
        for (var count = points.Length - 1; count > 0; count--)
            for (var i = 0; i < count; i++) points[i] = Vector3.Lerp(points[i], points[i + 1], t);
        return points[0];
    }
}
