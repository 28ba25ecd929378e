/*
 * Adds tolerant index access, searches, selection of the best elements and in-place changes to
 * IList<T>. Overloads that take a value or a predicate mostly wrap it in a struct functor and pass
 * it to a generic overload, which holds the loop. RemoveAll, WhereMutate and the RemoveFast with a
 * maximum all end in RemoveScan, and both ForEach methods in Visit. Functors are passed by value,
 * so a caller sees changes of their state only through objects they refer to. Many loops read
 * Count once, so a functor must not change the list's length.
 */
using System.Diagnostics.CodeAnalysis;

namespace Quillon.Base.Linq;

/// <summary>
/// Searches and changes lists. Methods with "Fast" in their name move the last element into the gap after a removal, so they don't keep the
/// order.
/// </summary>
public static class IListExtensions
{
    /// <summary>
    /// The type name is qualified because inside this class the simple name Random finds the
    /// extension method. Several threads may use the shared instance at once, unlike a Random that
    /// a caller creates.
    /// </summary>
    public static readonly Random RNG = System.Random.Shared;

    // Access

    public static bool IsEmpty<T>(this IList<T> list) => list.Count == 0;

    public static bool IsNullOrEmpty<T>([NotNullWhen(false)] this IList<T>? list) => list == null || list.Count == 0;

    public static bool IsValid<T>([NotNullWhen(true)] this IList<T>? list) => list is { Count: > 0 };

    public static int LastIndex<T>(this IList<T> list) => list.Count - 1;

    public static T Front<T>(this IList<T> list) => list[0];

    public static T Back<T>(this IList<T> list) => list[list.Count - 1];

    public static T? GetSafe<T>(this IList<T>? elements, int index) where T : class =>
        elements != null && elements.GetSafe(index, out var element) ? element : null;

    /// <summary>
    /// False can also mean that the slot exists but holds null, so the result doesn't tell a bad
    /// index from an empty slot.
    /// </summary>
    public static bool GetSafe<T>(this IList<T>? elements, int index, [NotNullWhen(true)] out T? element) where T : class
    {
        element = elements != null && index >= 0 && index < elements.Count ? elements[index] : null;
        return element != null;
    }

    public static T? GetSafeClamped<T>(this IList<T>? elements, int index) where T : class =>
        elements != null && elements.GetSafeClamped(index, out var element) ? element : null;

    /// <summary>
    /// With three elements, index 9 becomes 2 and -4 becomes 0. An empty or null list gives index
    /// 0, which GetSafe then rejects.
    /// </summary>
    public static bool GetSafeClamped<T>(this IList<T>? elements, int index, [NotNullWhen(true)] out T? element) where T : class =>
        elements.GetSafe(Math.Max(0, Math.Min(index, (elements?.Count ?? 0) - 1)), out element);

    public static T? GetSafeWrapped<T>(this IList<T>? elements, int index) where T : class =>
        elements != null && elements.GetSafeWrapped(index, out var element) ? element : null;

    public static bool GetSafeWrapped<T>(this IList<T>? elements, int index, [NotNullWhen(true)] out T? element) where T : class
    {
        var count = elements?.Count ?? 0;
        // The remainder takes the sign of the index. With three elements, 7 gives 1, but -1 gives
        // -1, and adding the count makes that 2. The test for 0 prevents a division by zero.
        var wrapped = count == 0 ? 0 : index % count;
        return elements.GetSafe(wrapped < 0 ? wrapped + count : wrapped, out element);
    }

    // Search

    public static T? Find<T, F>(this IList<T> list, F functor) where F : struct, IFindFunctor<T> =>
        list.IndexOf(functor) is var i and >= 0 ? list[i] : default;

    /// <summary>
    /// Returns the stored element, not the argument. If T is int, a search for 0 gives 0 whether it
    /// is found or not; Exists tells the difference.
    /// </summary>
    public static T? Find<T>(this IList<T> list, T value) => list.Find(new SimpleFindFunctor<T>(value));

    public static T? FindLast<T, F>(this IList<T> list, F functor) where F : struct, IFindFunctor<T> =>
        list.LastIndexOf(functor) is var i and >= 0 ? list[i] : default;

    public static T? FindLast<T>(this IList<T> list, T value) => list.FindLast(new SimpleFindFunctor<T>(value));

    public static bool Exists<T, F>(this IList<T> list, F functor) where F : struct, IFindFunctor<T> => list.IndexOf(functor) >= 0;

    public static bool Exists<T>(this IList<T> list, T value) => list.Exists(new SimpleFindFunctor<T>(value));

    /// <summary>
    /// Accepts a null list and returns -1 for it: the call is skipped, and ?? replaces the missing
    /// result.
    /// </summary>
    public static int IndexOf<T>(this IList<T>? list, Predicate<T> predicate) => list?.IndexOf(new PredicateFunctor<T>(predicate)) ?? -1;

    public static int IndexOf<T, F>(this IList<T> list, F functor) where F : struct, IFindFunctor<T>
    {
        var count = list.Count;
        for (var i = 0; i < count; i++)
            if (functor.CompareItem(list[i])) return i;
        return -1;
    }

    /// <summary>
    /// IList&lt;T&gt; has an IndexOf of its own, which takes precedence in calls such as
    /// list.IndexOf(item) in RemoveFast. This one compares with the default equality comparer.
    /// </summary>
    public static int IndexOf<T>(this IList<T> list, T value) => list.IndexOf(new SimpleFindFunctor<T>(value));

    public static int LastIndexOf<T, F>(this IList<T> list, F functor) where F : struct, IFindFunctor<T> =>
        list.LastIndexOf(functor, 0, list.Count - 1);

    public static int LastIndexOf<T>(this IList<T> list, T value) => list.LastIndexOf(new SimpleFindFunctor<T>(value));

    /// <summary>Scans from <paramref name="lastIndex"/> down to <paramref name="startIndex"/>, both included.</summary>
    public static int LastIndexOf<T, F>(this IList<T> list, F functor, int startIndex, int lastIndex) where F : struct, IFindFunctor<T>
    {
        for (var i = lastIndex; i >= startIndex; i--)
            if (functor.CompareItem(list[i])) return i;
        return -1;
    }

    public static int LastIndexOf<T>(this IList<T> list, T value, int startIndex, int lastIndex) =>
        list.LastIndexOf(new SimpleFindFunctor<T>(value), startIndex, lastIndex);

    public static int NumberOf<T>(this IList<T> source, Predicate<T> predicate) => source.NumberOf(new PredicateFunctor<T>(predicate));

    public static int NumberOf<T, F>(this IList<T> source, F functor) where F : struct, IFindFunctor<T>
    {
        var number = 0;
        var count = source.Count;
        for (var i = 0; i < count; i++)
            if (functor.CompareItem(source[i]))
                number++;
        return number;
    }

    public static int NumberOf<T>(this IList<T> source, T item) => source.NumberOf(new SimpleFindFunctor<T>(item));

    // Selection

    public static T? Best<T, F>(this IList<T> list, F functor) where F : struct, ICompareFunctor<T>
    {
        var count = list.Count;
        if (count == 0) return default;
        var best = list[0];
        for (var i = 1; i < count; i++)
            best = functor.Compare(best, list[i]);
        return best;
    }

    public static int MinBy(this IList<int> list) => list.Best(new MinByIntComparison());
    public static int MaxBy(this IList<int> list) => list.Best(new MaxByIntComparison());
    public static float MinBy(this IList<float> list) => list.Best(new MinByFloatComparison());
    public static float MaxBy(this IList<float> list) => list.Best(new MaxByFloatComparison());
    /// <summary>
    /// Between equal elements, the comparison functors of MinBy and MaxBy return the later one, so
    /// the last of them wins. An empty list gives null here, but 0 in the overloads for numbers.
    /// </summary>
    public static T? MinBy<T>(this IList<T> list) where T : class, IComparable<T> => list.Best(new MinByComparison<T>());
    public static T? MaxBy<T>(this IList<T> list) where T : class, IComparable<T> => list.Best(new MaxByComparison<T>());

    /// <summary>
    /// Returns all elements that are as good as the best one. The list belongs to the functor, and is overwritten by its next use.
    /// </summary>
    public static IList<T> AllBest<T, F>(this IList<T> list, F functor) where F : struct, IAllBestElementFunctor<T>
    {
        var best = functor.BestElements;
        best.Clear();
        var count = list.Count;
        for (var i = 0; i < count; i++)
        {
            // With 3, 5, 5, 4 and a functor that looks for the maximum, the first 5 is NewBest and
            // discards the 3, the second 5 is Add, and 4 is Skip.
            var result = functor.IsBest(list[i]);
            if (result == AllBestResult.Skip) continue;
            if (result == AllBestResult.NewBest)
                best.Clear();
            best.Add(list[i]);
        }
        return best;
    }

    /// <summary>Returns the index of the best element, or -1 if there is none.</summary>
    public static int SelectBestIndex<T, B>(
        this IList<T> items, IBestSelectorTuple<T, B> comparer, B defaultValue, Predicate<T>? pred = null)
    {
        var bestValue = defaultValue;
        var result = -1;
        for (var i = 0; i < items.Count; i++)
        {
            var item = items[i];
            if (pred != null && !pred(item)) continue;
            // Unlike SelectBestTuple, this passes the first element to the comparer too, with
            // false for bestSet, so the comparer can set bestValue or turn the element down. Same
            // doesn't replace the result, so the earlier of two equal elements stays.
            if (comparer.BestSelect(result >= 0, ref bestValue, item) == BestSelectResults.Better)
                result = i;
        }
        return result;
    }

    /// <summary>
    /// Appends to the destination without clearing it. Count is read before the loop, so the loop
    /// ends even if both arguments are the same list.
    /// </summary>
    public static IList<T2> Select<T1, T2, F>(this IList<T1> source, IList<T2> destination, F predicate)
        where F : struct, ISelectFunctor<T1, T2>
    {
        var count = source.Count;
        for (var i = 0; i < count; i++)
            destination.Add(predicate.Transform(source[i]));
        return destination;
    }

    public static IList<T> Where<T, F>(this IList<T> source, IList<T> destination, F predicate) where F : struct, IFindFunctor<T>
    {
        var count = source.Count;
        for (var i = 0; i < count; i++)
            if (predicate.CompareItem(source[i]))
                destination.Add(source[i]);
        return destination;
    }

    /// <summary>Appends all elements that the destination doesn't contain yet.</summary>
    public static IList<T> Distinct<T>(this IList<T> source, IList<T> destination)
    {
        var count = source.Count;
        // Looking in the growing destination also drops repeats within the source: 1, 1, 2 added
        // to an empty list gives 1, 2.
        for (var i = 0; i < count; i++)
            if (!destination.Contains(source[i]))
                destination.Add(source[i]);
        return destination;
    }

    /// <summary>Removes repeated values. The order of the others may change.</summary>
    public static void DistinctMutate<T>(this IList<T> source)
    {
        // Goes backwards because RemoveAtFast fills the gap from the end. The element moved there
        // was already checked and has no equal one before it, so it needs no second check. For
        // example, 1, 1, 2, 3 becomes 1, 3, 2.
        for (var i = source.Count - 1; i > 0; i--)
            if (source.LastIndexOf(source[i], 0, i - 1) >= 0)
                source.RemoveAtFast(i);
    }

    // Changes

    public static void Push<T>(this IList<T> list, T item) => list.Add(item);

    public static T Pop<T>(this IList<T> list)
    {
        var last = list.Back();
        list.RemoveAt(list.Count - 1);
        return last;
    }

    public static void Swap<T>(this IList<T> list, int indexA, int indexB) => (list[indexA], list[indexB]) = (list[indexB], list[indexA]);

    public static void SwapWithBack<T>(this IList<T> list, int index) => list.Swap(index, list.Count - 1);

    /// <summary>
    /// For a list of int, a call with an int argument chooses the overload that takes an index, not
    /// this one.
    /// </summary>
    public static void SwapWithBack<T>(this IList<T> list, T item)
    {
        var index = list.IndexOf(item);
        if (index >= 0)
            list.SwapWithBack(index);
    }

    /// <summary>
    /// No elements are shifted, so the position doesn't affect the cost. Removing index 0 from 1,
    /// 2, 3 swaps to 3, 2, 1 and then pops the 1.
    /// </summary>
    public static void RemoveAtFast<T>(this IList<T> list, int index)
    {
        list.SwapWithBack(index);
        list.Pop();
    }

    public static void RemoveFast<T>(this IList<T> list, T item)
    {
        var index = list.IndexOf(item);
        if (index >= 0)
            list.RemoveAtFast(index);
    }

    public static void RemoveFast<T>(this IList<T> list, Predicate<T> predicate)
    {
        var index = list.IndexOf(predicate);
        if (index >= 0)
            list.RemoveAtFast(index);
    }

    /// <summary>
    /// Removes elements that are equal to the item, but only up to a maximum number. If that is negative, removes all of them.
    /// </summary>
    public static void RemoveFast<T>(this IList<T> list, T item, int maxNumElementsToRemove) =>
        RemoveScan(list, new SimpleFindFunctor<T>(item), whenMatching: true, maxNumElementsToRemove);

    public static void RemoveAll<T, F>(this IList<T> list, F functor) where F : struct, IFindFunctor<T> =>
        RemoveScan(list, functor, whenMatching: true);

    public static void RemoveAll<T>(this IList<T> list, T value) => list.RemoveAll(new SimpleFindFunctor<T>(value));

    /// <summary>Keeps only the matching elements.</summary>
    public static void WhereMutate<T>(this IList<T> source, Predicate<T> predicate) =>
        source.WhereMutate(new PredicateFunctor<T>(predicate));

    public static void WhereMutate<T, F>(this IList<T> source, F functor) where F : struct, IFindFunctor<T> =>
        RemoveScan(source, functor, whenMatching: false);

    public static void InsertIntoSortedList<T>(this IList<T> list, T value) where T : IComparable<T> =>
        list.InsertIntoSortedList(value, Order<T>.Ascending);

    /// <summary>
    /// The outer class isn't generic, so a separate field for each T needs a generic class of its
    /// own.
    /// </summary>
    static class Order<T>
    {
        // Cached for each type: a method group would allocate a delegate for each call.
        public static readonly Comparison<T> Ascending = Comparer<T>.Default.Compare;
    }

    /// <summary>
    /// Inserts the value at its place in a sorted list. If the list contains equal elements, the value is inserted before one of them, but
    /// not always before the first.
    /// </summary>
    public static void InsertIntoSortedList<T>(this IList<T> list, T value, Comparison<T> comparison)
    {
        // The list must already be sorted by the same comparison. Elements before low are smaller
        // than the value, and those from high on are greater. For 25 in 10, 20, 30, low becomes 2,
        // then high becomes 2, and the value goes there.
        var low = 0;
        var high = list.Count;
        while (low < high)
        {
            var middle = low + (high - low) / 2;
            var order = comparison(list[middle], value);
            // In 5, 5, 5 the first probe, at index 1, already matches, so another 5 is inserted
            // there.
            if (order == 0)
            {
                low = middle;
                break;
            }
            if (order < 0)
                low = middle + 1;
            else
                high = middle;
        }

        list.Insert(low, value);
    }

    public static void ForEach<T, F>(this IList<T> list, F functor) where F : struct, IForEachFunctor<T>
    {
        var count = list.Count;
        for (var i = 0; i < count; i++)
            Visit(list, i, ref functor);
    }

    public static void ForEachReverse<T, F>(this IList<T> list, F functor) where F : struct, IForEachFunctor<T>
    {
        for (var i = list.Count - 1; i >= 0; i--)
            Visit(list, i, ref functor);
    }

    public static void Shuffle<T>(this IList<T> list, Random? randomNumberGenerator = null)
    {
        var random = randomNumberGenerator ?? RNG;
        // Each round picks one of the first n elements and puts it in slot n - 1, which later
        // rounds don't touch. The pick may be that slot itself; otherwise no element could keep
        // its place, and some orders would never occur.
        for (var n = list.Count; n > 1; n--)
            list.Swap(random.Next(n), n - 1);
    }

    /// <summary>Shuffles the list. The same seed always gives the same order.</summary>
    public static void Shuffle<T>(this IList<T> list, int seed) => list.Shuffle(new Random(seed));

    public static T? Random<T>(this IList<T> source, Random? randomNumberGenerator = null) =>
        source.Count == 0 ? default : source[(randomNumberGenerator ?? RNG).Next(source.Count)];

    /// <summary>
    /// The indexer returns a copy if T is a value type, so the changed item must be written back.
    /// The functor comes by ref so that its state, such as a running sum, carries over to the next
    /// element.
    /// </summary>
    static void Visit<T, F>(IList<T> list, int index, ref F functor) where F : struct, IForEachFunctor<T>
    {
        var item = list[index];
        functor.ForEachElement(ref item);
        list[index] = item;
    }

    /// <summary>
    /// A negative maximum counts down away from 0 and so sets no limit, while 0 removes nothing.
    /// </summary>
    static void RemoveScan<T, F>(IList<T> list, F functor, bool whenMatching, int maximum = -1) where F : struct, IFindFunctor<T>
    {
        var count = list.Count;
        for (var i = 0; i < count && maximum != 0;)
        {
            if (functor.CompareItem(list[i]) != whenMatching)
            {
                i++;
                continue;
            }
            // The index stays the same, because the former last element is now in this slot and
            // hasn't been checked yet. Removing each 1 from 1, 2, 1, 3 gives 3, 2, 1 and then 3,
            // 2.
            list.RemoveAtFast(i);
            count--;
            maximum--;
        }
    }

    /// <summary>
    /// Lets the overloads that take a delegate share the loops written for functors.
    /// </summary>
    readonly struct PredicateFunctor<T>(Predicate<T> predicate) : IFindFunctor<T>
    {
        public bool CompareItem(T item) => predicate(item);
    }
}
