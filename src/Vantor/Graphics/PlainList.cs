namespace Vantor.Graphics;

/// <summary>
/// A growing array whose elements are changed in place through its span. Arrays go round: what one list has outgrown, another grows into.
/// </summary>
public class PlainList<T> where T : unmanaged
{
    /// <summary>By the power of two that is their length. That many without making room, or a play would allocate.</summary>
    static readonly Stack<T[]>[] Spares = [.. Enumerable.Range(0, 31).Select(static _ => new Stack<T[]>(64))];

    T[] _items = [];
    public int Count { get; private set; }
    public Span<T> Span => _items.AsSpan(0, Count);
    public ref T this[int i] => ref Span[i];
    public void Clear() => Count = 0;

    /// <summary>Makes room now, for those who can't wait for it later.</summary>
    public void Reserve(int capacity)
    {
        if (capacity <= _items.Length) return;
        var larger = Take(capacity);
        Span.CopyTo(larger);
        if (_items.Length > 0) GiveBack(_items);
        _items = larger;
    }

    static T[] Take(int capacity)
    {
        var power = BitOperations.Log2((uint)Math.Max(16, capacity) - 1) + 1;
        lock (Spares) return Spares[power].TryPop(out var spare) ? spare : GC.AllocateUninitializedArray<T>(1 << power);
    }

    static void GiveBack(T[] array)
    {
        lock (Spares) Spares[BitOperations.Log2((uint)array.Length)].Push(array);
    }

    /// <summary>Lays in arrays of every size up to the largest, so that lists can grow for a while without allocating.</summary>
    public static void Stock(int largest, int ofEachSize)
    {
        var arrays = new T[ofEachSize][];
        for (var size = 16; size <= largest; size *= 2)
        {
            for (var i = 0; i < arrays.Length; i++) arrays[i] = Take(size);
            foreach (var array in arrays) GiveBack(array);
        }
    }

    /// <summary>What a play has laid in is 15 MB, which the menus don't need.</summary>
    public static void ForgetSpares()
    {
        lock (Spares)
            foreach (var spares in Spares) spares.Clear();
    }

    public void Add(in T item)
    {
        if (Count == _items.Length) Reserve(Math.Max(16, Count * 2));
        _items[Count++] = item;
    }

    public void AddRange(ReadOnlySpan<T> items) => items.CopyTo(Grow(items.Length));

    /// <summary>Adds this many elements, whose content is whatever lay there, and returns them.</summary>
    public Span<T> Grow(int by)
    {
        if (Count + by > _items.Length) Reserve(Math.Max(Count + by, _items.Length * 2));
        Count += by;
        return _items.AsSpan(Count - by, by);
    }
}

public sealed class VertexList : PlainList<Vertex>;
public sealed class IndexList : PlainList<int>;
