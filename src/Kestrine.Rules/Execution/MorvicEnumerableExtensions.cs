namespace Kestrine.Rules.Execution;

/// <summary>
/// Draws items from sequences, with the same result on device and server. An item's percent is its fixed chance. The remaining chance is
/// divided by weight. The empty weight is for drawing nothing.
/// </summary>
public static class MorvicEnumerableExtensions
{
    /// <summary>
    /// Draws an item. This uses one random number, unless the sequence is null. The callbacks may be called twice for the same item.
    /// </summary>
    public static Optional<T> SelectWeighted<T>(
        this IEnumerable<T>? items, MorvicRandom random, Func<T, float> getWeighting, Func<T, float> getPercent, Func<T, bool>? pred = null,
        float emptyWeight = 0)
    {
        if (items == null) return default;
        var list = items as IReadOnlyList<T> ?? [.. items];
        var index = list.SelectWeightedIndex(random, getWeighting, getPercent, pred, null, emptyWeight);
        return index < 0 ? default : new(list[index], true);
    }

    /// <summary>Draws an item. All items that aren't null have the same chance.</summary>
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
