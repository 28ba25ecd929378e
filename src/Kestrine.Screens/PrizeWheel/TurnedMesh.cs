namespace Kestrine.Screens.PrizeWheel;

/// <summary>What a lathe would make: a profile turned about the y axis, all the way round or as a slice around +z.</summary>
public sealed class TurnedMesh : Component
{
    const float DegreesPerStep = 3;

    [Authored] MeshRenderer meshRenderer = null!;
    /// <summary>Distance from the axis and height, clockwise seen with the axis on the left. A slice's must bulge outwards everywhere.</summary>
    [Authored] Vector2[] profile = [];
    [Authored] float degrees = 360;
    /// <summary>Taken off both sides of a slice, so that neighbours stand apart evenly.</summary>
    [Authored] float gap = 0;

    protected override void OnCreated()
    {
        var mesh = meshRenderer.Mesh;
        mesh.Clear();
        var steps = Math.Max(1, (int)MathF.Ceiling(degrees / DegreesPerStep));
        for (var i = 0; i + 1 < profile.Length; i++) AddBand(mesh, profile[i], profile[i + 1], steps);
        if (degrees < 360)
        {
            AddSide(mesh, -1);
            AddSide(mesh, 1);
        }
        mesh.Apply();
    }

    Vector3 Place(Vector2 point, float along)
    {
        var half = degrees / 360 * MathF.PI;
        if (degrees < 360 && point.X > gap) half -= MathF.Asin(gap / point.X);
        var (sin, cos) = MathF.SinCos(half * along);
        return new(sin * point.X, point.Y, cos * point.X);
    }

    void AddBand(Mesh mesh, Vector2 from, Vector2 to, int steps)
    {
        var outwards = Vector2.Normalize(new(from.Y - to.Y, to.X - from.X));
        var first = mesh.Vertices.Count;
        for (var i = 0; i <= steps; i++)
        {
            var along = 2f * i / steps - 1;
            var (sin, cos) = MathF.SinCos(degrees / 360 * MathF.PI * along);
            Vector3 normal = new(sin * outwards.X, outwards.Y, cos * outwards.X);
            mesh.Vertices.Add(new() { Position = Place(from, along), Normal = normal, Color = Color.White, UV0 = new(0.5f) });
            mesh.Vertices.Add(new() { Position = Place(to, along), Normal = normal, Color = Color.White, UV0 = new(0.5f) });
            if (i < steps) mesh.Indices.AddRange([first + i * 2, first + i * 2 + 1, first + i * 2 + 3, first + i * 2 + 3, first + i * 2 + 2, first + i * 2]);
        }
    }

    void AddSide(Mesh mesh, int side)
    {
        var (sin, cos) = MathF.SinCos(degrees / 360 * MathF.PI);
        Vector3 normal = new(side * cos, 0, -sin);
        var first = mesh.Vertices.Count;
        foreach (var point in profile) mesh.Vertices.Add(new() { Position = Place(point, side), Normal = normal, Color = Color.White, UV0 = new(0.5f) });
        for (var i = 1; i + 1 < profile.Length; i++) mesh.Indices.AddRange(side > 0 ? [first, first + i, first + i + 1] : [first, first + i + 1, first + i]);
    }
}
