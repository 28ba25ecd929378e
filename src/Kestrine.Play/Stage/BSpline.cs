namespace Kestrine.Play.Stage;

/// <summary>A smooth path from the first of several objects to the last. It only passes near the objects in between.</summary>
public sealed class BSpline
{
    public enum Axis { Forward, Right, Up }

    const int Degree = 2;

    SceneObject[] controlPoints = [];
    Func<SceneObject, Vector3> forward = static point => point.Forward, up = static point => point.Up;

    /// <param name="controlPoints">The objects that determine the path. Missing ones are skipped.</param>
    /// <param name="forwardAxis">The axis of these objects that points along the path.</param>
    /// <param name="upAxis">The axis of these objects that points up.</param>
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

    /// <param name="t">The position on the path, from 0 to 1.</param>
    public Vector3 GetPosition(float t)
    {
        t = Math.Clamp(t, 0, 1);
        var count = controlPoints.Length;
        if (count <= Degree) return count == 0 ? default : Vector3.Lerp(controlPoints[0].Position, controlPoints[^1].Position, t);
        return Blend(t, static point => point.Position);
    }

    /// <summary>Returns the rotation at a position of the path. It changes smoothly from one object's rotation to the next.</summary>
    public Quaternion GetRotation(float t)
    {
        t = Math.Clamp(t, 0, 1);
        var count = controlPoints.Length;
        if (count <= Degree)
            return count == 0 ? Quaternion.Identity : Quaternion.Lerp(controlPoints[0].Rotation, controlPoints[^1].Rotation, t);
        return Angles.Look(Blend(t, forward), Blend(t, up));
    }

    /// <summary>Draws the path in red and its directions in yellow, for a single frame.</summary>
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
        // This stops just before the end of the path, since the end itself belongs to no segment.
        var way = t * (Knot(controlPoints.Length + Degree) - 0.001f);
        return Blend(Degree, (int)way, way, valueOf);
    }

    Vector3 Blend(int level, int i, float way, Func<SceneObject, Vector3> valueOf)
    {
        if (level == 0) return valueOf(controlPoints[i]);
        float start = Knot(i + level), end = Knot(i + Degree + 1);
        return Vector3.Lerp(Blend(level - 1, i, way, valueOf), Blend(level - 1, i + 1, way, valueOf), (way - start) / (end - start));
    }

    /// <summary>
    /// Returns a knot of the spline. The first and last knots are repeated, so that the path begins exactly at the first control point and
    /// ends exactly at the last.
    /// </summary>
    int Knot(int i) => Math.Clamp(i - Degree, 0, controlPoints.Length - Degree);
}
