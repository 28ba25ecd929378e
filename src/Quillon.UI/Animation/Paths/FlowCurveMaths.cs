namespace Quillon.UI.Animation.Paths;

public static class FlowCurveMaths
{
    /// <summary>From start to end, on a curve that goes smoothly through all four points.</summary>
    public static Vector3 CatmullRom(Vector3 prev, Vector3 start, Vector3 end, Vector3 next, float t)
    {
        float t2 = t * t, t3 = t2 * t;
        return prev * (-0.5f * t + t2 - 0.5f * t3) + start * (1 - 2.5f * t2 + 1.5f * t3)
            + end * (0.5f * t + 2 * t2 - 1.5f * t3) + next * (0.5f * t3 - 0.5f * t2);
    }

    /// <summary>Drawn towards all points, through the first and the last. Uses up the points.</summary>
    public static Vector3 Bezier(Span<Vector3> points, float t)
    {
        for (var count = points.Length - 1; count > 0; count--)
            for (var i = 0; i < count; i++) points[i] = Vector3.Lerp(points[i], points[i + 1], t);
        return points[0];
    }
}
