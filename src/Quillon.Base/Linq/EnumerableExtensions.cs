using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace Quillon.Base.Linq;

/// <summary>Selects elements of sequences.</summary>
public static class EnumerableExtensions
{
    /// <summary>
    /// Returns the better of two elements: the best one so far, and the next one. If both are equally good, it may return either.
    /// </summary>
    public delegate T Comparer<T>(T obj1, T obj2);

    public static void ForEach<T>(this IEnumerable<T> items, Action<T> action)
    {
        foreach (var item in items)
            action(item);
    }

    public static bool IsEmpty<T>(this IEnumerable<T> items) => !items.Any();

    public static IEnumerable<T> GetMatches<T>(this IEnumerable<T> items, Func<T, bool> filter) => items.Where(filter);

    public static T? GetFirst<T>(this IEnumerable<T> items, Func<T, bool> filter) => items.FirstOrDefault(filter);

    /// <summary>Finds the first element that passes the filter. False if none does.</summary>
    public static bool GetFirst<T>(this IEnumerable<T> items, Func<T, bool> filter, [MaybeNullWhen(false)] out T foundItem) =>
        items.Where(filter).Take(1).GetBest(static (first, _) => first, out foundItem);

    /// <summary>Finds the best element. False if the sequence is empty. Then <paramref name="bestItem"/> isn't changed.</summary>
    public static bool GetBest<T>(this IEnumerable<T> items, Comparer<T> comparer, [MaybeNullWhen(false)] out T bestItem)
    {
        using var item = items.GetEnumerator();
        Unsafe.SkipInit(out bestItem);
        if (!item.MoveNext()) return false;
        for (bestItem = item.Current; item.MoveNext();)
            bestItem = comparer(bestItem, item.Current);
        return true;
    }

    public static bool GetBest<T>(
        this IEnumerable<T> items, Func<T, bool> filter, Comparer<T> comparer, [MaybeNullWhen(false)] out T bestItem) =>
        items.Where(filter).GetBest(comparer, out bestItem);

    public static T? GetBest<T>(this IEnumerable<T> items, Comparer<T> comparer) => items.GetBest(comparer, out var best) ? best : default;

    public static T? GetBest<T>(this IEnumerable<T> items, Func<T, bool> filter, Comparer<T> comparer) =>
        items.Where(filter).GetBest(comparer);

    /// <summary>Returns a random element. The array must not be empty.</summary>
    public static T RandomChoice<T>(this T[] items) => items[Random.Shared.Next(items.Length)];
}
