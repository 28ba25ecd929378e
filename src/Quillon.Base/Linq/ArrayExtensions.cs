using System.Diagnostics.CodeAnalysis;

namespace Quillon.Base.Linq;

/// <summary>Searches arrays, and grows or shrinks them by storing a new array in the caller's variable. A null array stays null.</summary>
public static class ArrayExtensions
{
    public static void ForEach<T>(this T[] arr, Action<T> action) => Array.ForEach(arr, action);

    public static IEnumerator<T> GetEnumeratorT<T>(this T[] arr) => ((IEnumerable<T>)arr).GetEnumerator();

    public static bool Exists<T>(this T[] arr, Predicate<T> match) => Array.Exists(arr, match);

    public static T? Find<T>(this T[] arr, Predicate<T> match) => Array.Find(arr, match);

    public static T[] FindAll<T>(this T[] arr, Predicate<T> match) => Array.FindAll(arr, match);

    public static bool ContainsItem<T>(this T[] items, Predicate<T> pred) => Array.Exists(items, pred);

    public static int IndexOf<T>(this T[] arr, T match) => Array.IndexOf(arr, match);

    public static bool Contains<T>(this T[] arr, T match) => Array.IndexOf(arr, match) >= 0;

    /// <summary>
    /// Returns a new array without the first equal element. The old one isn't changed, so this can be called while it is enumerated.
    /// </summary>
    public static T[] Without<T>(this T[] arr, T item)
    {
        var index = Array.IndexOf(arr, item);
        return index < 0 ? arr : [.. arr.AsSpan(0, index), .. arr.AsSpan(index + 1)];
    }

    // These methods store a new array in the caller's variable. Nothing else should use the old array afterwards, since a removal may have
    // shifted its elements.

    public static void ClearArray<T>([NotNullIfNotNull(nameof(source))] ref T[]? source)
    {
        if (source is { Length: > 0 })
            source = [];
    }

    public static void RemoveIndexFromArray<T>([NotNullIfNotNull(nameof(source))] ref T[]? source, int index)
    {
        if (source == null) return;
        Array.Copy(source, index + 1, source, index, source.Length - 1 - index);
        Array.Resize(ref source, source.Length - 1);
    }

    public static void RemoveFromArray<T>([NotNullIfNotNull(nameof(source))] ref T[]? source, T toRemove)
    {
        var index = source == null ? -1 : Array.IndexOf(source, toRemove);
        if (index >= 0)
            RemoveIndexFromArray(ref source, index);
    }

    /// <summary>For each entry of <paramref name="toRemove"/>, removes one equal element.</summary>
    public static void RemoveFromArray<T>([NotNullIfNotNull(nameof(source))] ref T[]? source, IList<T>? toRemove)
    {
        if (source == null || toRemove.IsNullOrEmpty()) return;
        List<T> kept = [.. source];
        foreach (var item in toRemove)
            kept.Remove(item);
        if (kept.Count != source.Length)
            source = [.. kept];
    }

    public static void AddToArray<T>([NotNullIfNotNull(nameof(source))] ref T[]? source, T? toAdd)
    {
        if (source != null && toAdd != null)
            source = [.. source, toAdd];
    }

    public static void AddToArray<T>([NotNullIfNotNull(nameof(source))] ref T[]? source, IEnumerable<T>? toAdd)
    {
        if (source == null || toAdd == null) return;
        T[] added = [.. toAdd];
        if (added.Length > 0)
            source = [.. source, .. added];
    }

    /// <summary>Returns a new array with the object inserted at the position, or at the end if that is -1.</summary>
    public static Array InsertInArray(this Array array, object? newObject, int position)
    {
        var length = array.GetLength(0);
        var at = position == -1 ? length : position;
        var result = Array.CreateInstance(array.GetType().GetElementType()!, length + 1);
        Array.Copy(array, 0, result, 0, at);
        result.SetValue(newObject, at);
        Array.Copy(array, at, result, at + 1, length - at);
        return result;
    }
}
