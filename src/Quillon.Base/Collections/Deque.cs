/*
 * Stores elements in a circular array, so pushing and popping at either end shifts nothing.
 * Position i lies in slot (head + i) % buffer.Length: At does this mapping, while CopyTo reads the
 * array in up to two runs. Methods that add elements first make sure of the room, if needed
 * through the Capacity setter, which unrolls the ring into a new array. Only then do they change
 * head and Count, as a full ring has no slot to spare.
 */
using System.Collections;
using System.Diagnostics;

namespace Quillon.Base.Collections;

/// <summary>
/// A double-ended queue in a ring buffer. Elements can be inserted and removed in the middle, too: only the shorter side is moved.
/// </summary>
[DebuggerTypeProxy(typeof(Deque<,>.DebugView))]
public class Deque<T, A> : IList<T> where A : IAllocator<T>, new()
{
    protected const int DefaultCapacity = 32;

    readonly A allocator = new();
    T[] buffer;
    int head;

    public Deque() : this(DefaultCapacity) { }

    public Deque(int capacity)
    {
        if (capacity < 0)
            throw new ArgumentOutOfRangeException(nameof(capacity), "Capacity may not be negative.");
        buffer = allocator.Allocate(capacity);
    }

    public Deque(IEnumerable<T> collection)
    {
        ArgumentNullException.ThrowIfNull(collection);
        T[] items = [.. collection];
        // A nonempty collection fills the buffer exactly, so the next push already grows it.
        buffer = allocator.Allocate(items.Length == 0 ? DefaultCapacity : items.Length);
        items.CopyTo(buffer, 0);
        Count = items.Length;
    }

    public int Count { get; private set; }
    public bool IsReadOnly => false;

    public int Capacity
    {
        get => buffer.Length;
        set
        {
            if (value < Count)
                throw new ArgumentOutOfRangeException(nameof(value), "Capacity cannot be set to a value less than Count");
            if (value == buffer.Length) return;
            var resized = allocator.Allocate(value);
            // CopyTo still needs the old buffer and head, so both are replaced only afterwards. It
            // puts the first element into slot 0, hence the new head.
            CopyTo(resized, 0);
            allocator.Deallocate(ref buffer!);
            buffer = resized;
            head = 0;
        }
    }

    public T this[int index]
    {
        get => At(CheckExisting(index));
        set => At(CheckExisting(index)) = value;
    }

    /// <summary>
    /// The allocator clears the buffer reference, so the elements and Capacity can't be accessed
    /// afterwards.
    /// </summary>
    public void Release() => allocator.Deallocate(ref buffer!);

    /// <summary>Makes debuggers show the elements in their order, instead of the ring buffer.</summary>
    internal sealed class DebugView(Deque<T, A> deque)
    {
        [DebuggerBrowsable(DebuggerBrowsableState.RootHidden)]
        public T[] Items => deque.ToArray();
    }

    public void PushBack(T value)
    {
        MakeRoomForOne();
        At(Count++) = value;
    }

    public void PushFront(T value)
    {
        MakeRoomForOne();
        // The new first element goes into the slot before the old one: with head 0 and capacity
        // 32, that is slot 31.
        MoveFront(-1);
        Count++;
        At(0) = value;
    }

    public T PopBack()
    {
        FailIfEmpty();
        return At(--Count);
    }

    public T PopFront()
    {
        FailIfEmpty();
        var front = At(0);
        MoveFront(1);
        Count--;
        return front;
    }

    public void Add(T item) => PushBack(item);

    public void Insert(int index, T item)
    {
        CheckNew(index);
        // Doubles a full buffer. InsertRange alone would grow it by just one slot, and repeated
        // inserts would copy everything each time.
        MakeRoomForOne();
        InsertRange(index, [item]);
    }

    public void InsertRange(int index, IEnumerable<T> collection)
    {
        CheckNew(index);
        // Copying the elements first gives their number, and allows inserting a deque into itself.
        T[] items = [.. collection];
        if (items.Length == 0) return;
        if (Capacity - Count < items.Length)
            Capacity = checked(Count + items.Length);

        // With 6 elements, inserting 2 at index 1 moves head back by 2 and shifts one element
        // forward to position 0. At index 4, the last two elements move to positions 6 and 7
        // instead.
        var frontMoves = index < Count / 2;
        if (frontMoves)
            MoveFront(-items.Length);
        var before = Count;
        Count += items.Length;
        if (frontMoves)
            for (var i = 0; i < index; i++)
                At(i) = At(i + items.Length);
        else
            for (var i = before - 1; i >= index; i--)
                At(i + items.Length) = At(i);
        for (var i = 0; i < items.Length; i++)
            At(index + i) = items[i];
    }

    public int IndexOf(T item)
    {
        for (var i = 0; i < Count; i++)
            if (EqualityComparer<T>.Default.Equals(item, At(i))) return i;
        return -1;
    }

    public bool Contains(T item) => IndexOf(item) >= 0;

    public bool Remove(T item)
    {
        var index = IndexOf(item);
        if (index >= 0)
            RemoveRange(index, 1);
        return index >= 0;
    }

    public void RemoveAt(int index) => RemoveRange(CheckExisting(index), 1);

    public void RemoveRange(int offset, int count)
    {
        CheckRange(Count, offset, count);
        // Compares the middle of the removed range with the middle of the deque. Of 10 elements,
        // removing 2 at offset 2 gives 3 < 5, so the two elements in front move back and head
        // advances by 2.
        if (offset + count / 2 < Count / 2)
        {
            for (var i = offset - 1; i >= 0; i--)
                At(i + count) = At(i);
            MoveFront(count);
        }
        else
            for (var i = offset; i < Count - count; i++)
                At(i) = At(i + count);
        Count -= count;
    }

    public void Clear()
    {
        head = 0;
        Count = 0;
    }

    public T[] ToArray()
    {
        var array = new T[Count];
        CopyTo(array, 0);
        return array;
    }

    public void CopyTo(T[] array, int arrayIndex)
    {
        ArgumentNullException.ThrowIfNull(array);
        CheckRange(array.Length, arrayIndex, Count);
        // With 8 slots, head 6 and 5 elements, this copies 2 from the end and then 3 from slot 0.
        // Without a wrap, the second copy has length zero.
        var untilEnd = Math.Min(Count, buffer.Length - head);
        Array.Copy(buffer, head, array, arrayIndex, untilEnd);
        Array.Copy(buffer, 0, array, arrayIndex + untilEnd, Count - untilEnd);
    }

    public IEnumerator<T> GetEnumerator()
    {
        // The count is read once, when the enumeration starts, so elements pushed to the back
        // during a loop aren't visited.
        for (int i = 0, count = Count; i < count; i++)
            yield return At(i);
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>
    /// Doesn't compare the index with Count; callers do that. Returns a reference, so that it can
    /// be assigned to.
    /// </summary>
    ref T At(int index) => ref buffer[(index + head) % buffer.Length];

    /// <summary>
    /// Adding Capacity keeps the remainder from being negative, provided that head moves back by no
    /// more than Capacity.
    /// </summary>
    void MoveFront(int by) => head = Capacity == 0 ? 0 : (head + by + Capacity) % Capacity;

    void MakeRoomForOne()
    {
        if (Count == Capacity)
            Capacity = Math.Max(1, 2 * Capacity);
    }

    void FailIfEmpty()
    {
        if (Count == 0)
            throw new InvalidOperationException("The deque is empty.");
    }

    void CheckNew(int index)
    {
        if (index < 0 || index > Count)
            throw new ArgumentOutOfRangeException(nameof(index), $"Invalid new index {index} for source length {Count}");
    }

    int CheckExisting(int index) => index >= 0 && index < Count
        ? index
        : throw new ArgumentOutOfRangeException(nameof(index), $"Invalid existing index {index} for source length {Count}");

    static void CheckRange(int sourceLength, int offset, int count)
    {
        if (offset < 0)
            throw new ArgumentOutOfRangeException(nameof(offset), $"Invalid offset {offset}");
        if (count < 0)
            throw new ArgumentOutOfRangeException(nameof(count), $"Invalid count {count}");
        // Subtracting avoids the overflow that offset + count could cause. An offset beyond the
        // end gives a negative difference and fails, too.
        if (sourceLength - offset < count)
            throw new ArgumentException($"Invalid offset ({offset}) or count + ({count}) for source length {sourceLength}");
    }
}

public sealed class Deque<T> : Deque<T, HeapAllocator<T>>
{
    public Deque() { }
    public Deque(int capacity) : base(capacity) { }
    public Deque(IEnumerable<T> collection) : base(collection) { }
}
