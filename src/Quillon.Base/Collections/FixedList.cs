using System.Collections;

namespace Quillon.Base.Collections;

/// <summary>A list that never grows: adding to a full one fails. It allocates once.</summary>
public class FixedList<T, A> : IList<T> where A : IAllocator<T>, new()
{
    readonly A allocator = new();
    T[] buffer;

    public FixedList(int capacity) => buffer = allocator.Allocate(capacity);

    public int Count { get; private set; }
    public int Capacity => buffer.Length;
    public bool IsReadOnly => false;

    /// <summary>Accepts any index below <see cref="Capacity"/>. From <see cref="Count"/> on, the elements are default values.</summary>
    public T this[int index]
    {
        get => buffer[index];
        set => buffer[index] = value;
    }

    /// <summary>Hands the storage back; the list is of no use afterwards.</summary>
    public void Release() => allocator.Deallocate(ref buffer!);

    public void Add(T value)
    {
        if (Count == Capacity)
            throw new ArgumentOutOfRangeException();
        buffer[Count++] = value;
    }

    /// <summary>An index outside the list appends.</summary>
    public void Insert(int index, T item)
    {
        if (index < 0 || index >= Count)
        {
            Add(item);
            return;
        }
        if (Count == Capacity)
            throw new IndexOutOfRangeException();
        Array.Copy(buffer, index, buffer, index + 1, Count - index);
        buffer[index] = item;
        Count++;
    }

    public int IndexOf(T item) => Array.IndexOf(buffer, item, 0, Count);

    public bool Contains(T value) => IndexOf(value) >= 0;

    public bool Remove(T item)
    {
        var index = IndexOf(item);
        RemoveAt(index);
        return index >= 0;
    }

    /// <summary>An index outside the list changes nothing.</summary>
    public void RemoveAt(int index)
    {
        if (index < 0 || index >= Count) return;
        Count--;
        Array.Copy(buffer, index + 1, buffer, index, Count - index);
        buffer[Count] = default!;
    }

    public void Clear()
    {
        Array.Clear(buffer, 0, Count);
        Count = 0;
    }

    public void CopyTo(T[] destination, int startIndex)
    {
        for (var i = 0; i < Count; i++)
            destination[startIndex + i] = buffer[i];
    }

    public void Where(FixedList<T, A> destination, Predicate<T> predicate)
    {
        for (var i = 0; i < Count; i++)
            if (predicate(buffer[i]))
                destination.Add(buffer[i]);
    }

    public void Select<TOut, Allocator>(FixedList<TOut, Allocator> destination, Func<T, TOut> predicate)
        where Allocator : IAllocator<TOut>, new()
    {
        for (var i = 0; i < Count; i++)
            destination.Add(predicate(buffer[i]));
    }

    public IEnumerator<T> GetEnumerator()
    {
        for (var i = 0; i < Count && buffer is not null; i++)
            yield return buffer[i];
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

public sealed class FixedList<T>(int capacity) : FixedList<T, HeapAllocator<T>>(capacity);
