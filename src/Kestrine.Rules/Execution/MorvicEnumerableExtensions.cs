namespace Kestrine.Rules.Execution;

/// <summary>
/// Draws from sequences the same way on device and server. An item's percent is a share of the whole that it gets outright; what the
/// percents leave is shared by weight. The empty weight stands for drawing nothing.
/// </summary>
public static class MorvicEnumerableExtensions
{
    /// <summary>Draws one number, unless there is no sequence. Both callbacks are asked twice for each item.</summary>
    public static Optional<T> SelectWeighted<T>(
        this IEnumerable<T>? items, MorvicRandom random, Func<T, float> getWeighting, Func<T, float> getPercent, Func<T, bool>? pred = null,
        float emptyWeight = 0)
    {
        if (items == null) return default;
        var list = items as IReadOnlyList<T> ?? [.. items];
        var index = list.SelectWeightedIndex(random, getWeighting, getPercent, pred, null, emptyWeight);
        return index < 0 ? default : new(list[index], true);
    }

    /// <summary>Each present item has the same chance.</summary>
    public static Optional<T> SelectRandom<T>(this IEnumerable<T>? items, MorvicRandom random) =>
        items.SelectWeighted(random, static _ => 1, static _ => 0);

    /// <summary>The chance of each item, by weight alone. The chance of drawing nothing isn't listed, but lowers the others.</summary>
    public static Dictionary<T, float> GetSelectionChances<T>(
        this IEnumerable<T>? items, Func<T, float> getWeighting, Func<T, bool>? pred = null, float emptyWeight = 0) where T : notnull
    {
        Dictionary<T, float> chances = [];
        var total = emptyWeight;
        foreach (var item in items ?? [])
        {
            if (item == null || pred?.Invoke(item) == false) continue;
            var weight = getWeighting(item);
            chances[item] = chances.GetValueOrDefault(item) + weight;
            total += weight;
        }
        foreach (var item in chances.Keys) chances[item] /= total;
        return chances;
    }

    public static HashSet<T> GetSelectionOptions<T>(this IEnumerable<T>? items, Func<T, bool>? pred = null) =>
        [.. (items ?? []).Where(item => item != null && pred?.Invoke(item) != false)];
}
