namespace Quillon.Base.Linq;

/// <summary>Reserves capacity in lists, so that appending many elements reallocates only once.</summary>
public static class ListExtensions
{
    public static void Extend<T>(this List<T> list, int capacity)
    {
        if (list.Capacity < capacity)
            list.Capacity = capacity;
    }

    public static void ExtendBy<T>(this List<T> list, int additionalCapacity) => list.Extend(list.Capacity + additionalCapacity);

    /// <summary>Reserves capacity for the elements of the other list, in addition to the existing ones.</summary>
    public static void ExtendBy<T, U>(this List<T> list, List<U> extendBy) => list.Extend(list.Count + extendBy.Count);

    public static void Select<T1, T2>(this List<T1> source, List<T2> destination, Func<T1, T2> predicate)
    {
        destination.ExtendBy(source);
        foreach (var item in source)
            destination.Add(predicate(item));
    }

    public static void Where<T>(this List<T> source, List<T> destination, Predicate<T> predicate)
    {
        destination.ExtendBy(source);
        foreach (var item in source)
            if (predicate(item))
                destination.Add(item);
    }

    public static bool ContainsItem<T>(this List<T> items, Predicate<T> pred) => items.Exists(pred);
}
