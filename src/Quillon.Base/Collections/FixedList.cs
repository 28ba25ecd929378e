using System.Collections;

namespace Quillon.Base.Collections;

/// <summary>A list with a fixed capacity. It allocates its memory once, and adding an element to a full list fails.</summary>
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

    /// <summary>Returns the list's array to its allocator. The list can't be used afterwards.</summary>
    public void Release() => allocator.Deallocate(ref buffer!);

    public void Add(T value)
    {
        if (Count == Capacity)
            throw new ArgumentOutOfRangeException();
        buffer[Count++] = value;
    }

    /// <summary>Inserts an element. If the index is outside the list, the element is added at the end.</summary>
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

    /// <summary>Removes an element. Does nothing if the index is outside the list.</summary>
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
