using System.Diagnostics.CodeAnalysis;

namespace Quillon.Base.Linq;

public static class IEnumerableExtensions
{
    public static bool ContainsItem<T>(this IEnumerable<T> items, Predicate<T> pred)
    {
        foreach (var item in items)
            if (pred(item)) return true;
        return false;
    }

    public static bool TryGetItem<T>(this IEnumerable<T> items, Predicate<T> pred, [NotNullWhen(true)] out T? desiredItem) where T : class
    {
        foreach (var item in items)
        {
            if (!pred(item)) continue;
            desiredItem = item;
            return true;
        }
        desiredItem = null;
        return false;
    }

    /// <summary>Returns the best element that passes the predicate. If several are equally good, returns the first of them.</summary>
    public static T? SelectBest<T>(this IEnumerable<T> items, IBestSelector<T> comparer, Predicate<T>? pred = null) where T : class
    {
        T? best = null;
        foreach (var item in items)
        {
            if (pred != null && !pred(item)) continue;
            if (best == null || comparer.BestSelect(best, item) == BestSelectResults.Better)
                best = item;
        }
        return best;
    }

    /// <summary>
    /// Returns the best element that passes the predicate. The comparer compares each element with the best value so far, and updates this
    /// value. The first element is taken without a comparison, so the second one is compared with <paramref name="defaultValue"/>.
    /// </summary>
    public static T? SelectBestTuple<T, B>(
        this IEnumerable<T> items, IBestSelectorTuple<T, B> comparer, B defaultValue, Predicate<T>? pred = null) where T : class
    {
        var bestValue = defaultValue;
        T? best = null;
        foreach (var item in items)
        {
            if (pred != null && !pred(item)) continue;
            if (best == null || comparer.BestSelect(true, ref bestValue, item) == BestSelectResults.Better)
                best = item;
        }
        return best;
    }

    public static IEnumerable<T> GetReverseEnumerator<T>(this IList<T> list)
    {
        for (var i = list.Count - 1; i >= 0; i--)
            yield return list[i];
    }
}
