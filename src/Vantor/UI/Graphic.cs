using Vantor.Graphics;

namespace Vantor.UI;

/// <summary>Something the UI draws: a mesh, rebuilt once before drawing when it is marked, with one material and texture.</summary>
public abstract class Graphic : Component
{
    [Authored] public Color Color { get => throw null!; set => throw null!; }
    [Authored] public Material? Material { get => throw null!; set => throw null!; }
    /// <summary>Whether touches hit it.</summary>
    [Authored] public bool Touchable { get => throw null!; set => throw null!; }
    public virtual Texture? MainTexture => throw null!;
    public Canvas? Canvas => throw null!;

    public void MarkMesh() => throw null!;
    public void MarkLayout() => throw null!;
    public void MarkMaterial() => throw null!;
    public void MarkAll() => throw null!;

    /// <summary>Writes the mesh, in local units around the pivot.</summary>
    protected virtual void Populate(MeshBuilder mesh) => throw null!;
    /// <summary>Refuses touches at some points, for shapes that aren't rectangles.</summary>
    public virtual bool IsHit(Vector2 screen) => true;
}

/// <summary>Changes the finished mesh of the graphic beside it.</summary>
public interface IMeshModifier
{
    void Modify(MeshBuilder mesh);
}

/// <summary>Refuses touches on everything below, at some points.</summary>
public interface ITouchFilter
{
    bool Accepts(Vector2 screen);
}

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

    /// <summary>Corners bottom left and top right; UVs left, bottom, right, top.</summary>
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
