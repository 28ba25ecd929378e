namespace Quillon.Base.Collections;

/// <summary>Provides the arrays in which collections store their elements, and takes them back.</summary>
public interface IAllocator<T>
{
    /// <summary>Returns an array of exactly <paramref name="count"/> elements, for the caller's sole use.</summary>
    T[] Allocate(int count);

    /// <summary>Takes the array back and clears the caller's reference to it.</summary>
    void Deallocate(ref T[]? buffer);
}

/// <summary>Allocates ordinary arrays, and leaves them to the garbage collector.</summary>
public sealed class HeapAllocator<T> : IAllocator<T>
{
    public T[] Allocate(int count) => new T[count];

    public void Deallocate(ref T[]? buffer) => buffer = null;
}
