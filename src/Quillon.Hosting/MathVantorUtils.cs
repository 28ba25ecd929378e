namespace Quillon.Hosting;

/// <summary>What many measured values say together. Nothing measured is 0.</summary>
public static class MathVantorUtils
{
    public static float Average(IReadOnlyCollection<float> values) => values.Count == 0 ? 0 : values.Sum() / values.Count;

    public static float Median(IReadOnlyList<float> listSorted) =>
        listSorted.Count == 0 ? 0 : (listSorted[(listSorted.Count - 1) / 2] + listSorted[listSorted.Count / 2]) * 0.5f;

    public static float MedianUnsorted(IEnumerable<float> unsortedList) => Median([.. unsortedList.Order()]);
}
