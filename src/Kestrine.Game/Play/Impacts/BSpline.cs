namespace Kestrine.Game.Play.Impacts;

/// <summary>A smooth path from the first of some objects to the last. Those between only draw it towards them.</summary>
public sealed class BSpline(params SceneObject[] controlPoints)
{
    const int Degree = 2;

    /// <param name="t">From 0 to 1.</param>
    public Vector3 GetPosition(float t)
    {
        t = Math.Clamp(t, 0, 1);
        int count = controlPoints.Length;
        if (count <= Degree) return count == 0 ? default : Vector3.Lerp(controlPoints[0].Position, controlPoints[^1].Position, t);
        // The very end belongs to no stretch.
        float way = t * (Knot(count + Degree) - 0.001f);
        return Blend(Degree, (int)way, way);
    }

    Vector3 Blend(int level, int i, float way)
    {
        if (level == 0) return controlPoints[i].Position;
        float start = Knot(i + level), end = Knot(i + Degree + 1);
        return Vector3.Lerp(Blend(level - 1, i, way), Blend(level - 1, i + 1, way), (way - start) / (end - start));
    }

    /// <summary>Repeated at both ends, which ties the path to its outer points.</summary>
    int Knot(int i) => Math.Clamp(i - Degree, 0, controlPoints.Length - Degree);
}
