namespace Kestrine.Play.Stage;

/// <summary>A smooth path from the first of some objects to the last. Those between only draw it towards them.</summary>
public sealed class BSpline
{
    /// <summary>An axis of an object.</summary>
    public enum Axis { Forward, Right, Up }

    const int Degree = 2;

    SceneObject[] controlPoints = [];
    Func<SceneObject, Vector3> forward = static point => point.Forward, up = static point => point.Up;

    /// <param name="controlPoints">Missing ones are left out.</param>
    /// <param name="forwardAxis">The axis of each point that looks along the path.</param>
    /// <param name="upAxis">The axis of each point that looks up.</param>
    public void Setup(SceneObject?[] controlPoints, Axis forwardAxis = Axis.Forward, Axis upAxis = Axis.Up)
    {
        this.controlPoints = [.. controlPoints.Where(point => point).OfType<SceneObject>()];
        forward = GetDirection(forwardAxis);
        up = GetDirection(upAxis);
    }

    static Func<SceneObject, Vector3> GetDirection(Axis axis) => axis switch
    {
        Axis.Forward => static point => point.Forward,
        Axis.Right => static point => point.Right,
        _ => static point => point.Up,
    };

    public (Vector3 Position, Quaternion Rotation) GetTransform(float t) => (GetPosition(t), GetRotation(t));

    /// <param name="t">From 0 to 1.</param>
    public Vector3 GetPosition(float t)
    {
        t = Math.Clamp(t, 0, 1);
        var count = controlPoints.Length;
        if (count <= Degree) return count == 0 ? default : Vector3.Lerp(controlPoints[0].Position, controlPoints[^1].Position, t);
        return Blend(t, static point => point.Position);
    }

    /// <summary>Turns from one object's rotation to the next, as smoothly as the path runs.</summary>
    public Quaternion GetRotation(float t)
    {
        t = Math.Clamp(t, 0, 1);
        var count = controlPoints.Length;
        if (count <= Degree)
            return count == 0 ? Quaternion.Identity : Quaternion.Lerp(controlPoints[0].Rotation, controlPoints[^1].Rotation, t);
        return Angles.Look(Blend(t, forward), Blend(t, up));
    }

    /// <summary>For this frame: the path in red, and where it looks in yellow.</summary>
    public void Draw()
    {
        var steps = controlPoints.Length < 2 ? 0 : controlPoints.Length * 10;
        for (var i = 1; i < steps; i++)
        {
            var place = GetPosition((float)i / steps);
            DebugLines.Add(GetPosition((i - 1f) / steps), place, new(1, 0, 0));
            if (i % 4 == 0)
                DebugLines.Add(
                    place, place + Vector3.Transform(Vector3.UnitZ, GetRotation((float)i / steps)) * 0.3f, new(1, 0.92f, 0.016f));
        }
    }

    Vector3 Blend(float t, Func<SceneObject, Vector3> valueOf)
    {
        // Stops just before the very end, which belongs to no stretch.
        var way = t * (Knot(controlPoints.Length + Degree) - 0.001f);
        return Blend(Degree, (int)way, way, valueOf);
    }

    Vector3 Blend(int level, int i, float way, Func<SceneObject, Vector3> valueOf)
    {
        if (level == 0) return valueOf(controlPoints[i]);
        float start = Knot(i + level), end = Knot(i + Degree + 1);
        return Vector3.Lerp(Blend(level - 1, i, way, valueOf), Blend(level - 1, i + 1, way, valueOf), (way - start) / (end - start));
    }

    /// <summary>Returns a knot of the spline. Knots are repeated at both ends, which ties the path to its outer points.</summary>
    int Knot(int i) => Math.Clamp(i - Degree, 0, controlPoints.Length - Degree);
}
