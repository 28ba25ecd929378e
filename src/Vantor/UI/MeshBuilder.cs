using Vantor.Graphics;

namespace Vantor.UI;

/// <summary>Collects vertices and triangles for a graphic.</summary>
public sealed class MeshBuilder
{
    public VertexList Vertices { get; } = new();
    public IndexList Indices { get; } = new();
    public void Clear() { Vertices.Clear(); Indices.Clear(); }

    public int Add(Vector3 position, Color color, Vector2 uv, Vector4 uv1 = default, Vector4 uv2 = default)
    {
        Vertices.Add(new Vertex { Position = position, Color = color, UV0 = uv, UV1 = uv1, UV2 = uv2, Normal = new(0, 0, -1) });
        return Vertices.Count - 1;
    }

    public void AddTriangle(int a, int b, int c) { Indices.Add(a); Indices.Add(b); Indices.Add(c); }

    /// <summary>Adds a rectangle between its bottom left and top right corner. UVs are given as left, bottom, right, top.</summary>
    public void AddQuad(Vector2 min, Vector2 max, Color color, Vector4 uv)
    {
        var first = Add(new(min, 0), color, new(uv.X, uv.Y));
        Add(new(min.X, max.Y, 0), color, new(uv.X, uv.W));
        Add(new(max, 0), color, new(uv.Z, uv.W));
        Add(new(max.X, min.Y, 0), color, new(uv.Z, uv.Y));
        AddTriangle(first, first + 1, first + 2);
        AddTriangle(first + 2, first + 3, first);
    }
}
