namespace Quillon.UI.Flow;

/// <summary>
/// Builds the mesh of one radial gradient, in the shape of a wheel: a hub, spokes with a vertex at each stop, and triangles between
/// neighbouring spokes.
/// </summary>
ref struct RadialGradient(MeshBuilder mesh, Vector4 uv, Vector2 size, Vector2 centerFraction, List<ColorKey> stops, Gradient gradient)
{
    readonly record struct Spoke(int First, int Count);

    readonly Vector2 center = size * (centerFraction - new Vector2(0.5f));
    readonly float radius = (size * Vector2.Max(centerFraction, Vector2.One - centerFraction)).Length();
    Spoke firstSpoke, lastSpoke;
    bool hasSpokes;

    public void Build(int segments)
    {
        mesh.Clear();
        var at = Vector2.Clamp(centerFraction, Vector2.Zero, Vector2.One);
        mesh.Add(new(center, 0), stops[0].Color.ToVertexColor(), new(float.Lerp(uv.X, uv.Z, at.X), float.Lerp(uv.Y, uv.W, at.Y)));
        if (stops.Count < 2) return;

        // The points are placed clockwise around the edge, from the top left corner.
        var half = size / 2;
        var rows = size.X > 0 ? (int)MathF.Ceiling(size.Y / size.X * segments) : 0;
        AddSpoke(new(-half.X, half.Y));
        for (var i = 1; i <= segments; i++) AddSpoke(new(size.X / segments * i - half.X, half.Y));
        for (var i = 1; i <= rows; i++) AddSpoke(new(half.X, half.Y - size.Y / rows * i));
        for (var i = 1; i <= segments; i++) AddSpoke(new(half.X - size.X / segments * i, -half.Y));
        for (var i = 1; i < rows; i++) AddSpoke(new(-half.X, size.Y / rows * i - half.Y));
        Join(lastSpoke, firstSpoke);
    }

    void AddSpoke(Vector2 rim)
    {
        var first = mesh.Vertices.Count;
        var length = Vector2.Distance(rim, center);
        for (var i = 1; i < stops.Count; i++)
        {
            var reach = radius * stops[i].Time;
            if (reach >= length)
            {
                Add(rim, gradient.Evaluate(radius > 0 ? length / radius : 0));
                break;
            }
            Add(center + (rim - center) * (reach / length), stops[i].Color);
        }

        var spoke = new Spoke(first, mesh.Vertices.Count - first);
        if (hasSpokes) Join(lastSpoke, spoke);
        else firstSpoke = spoke;
        lastSpoke = spoke;
        hasSpokes = true;
    }

    void Add(Vector2 position, Color color)
    {
        var at = new Vector2(
            size.X > 0 ? position.X / size.X + 0.5f : 0,
            size.Y > 0 ? position.Y / size.Y + 0.5f : 0);
        at = Vector2.Clamp(at, Vector2.Zero, Vector2.One);
        mesh.Add(new(position, 0), color.ToVertexColor(), new(float.Lerp(uv.X, uv.Z, at.X), float.Lerp(uv.Y, uv.W, at.Y)));
    }

    /// <summary>
    /// Fills the area between two spokes. If one has more vertices, the additional ones are connected to the end of the shorter one.
    /// </summary>
    readonly void Join(Spoke before, Spoke after)
    {
        mesh.AddTriangle(0, before.First, after.First);
        for (var i = 1; i < Math.Max(before.Count, after.Count); i++)
        {
            if (i < before.Count) mesh.AddTriangle(before.First + i - 1, before.First + i, after.First + Math.Min(i, after.Count - 1));
            if (i < after.Count) mesh.AddTriangle(after.First + i, after.First + i - 1, before.First + Math.Min(i, before.Count) - 1);
        }
    }
}
