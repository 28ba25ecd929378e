using System.Runtime.InteropServices;

namespace Vantor.Graphics;

/// <summary>The one vertex layout, for the track, its notes, sprites, text and the UI alike.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vertex
{
    public Vector3 Position;
    public Vector3 Normal;
    public Vector4 Tangent;
    public Color Color;
    public Vector2 UV0;
    public Vector4 UV1;
    public Vector4 UV2;
}

/// <summary>Triangles, clockwise ones facing front. Rewriting the lists every frame is cheap and allocates nothing once they have grown.</summary>
public sealed class Mesh : Asset
{
    public VertexList Vertices => throw null!;
    /// <summary>Three to a triangle.</summary>
    public IndexList Indices => throw null!;
    public Bounds Bounds { get => throw null!; set => throw null!; }
    public void Clear() => throw null!;
    /// <summary>Tells the renderer that the lists changed.</summary>
    public void Apply() => throw null!;
    public void RecalculateBounds() => throw null!;
    public void RecalculateNormals() => throw null!;
    public Mesh Clone() => throw null!;
}

/// <summary>A growing array whose elements are changed in place through its span.</summary>
public class PlainList<T> where T : unmanaged
{
    T[] _items = [];
    public int Count { get; private set; }
    public Span<T> Span => _items.AsSpan(0, Count);
    public ref T this[int i] => ref Span[i];
    public void Clear() => Count = 0;

    public void Add(in T item)
    {
        if (Count == _items.Length) Array.Resize(ref _items, Math.Max(16, Count * 2));
        _items[Count++] = item;
    }

    public void AddRange(ReadOnlySpan<T> items) => items.CopyTo(Grow(items.Length));

    /// <summary>Adds this many elements, whose content is whatever lay there, and returns them.</summary>
    public Span<T> Grow(int by)
    {
        if (Count + by > _items.Length) Array.Resize(ref _items, Math.Max(Count + by, _items.Length * 2));
        Count += by;
        return _items.AsSpan(Count - by, by);
    }
}

public sealed class VertexList : PlainList<Vertex>;
public sealed class IndexList : PlainList<int>;
