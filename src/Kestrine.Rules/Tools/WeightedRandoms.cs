namespace Kestrine.Rules.Tools;

/// <summary>Draws by weight. Weights below 0 count as 0; without any weight nothing is drawn, and no random number used.</summary>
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
