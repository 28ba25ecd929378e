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

    /// <summary>The best element that passes; the first of equally good ones.</summary>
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
    /// Like <see cref="SelectBest"/>, but the comparer keeps a best value, and compares each element with that. It isn't called for the
    /// first element.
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
