namespace Quillon.Base.Collections;

/// <summary>Where a collection takes its backing array from, and hands it back.</summary>
public interface IAllocator<T>
{
    /// <summary>An array of exactly <paramref name="count"/> elements, for the caller's sole use.</summary>
    T[] Allocate(int count);

    /// <summary>Takes the array back and clears the caller's reference to it.</summary>
    void Deallocate(ref T[]? buffer);
}

/// <summary>Plain arrays; the garbage collector takes them back.</summary>
public sealed class HeapAllocator<T> : IAllocator<T>
{
    public T[] Allocate(int count) => new T[count];

    public void Deallocate(ref T[]? buffer) => buffer = null;
}
