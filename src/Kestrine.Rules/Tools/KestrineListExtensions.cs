namespace Kestrine.Rules.Tools;

public static class KestrineListExtensions
{
    /// <summary>Returns a random item. The list mustn't be empty.</summary>
    public static T PickOne<T>(this IReadOnlyList<T> list, MorvicRandom morvicRandom) => list[morvicRandom.Range(0, list.Count)];

    public static void Shuffle<T>(this IList<T> list, MorvicRandom random) => list.ShuffleStable(random);
}
