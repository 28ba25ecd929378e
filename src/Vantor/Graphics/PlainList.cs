namespace Vantor.Graphics;

/// <summary>
/// A growing array whose elements are changed through its span. Arrays are pooled: when a list needs a larger one, another list can use the
/// old one.
/// </summary>
public class PlainList<T> where T : unmanaged
{
    const int LeastRoom = 4, LargerToTry = 4;

    /// <summary>The pooled arrays, indexed by <see cref="SizeOf"/>. The stacks are large enough not to grow during a song.</summary>
    static readonly Stack<T[]>[] Spares = [.. Enumerable.Range(0, 66).Select(static _ => new Stack<T[]>(64))];

    T[] items = [];
    public int Count { get; private set; }
    public Span<T> Span => items.AsSpan(0, Count);
    public ref T this[int i] => ref Span[i];
    public void Clear() => Count = 0;

    /// <summary>Allocates memory now, so that it isn't allocated when elements are added later.</summary>
    public void Reserve(int capacity)
    {
        if (capacity <= items.Length) return;
        var larger = Take(capacity);
        Span.CopyTo(larger);
        if (items.Length > 0) GiveBack(items);
        items = larger;
    }

    /// <summary>
    /// Returns a capacity's index in the pool. Lengths are powers of two and the values halfway between them: 4, 6, 8, 12, 16 …
    /// </summary>
    static int SizeOf(int capacity)
    {
        var power = BitOperations.Log2((uint)Math.Max(LeastRoom, capacity) - 1);
        return power * 2 + (capacity <= 3 << power - 1 ? 1 : 2);
    }

    static int LengthOf(int size) => size % 2 == 0 ? 1 << size / 2 : 3 << size / 2 - 1;

    static T[] Take(int capacity)
    {
        var size = SizeOf(capacity);
        lock (Spares)
            for (var larger = size; larger < size + LargerToTry; larger++)
                if (Spares[larger].TryPop(out var spare)) return spare;
        return GC.AllocateUninitializedArray<T>(LengthOf(size));
    }

    static void GiveBack(T[] array)
    {
        lock (Spares) Spares[SizeOf(array.Length)].Push(array);
    }

    /// <summary>
    /// Fills the pool with arrays of every size up to the largest, so that lists can grow for a while without allocating.
    /// </summary>
    public static void Stock(int largest, int ofEachSize)
    {
        lock (Spares)
            for (var size = SizeOf(LeastRoom); LengthOf(size) <= largest; size++)
                while (Spares[size].Count < ofEachSize) Spares[size].Push(GC.AllocateUninitializedArray<T>(LengthOf(size)));
    }

    /// <summary>Empties the pool. After a song, it contains 15 MB, which the menus don't need.</summary>
    public static void ForgetSpares()
    {
        lock (Spares)
            foreach (var spares in Spares) spares.Clear();
    }

    public void Add(in T item)
    {
        if (Count == items.Length) Reserve(Math.Max(16, Count * 2));
        items[Count++] = item;
    }

    /// <summary>Replaces all elements, without allocating memory for further ones.</summary>
    public void Replace(ReadOnlySpan<T> items)
    {
        Clear();
        Reserve(items.Length);
        AddRange(items);
    }

    /// <summary>Empties the list and leaves its array to the garbage collector.</summary>
    public void Release()
    {
        items = [];
        Count = 0;
    }

    public void AddRange(ReadOnlySpan<T> added) => added.CopyTo(Grow(added.Length));

    /// <summary>Adds this many elements with undefined content, and returns them.</summary>
    public Span<T> Grow(int by)
    {
        if (Count + by > items.Length) Reserve(Math.Max(Count + by, items.Length * 2));
        Count += by;
        return items.AsSpan(Count - by, by);
    }
}

public sealed class VertexList : PlainList<Vertex>;
public sealed class IndexList : PlainList<int>;
