namespace Kestrine.Play.Drawing;

/// <summary>A rectangle with round corners, lying on the track: x across, y along it.</summary>
readonly record struct RoundArea(Vector2 Min, Vector2 Max, float Radius)
{
    public RoundArea Inset(float by) => new(Min + new Vector2(by), Max - new Vector2(by), Math.Max(Radius - by, 0.001f));
}

/// <summary>
/// Builds a note's mesh from round slabs, flat inlays and soft edges. Its parameters use the track's axes, but the mesh has its length
/// along x, as templates do. Later parts are drawn over earlier ones.
/// </summary>
sealed class ShapeBuilder(params float[] rows)
{
    const int CornerSteps = 5;

    readonly Mesh mesh = new();

    public Mesh Finish()
    {
        mesh.RecalculateNormals();
        mesh.Apply();
        return mesh;
    }

    /// <summary>Adds a solid body with a rounded upper edge.</summary>
    public ShapeBuilder Slab(RoundArea area, float height, float bevel, Color wall, Color topNear, Color topFar)
    {
        const int bevelSteps = 3;
        var below = AddLoop(area, 0, wall);
        for (var step = 0; step <= bevelSteps; step++)
        {
            var angle = step / (float)bevelSteps * MathF.PI / 2;
            var color = Color.Lerp(wall, topFar, 0.35f + 0.65f * step / bevelSteps);
            var above = AddLoop(area.Inset(bevel * (1 - MathF.Cos(angle))), height - bevel + bevel * MathF.Sin(angle), color);
            Connect(below, above);
            below = above;
        }
        // The top doesn't share vertices with the rounded edge, so that the light shows it as flat.
        return Fill(area.Inset(bevel), height, topNear, topFar);
    }

    public ShapeBuilder Fill(RoundArea area, float height, Color color) => Fill(area, height, color, color);

    /// <summary>Adds a flat area with a gradient from its near end to its far end.</summary>
    public ShapeBuilder Fill(RoundArea area, float height, Color near, Color far)
    {
        int first = AddLoop(area, height, near, far), count = mesh.Vertices.Count - first;
        for (var i = 0; i + 1 < count / 2; i++)
            AddQuad(first + i, first + i + 1, first + count - 2 - i, first + count - 1 - i);
        return this;
    }

    /// <summary>Adds a flat band along an area's edge: outside it, or inside it if the width is negative.</summary>
    public ShapeBuilder Edge(RoundArea area, float width, float height, Color inner, Color outer)
    {
        int outside = AddLoop(area.Inset(-width), height, outer), inside = AddLoop(area, height, inner);
        if (width > 0) Connect(outside, inside);
        else Connect(inside, outside);
        return this;
    }

    /// <summary>Adds a flat strip between two lines with the same number of points, with a gradient along them.</summary>
    public ShapeBuilder Strip(ReadOnlySpan<Vector2> left, ReadOnlySpan<Vector2> right, float height, Color near, Color far)
    {
        var first = mesh.Vertices.Count;
        for (var i = 0; i < left.Length; i++)
        {
            var color = Color.Lerp(near, far, i / (left.Length - 1f));
            Add(left[i], height, color);
            Add(right[i], height, color);
            if (i > 0) AddQuad(first + i * 2 - 1, first + i * 2 + 1, first + i * 2, first + i * 2 - 2);
        }
        return this;
    }

    /// <summary>Adds the vertices of an area's edge, from the near end up the right side and down the left side.</summary>
    int AddLoop(RoundArea area, float height, Color color) => AddLoop(area, height, color, color);

    int AddLoop(RoundArea area, float height, Color near, Color far)
    {
        var first = mesh.Vertices.Count;
        var middle = (area.Min.X + area.Max.X) / 2;
        var radius = area.Radius;
        Span<Vector2> right = stackalloc Vector2[2 * (CornerSteps + 1) + rows.Length];
        var count = 0;
        AddCorner(right, ref count, new(area.Max.X - radius, area.Min.Y + radius), radius, -90);
        // Rows that would lie in a corner are moved to its end, so that all loops have the same number of points.
        foreach (var row in rows)
            right[count++] = new(area.Max.X, Math.Clamp(row, area.Min.Y + radius, Math.Max(area.Max.Y - radius, area.Min.Y + radius)));
        AddCorner(right, ref count, new(area.Max.X - radius, area.Max.Y - radius), radius, 0);

        var length = area.Max.Y - area.Min.Y;
        foreach (var point in right) Add(point, height, Color.Lerp(near, far, (point.Y - area.Min.Y) / length));
        for (var i = count - 1; i >= 0; i--)
            Add(new(2 * middle - right[i].X, right[i].Y), height, Color.Lerp(near, far, (right[i].Y - area.Min.Y) / length));
        return first;
    }

    static void AddCorner(Span<Vector2> into, ref int count, Vector2 center, float radius, float fromDegrees)
    {
        for (var i = 0; i <= CornerSteps; i++)
        {
            var angle = (fromDegrees + 90f * i / CornerSteps) * MathF.PI / 180;
            into[count++] = center + radius * new Vector2(MathF.Cos(angle), MathF.Sin(angle));
        }
    }

    /// <summary>Connects two loops of vertices with faces. The second loop lies inside the first or above it.</summary>
    void Connect(int outer, int inner)
    {
        var count = Math.Abs(inner - outer);
        for (var i = 0; i < count; i++)
        {
            var next = (i + 1) % count;
            AddQuad(outer + i, outer + next, inner + next, inner + i);
        }
    }

    /// <summary>Adds a rectangle. Its corners are given anticlockwise as seen from above, like those of the track's templates.</summary>
    void AddQuad(int a, int b, int c, int d) => mesh.Indices.AddRange([a, c, b, a, d, c]);

    void Add(Vector2 point, float height, Color color) =>
        mesh.Vertices.Add(new() { Position = new(point.Y, height, -point.X), Color = color, UV0 = new(point.X, point.Y) });
}
