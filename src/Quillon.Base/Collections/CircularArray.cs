using System.Collections;

namespace Quillon.Base.Collections;

/// <summary>
/// A ring buffer: keeps the newest elements, and overwrites the oldest when it is full. Elements keep their indices when older ones are
/// overwritten, so only the last <see cref="Capacity"/> indices can be read. As an IList, it contains only the elements that can be read,
/// with indices from 0: code that copies lists relies on that.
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

    /// <summary>Position of the newest element in the buffer.</summary>
    public int Head { get; private set; }
    /// <summary>Position of the oldest element in the buffer.</summary>
    public int Tail { get; private set; }
    /// <summary>The number of elements that were added, minus those that were removed. Overwritten elements still count.</summary>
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
    /// Inserts an element before the one with this index. Does nothing if that doesn't exist, or was overwritten. If the array is full, the
    /// oldest element is dropped.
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

    /// <summary>Returns the first equal element's position in the buffer, despite the method's name; -1 if there is none.</summary>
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
    /// Removes an element, and moves the newer ones back by one. If any elements were overwritten before, the oldest element that can be
    /// read is then the default value.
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

    /// <summary>Enumerates the elements from the oldest to the newest.</summary>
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
