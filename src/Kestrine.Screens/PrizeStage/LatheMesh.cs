namespace Kestrine.Screens.PrizeStage;

/// <summary>
/// A mesh made by rotating a profile about the y axis, either completely or as a slice around +z. If <see cref="stretch"/> is set, the
/// profile runs around a rectangle instead, so that the mesh is a box with round corners.
/// </summary>
public sealed class LatheMesh : Component
{
    /// <summary>A segment of the profile, with the surface's normals at both ends.</summary>
    readonly record struct Band(Vector2 From, Vector2 To, Vector2 FromOut, Vector2 ToOut);

    /// <summary>The largest distance between a flat side of the mesh and the ideal round shape.</summary>
    const float MaxDeviation = 0.002f;
    const int StepsPerRounding = 5;

    [Authored] MeshRenderer meshRenderer = null!;
    /// <summary>
    /// The points of the profile: X is the distance from the axis, Y the height. They run clockwise, with the axis on the left. If
    /// <see cref="degrees"/> is less than 360, the profile must be convex.
    /// </summary>
    [Authored] Vector2[] profile = [];
    /// <summary>The profile's corners are rounded, beginning this far before a corner and ending this far after it.</summary>
    [Authored] float rounding = 0;
    [Authored] float degrees = 360;
    /// <summary>
    /// The width that is cut off both sides of the mesh if it is a slice. So the gap between neighbouring slices is equally wide
    /// everywhere.
    /// </summary>
    [Authored] float gap = 0;
    /// <summary>
    /// If set, the mesh is a box: the profile runs around a rectangle with half this width and half this depth. Where the profile begins or
    /// ends on the axis, that rectangle closes the mesh, and shows the texture once.
    /// </summary>
    [Authored] Vector2 stretch;

    bool IsBox => stretch != default;

    /// <summary>Creates the mesh once, for the template. All copies share this mesh.</summary>
    protected override void OnValidate()
    {
        Mesh mesh = new();
        var along = 0f;
        foreach (var band in Round())
        {
            var length = (band.To - band.From).Length();
            AddBand(mesh, band, along, along + length);
            along += length;
        }

        if (IsBox)
        {
            if (profile[0].X == 0) AddEnd(mesh, profile[0].Y, 1);
            if (profile.Length > 1 && profile[^1].X == 0) AddEnd(mesh, profile[^1].Y, -1);
        }
        else if (degrees < 360)
        {
            AddSide(mesh, -1);
            AddSide(mesh, 1);
        }

        mesh.Apply();
        meshRenderer.SharedMesh = mesh;
    }

    IEnumerable<Band> Round()
    {
        for (var i = 0; i + 1 < profile.Length; i++)
        {
            Vector2 from = profile[i], to = profile[i + 1], way = Vector2.Normalize(to - from), facing = new(-way.Y, way.X);
            if (i > 0) from += way * RoundingAt(i);
            if (i + 2 == profile.Length)
            {
                yield return new(from, to, facing, facing);
                yield break;
            }

            var end = to - way * RoundingAt(i + 1);
            yield return new(from, end, facing, facing);
            if (rounding == 0) continue;

            Vector2 nextWay = Vector2.Normalize(profile[i + 2] - to), nextFacing = new(-nextWay.Y, nextWay.X);
            var next = to + nextWay * RoundingAt(i + 1);
            (Vector2 Place, Vector2 Out) last = (end, facing);
            for (var step = 1; step <= StepsPerRounding; step++)
            {
                var t = (float)step / StepsPerRounding;
                var place = Vector2.Lerp(Vector2.Lerp(end, to, t), Vector2.Lerp(to, next, t), t);
                (Vector2 Place, Vector2 Out) at = (place, Vector2.Normalize(Vector2.Lerp(facing, nextFacing, t)));
                yield return new(last.Place, at.Place, last.Out, at.Out);
                last = at;
            }
        }
    }

    /// <summary>
    /// Returns how far a corner is rounded. This is less than <see cref="rounding"/> if a side next to the corner is short.
    /// </summary>
    float RoundingAt(int corner)
    {
        var before = (profile[corner] - profile[corner - 1]).Length() / (corner == 1 ? 1 : 2);
        var after = (profile[corner + 1] - profile[corner]).Length() / (corner == profile.Length - 2 ? 1 : 2);
        return Math.Min(rounding, Math.Min(before, after));
    }

    /// <summary>
    /// Returns the steps in which the profile is rotated. <c>Along</c> runs from -1 to 1, and 0 is the direction +z. <c>Corner</c> is the
    /// point around which the profile is rotated: a corner of the rectangle or, for a round mesh, the origin.
    /// </summary>
    IEnumerable<(float Along, Vector3 Corner)> GetRotationSteps()
    {
        var radius = Math.Max(profile.Max(static point => point.X), MaxDeviation);
        var steps = Math.Max(1, (int)MathF.Ceiling(degrees / 360 * MathF.PI / MathF.Acos(1 - MaxDeviation / radius)));
        if (!IsBox)
        {
            for (var i = 0; i <= steps; i++) yield return (2f * i / steps - 1, default);
            yield break;
        }
        steps = Math.Max(1, steps / 4);
        for (var quarter = 0; quarter < 4; quarter++)
        {
            Vector3 corner = new(quarter < 2 ? -stretch.X : stretch.X, 0, quarter is 1 or 2 ? stretch.Y : -stretch.Y);
            for (var i = 0; i <= steps; i++) yield return (-1 + (quarter + (float)i / steps) / 2, corner);
        }
        yield return (-1, new(-stretch.X, 0, -stretch.Y));
    }

    Vector3 Place(Vector2 point, float along)
    {
        var half = degrees / 360 * MathF.PI;
        if (degrees < 360 && point.X > gap) half -= MathF.Asin(gap / point.X);
        var (sin, cos) = MathF.SinCos(half * along);
        return new(sin * point.X, point.Y, cos * point.X);
    }

    void AddBand(Mesh mesh, in Band band, float fromAlong, float toAlong)
    {
        var before = -1;
        var round = 0f;
        Vector3? last = null;
        foreach (var (along, corner) in GetRotationSteps())
        {
            var (sin, cos) = MathF.SinCos(degrees / 360 * MathF.PI * along);
            var from = Place(band.From, along) + corner;
            var to = Place(band.To, along) + corner;
            round += last is { } place ? (from - place).Length() : 0;
            last = from;

            var first = mesh.Vertices.Count;
            AddVertex(mesh, from, new(sin * band.FromOut.X, band.FromOut.Y, cos * band.FromOut.X), new(round, fromAlong));
            AddVertex(mesh, to, new(sin * band.ToOut.X, band.ToOut.Y, cos * band.ToOut.X), new(round, toAlong));
            if (before >= 0) mesh.Indices.AddRange([before, before + 1, first + 1, first + 1, first, before]);
            before = first;
        }
    }

    /// <summary>Adds the rectangle that closes the mesh at the top or at the bottom.</summary>
    void AddEnd(Mesh mesh, float height, int up)
    {
        var first = mesh.Vertices.Count;
        foreach (var (x, z) in (ReadOnlySpan<(int, int)>)[(-1, -1), (-1, 1), (1, 1), (1, -1)])
            AddVertex(mesh, new(x * stretch.X, height, z * stretch.Y), new(0, up, 0), new((x + 1) / 2f, (z + 1) / 2f));
        mesh.Indices.AddRange(up > 0
            ? [first, first + 1, first + 2, first + 2, first + 3, first]
            : [first, first + 2, first + 1, first + 2, first, first + 3]);
    }

    void AddSide(Mesh mesh, int side)
    {
        var (sin, cos) = MathF.SinCos(degrees / 360 * MathF.PI);
        Vector3 normal = new(side * cos, 0, -sin);
        var first = mesh.Vertices.Count;
        foreach (var point in profile) AddVertex(mesh, Place(point, side), normal, new(0.5f));
        for (var i = 1; i + 1 < profile.Length; i++)
            mesh.Indices.AddRange(side > 0 ? [first, first + i, first + i + 1] : [first, first + i + 1, first + i]);
    }

    static void AddVertex(Mesh mesh, Vector3 position, Vector3 normal, Vector2 uv) =>
        mesh.Vertices.Add(new() { Position = position, Normal = normal, Color = Color.White, UV0 = uv });
}
