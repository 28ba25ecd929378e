namespace Kestrine.Rules.Tools;

/// <summary>
/// Picks random items by their weights. Negative weights count as 0. If all weights are 0, nothing is picked and no random number is used.
/// </summary>
public static class WeightedRandoms
{
    public static int GetTotal<T>(IEnumerable<T> objects, Func<T, int> getWeight)
    {
        var total = 0;
        foreach (var item in objects) total += Math.Max(0, getWeight(item));
        return total;
    }

    public static T? ChooseFromWeight<T>(IEnumerable<T> objects, Func<T, int> getWeight, MorvicRandom random)
    {
        var total = GetTotal(objects, getWeight);
        if (total == 0) return default;
        var roll = random.Range(0, total);
        foreach (var item in objects)
        {
            roll -= Math.Max(0, getWeight(item));
            if (roll < 0) return item;
        }
        return default;
    }
}
