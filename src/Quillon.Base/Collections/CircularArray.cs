using System.Collections;

namespace Quillon.Base.Collections;

/// <summary>
/// A ring buffer: keeps the newest elements, and overwrites the oldest when it is full. Indices count all elements that were ever added,
/// but only the last <see cref="Capacity"/> can still be read. As an IList, it contains only these, with indices from 0: code that copies
/// lists relies on that.
/// </summary>
public class CircularArray<T, A> : IList<T> where A : IAllocator<T>, new()
{
    readonly A allocator = new();
    T[] rawArray;

    public CircularArray(int arrayLength)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(arrayLength);
        rawArray = allocator.Allocate(arrayLength);
        ResetIndexes();
    }

    /// <summary>Where the newest element lies.</summary>
    public int Head { get; private set; }
    /// <summary>Where the oldest one lies that is still held.</summary>
    public int Tail { get; private set; }
    /// <summary>How many were added, less those removed.</summary>
    public int Count { get; private set; }
    public int Capacity => rawArray.Length;
    public bool IsReadOnly => false;

    int Held => rawArray is null ? 0 : Math.Min(Count, Capacity);
    int Oldest => Count - Held;

    public T this[int index]
    {
        get => rawArray[PlaceOf(index)];
        set => rawArray[PlaceOf(index)] = value;
    }

    int ICollection<T>.Count => Held;

    T IList<T>.this[int index]
    {
        get => this[Oldest + index];
        set => this[Oldest + index] = value;
    }

    int IList<T>.IndexOf(T item) => FindFullIndex(item) is var index and >= 0 ? index - Oldest : -1;

    void IList<T>.Insert(int index, T item)
    {
        if (index == Held) Add(item);
        else Insert(Oldest + index, item);
    }

    void IList<T>.RemoveAt(int index) => RemoveAt(Oldest + index);

    public void Release() => allocator.Deallocate(ref rawArray!);

    /// <summary>Returns an element's position in the buffer; -1 if the index is out of range, or the element was overwritten.</summary>
    public int GetRelativeIndex(int fullIndex) =>
        fullIndex < Oldest || fullIndex >= Count ? -1 : (Head - (Count - 1 - fullIndex) + Capacity) % Capacity;

    public void Add(T value)
    {
        IncrementCount();
        rawArray[Head] = value;
    }

    /// <summary>
    /// Does nothing if the index is out of range, or its element was overwritten. In a full array, the oldest element is dropped.
    /// </summary>
    public void Insert(int index, T item)
    {
        if (GetRelativeIndex(index) < 0) return;
        var newest = this[Count - 1];
        for (var i = Count - 1; i > index; i--)
            this[i] = this[i - 1];
        this[index] = item;
        Add(newest);
    }

    /// <summary>
    /// Returns the position in the buffer of the first equal element (like <see cref="Head"/>, not an index); -1 if there is none.
    /// </summary>
    public int IndexOf(T item) => GetRelativeIndex(FindFullIndex(item));

    int FindFullIndex(T item)
    {
        for (var i = Oldest; i < Count; i++)
            if (EqualityComparer<T>.Default.Equals(this[i], item)) return i;
        return -1;
    }

    public bool Contains(T value) => IndexOf(value) >= 0;

    public bool Remove(T item)
    {
        var index = FindFullIndex(item);
        RemoveAt(index);
        return index >= 0;
    }

    /// <summary>
    /// Newer elements move back by one. What was overwritten doesn't return: the oldest place then holds the default value.
    /// </summary>
    public void RemoveAt(int index)
    {
        if (GetRelativeIndex(index) < 0) return;
        for (var i = index; i < Count - 1; i++)
            this[i] = this[i + 1];
        rawArray[Head] = default!;
        if (Count > Capacity)
            Tail = (Tail - 1 + Capacity) % Capacity;
        Head = (Head - 1 + Capacity) % Capacity;
        Count--;
    }

    public void Clear()
    {
        Array.Clear(rawArray);
        ResetIndexes();
    }

    public void CopyTo(T[] destination, int startIndex)
    {
        foreach (var item in this)
            destination[startIndex++] = item;
    }

    /// <summary>Oldest first.</summary>
    public IEnumerator<T> GetEnumerator()
    {
        for (int i = 0, place = Tail, held = Held; i < held; i++, place = (place + 1) % Capacity)
            yield return rawArray[place];
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    int PlaceOf(int index) => GetRelativeIndex(index) is var place and >= 0 ? place : throw new IndexOutOfRangeException();

    void IncrementCount()
    {
        Count++;
        Head = (Head + 1) % Capacity;
        if (Count > Capacity)
            Tail = (Tail + 1) % Capacity;
    }

    void ResetIndexes()
    {
        Count = 0;
        Head = Capacity - 1;
        Tail = 0;
    }
}

public sealed class CircularArray<T>(int capacity) : CircularArray<T, HeapAllocator<T>>(capacity);
