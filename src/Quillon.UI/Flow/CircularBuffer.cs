using System.Collections;

namespace Quillon.UI.Flow;

/// <summary>Keeps the latest items. When it is full, a new item replaces the oldest one.</summary>
public sealed class CircularBuffer<T>(int capacity) : IReadOnlyList<T>
{
    readonly T[] buffer = new T[capacity];
    int start, next;

    public CircularBuffer(int capacity, T startValue) : this(capacity)
    {
        for (var i = 0; i < capacity; i++) Add(startValue);
    }

    public int Count { get; private set; }
    /// <summary>Gets an item by its index, counted from the oldest.</summary>
    public T this[int index] => buffer[(start + index) % capacity];

    public void Add(T item)
    {
        if (capacity == 0) return;
        buffer[next] = item;
        next = (next + 1) % capacity;
        if (Count < capacity) Count++;
        else start = next;
    }

    public void Clear()
    {
        start = 0;
        next = 0;
        Count = 0;
    }

    public IEnumerator<T> GetEnumerator()
    {
        for (var i = 0; i < Count; i++) yield return this[i];
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>Enumerates the items from the newest to the oldest.</summary>
    public IEnumerable<T> Reverse()
    {
        for (var i = Count - 1; i >= 0; i--) yield return this[i];
    }
}
