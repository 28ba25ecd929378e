namespace Vantor.Graphics;

/// <summary>A growing array whose elements are changed in place through its span.</summary>
public class PlainList<T> where T : unmanaged
{
    T[] _items = [];
    public int Count { get; private set; }
    public Span<T> Span => _items.AsSpan(0, Count);
    public ref T this[int i] => ref Span[i];
    public void Clear() => Count = 0;

    /// <summary>Makes room now, for those who can't wait for it later.</summary>
    public void Reserve(int capacity)
    {
        if (capacity > _items.Length) Array.Resize(ref _items, capacity);
    }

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
