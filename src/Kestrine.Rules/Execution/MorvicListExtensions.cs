namespace Kestrine.Rules.Execution;

public static class MorvicListExtensions
{
    /// <summary>The index of the item that <see cref="MorvicEnumerableExtensions.SelectWeighted"/> would draw; -1 for nothing.</summary>
    public static int SelectWeightedIndex<T>(
        this IReadOnlyList<T>? items, MorvicRandom random, Func<T, float> getWeighting, Func<T, float> getPercent,
        Func<T, bool>? itemPred = null, Func<int, bool>? indexPred = null, float emptyWeight = 0)
    {
        if (items == null) return -1;
        float total = emptyWeight, percents = 0;
        for (var i = 0; i < items.Count; i++)
        {
            if (!TakesPart(i)) continue;
            total += getWeighting(items[i]);
            percents += getPercent(items[i]);
        }
        var roll = random.Range(0, total);
        if (roll < emptyWeight) return -1;

        var reached = emptyWeight;
        for (var i = 0; i < items.Count; i++)
        {
            if (!TakesPart(i)) continue;
            float byWeight = (1 - percents) * getWeighting(items[i]), outright = total * getPercent(items[i]);
            reached += byWeight + outright;
            if (roll < reached) return i;
        }
        return -1;

        bool TakesPart(int i) => items[i] != null && itemPred?.Invoke(items[i]) != false && indexPred?.Invoke(i) != false;
    }

    /// <summary>Removes a random item from the list, and returns it.</summary>
    public static T? PopRandom<T>(this List<T> items, MorvicRandom random)
    {
        var index = items.SelectWeightedIndex(random, static _ => 1, static _ => 0);
        if (index < 0) return default;
        var item = items[index];
        items.RemoveAt(index);
        return item;
    }

    /// <summary>Shuffles the list. The same seed always gives the same order.</summary>
    public static void ShuffleStable<T>(this IList<T> list, MorvicRandom random)
    {
        for (var n = list.Count; n > 1;)
        {
            var k = random.Range(0, n--);
            (list[k], list[n]) = (list[n], list[k]);
        }
    }

    public static int FindIndex<T>(this IReadOnlyList<T>? elements, Func<T, bool> pred)
    {
        for (var i = 0; i < elements?.Count; i++)
            if (pred(elements[i])) return i;
        return -1;
    }

    public static T? GetArraySafe<T>(this IReadOnlyList<T>? elements, int index) =>
        index >= 0 && index < elements?.Count ? elements[index] : default;

    /// <summary>Returns the first or last item if the index is out of range.</summary>
    public static T? GetArraySafeClamped<T>(this IReadOnlyList<T>? elements, int index) =>
        GetArraySafe(elements, MorvicMath.Clamp(index, 0, (elements?.Count ?? 0) - 1));

    /// <summary>Wraps around: the last item is followed by the first.</summary>
    public static T? GetArraySafeRepeated<T>(this IReadOnlyList<T>? elements, int index) =>
        GetArraySafe(elements, Repeat(index, elements?.Count ?? 0));

    /// <summary>The remainder of t divided by the length. It keeps t's sign.</summary>
    public static int Repeat(int t, int length) => length == 0 ? t : t % length;
}
