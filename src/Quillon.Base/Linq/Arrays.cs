namespace Quillon.Base.Linq;

/// <summary>Compares arrays like sets: the order of the elements doesn't matter.</summary>
public static class Arrays
{
    /// <summary>Whether a contains every element of b.</summary>
    public static bool ContainsAllFrom<T>(T[] a, T[] b) => Array.TrueForAll(b, a.Contains);

    public static bool ContainsAnyFrom<T>(T[] a, T[] b) => Array.Exists(a, b.Contains);

    /// <summary>Returns the intersection, despite its name: all elements of a that b contains, too.</summary>
    public static T[] GetUnionArray<T>(T[] a, T[] b) => Array.FindAll(a, b.Contains);

    /// <summary>Whether a contains every element of b, and both have the same length.</summary>
    public static bool IsIdenticalTo<T>(T[] a, T[] b) => a.Length == b.Length && ContainsAllFrom(a, b);
}

public static class ArrayHelpers
{
    /// <summary>Compares the arrays element by element. Two null arrays are equal.</summary>
    public static bool ArraysEqual<T>(T[]? a1, T[]? a2) => a1 == a2 || a1 != null && a2 != null && Enumerable.SequenceEqual(a1, a2);
}
