namespace Quillon.Framework.Bindory;

/// <summary>
/// Pools a few reusable objects of one type for each thread. They aren't reset, so lists must be cleared before they are returned.
/// </summary>
public static class StaticPool<T> where T : class, new()
{
    public const int MaxInstances = 16;

    [ThreadStatic] static Stack<T>? stack;

    public static T Get() => stack != null && stack.TryPop(out var pooled) ? pooled : new T();

    public static void Return(T? obj)
    {
        stack ??= new Stack<T>(MaxInstances);
        if (obj != null && stack.Count < MaxInstances)
            stack.Push(obj);
    }
}

/// <summary>Pools arrays for each thread, by length. They are cleared when they are returned.</summary>
public static class StaticArrayPool<T>
{
    const int InitialSize = 5;

    [ThreadStatic] static Dictionary<int, Stack<T[]>>? arraysByCount;

    public static T[] Get(int length) =>
        arraysByCount != null && arraysByCount.TryGetValue(length, out var arrays) && arrays.TryPop(out var pooled)
            ? pooled : new T[length];

    public static void Return(T[]? array)
    {
        if (array == null) return;
        Array.Clear(array);
        arraysByCount ??= new(HashCodeComparer.Shared);
        if (!arraysByCount.TryGetValue(array.Length, out var arrays)) arraysByCount[array.Length] = arrays = new(InitialSize);
        arrays.Push(array);
    }
}

/// <summary>Compares integers, and uses them as their own hash codes.</summary>
public sealed class HashCodeComparer : IEqualityComparer<int>
{
    public static readonly HashCodeComparer Shared = new();

    public bool Equals(int x, int y) => x == y;

    public int GetHashCode(int value) => value;
}
