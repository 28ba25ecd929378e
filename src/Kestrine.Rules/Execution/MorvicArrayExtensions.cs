namespace Kestrine.Rules.Execution;

/// <summary>An optional value. It distinguishes a missing value from a value that is null.</summary>
public readonly record struct Optional<T>(T? Value, bool HasValue);

public static class Optional
{
    public static Optional<T> Create<T>(T? obj) where T : class => new(obj, obj != null);
    public static Optional<T> CreateStruct<T>(T obj) where T : struct => new(obj, true);
    public static Optional<T> CreateNullStruct<T>() where T : struct => default;
}

public static class MorvicArrayExtensions
{
    public static T[] GetAddedCopy<T>(this T[]? original, T newObj) => [.. original ?? [], newObj];

    /// <summary>Finds the first match. The result distinguishes a missing item from one that is null.</summary>
    public static Optional<T> FindOptional<T>(this IEnumerable<T> list, Func<T, bool> searcher)
    {
        foreach (var item in list)
            if (searcher(item)) return new(item, true);
        return default;
    }
}
