/*
 * Defines value types for one to eight items, which also implement the runtime's ITuple interface.
 * Each type stores its items in settable properties, and its indexer maps the zero-based position
 * to them, so Length and the indexer's cases must agree. Being structs, they are copied on
 * assignment, and changing a copy leaves the source as it was. Create is a shorthand for the
 * constructor.
 */
using System.Runtime.CompilerServices;

namespace Quillon.Base.Collections;

// Mutable tuples. Their items can also be read by position, without knowing their types. For three or more items, Create ignores the type
// arguments of the tuple: Tuple<int, int, int>.Create("a", "b", "c") returns a tuple of three strings.

public struct Tuple<T1>(T1 item1) : ITuple
{
    /// <summary>
    /// The initializer runs only with the constructor that takes the item. A default tuple holds
    /// default values.
    /// </summary>
    public T1 Item1 { get; set; } = item1;
    public readonly int Length => 1;
    /// <summary>
    /// Position 0 is Item1. A value type is boxed on each read, and a negative position throws as
    /// well.
    /// </summary>
    public readonly object? this[int index] => index switch { 0 => Item1, _ => throw new IndexOutOfRangeException() };
    /// <summary>
    /// Uses the struct's own type argument, so Tuple&lt;long&gt;.Create(1) converts the 1 and
    /// stores a long.
    /// </summary>
    public static Tuple<T1> Create(T1 item1) => new(item1);
}

public struct Tuple<T1, T2>(T1 item1, T2 item2) : ITuple
{
    public T1 Item1 { get; set; } = item1;
    public T2 Item2 { get; set; } = item2;
    public readonly int Length => 2;
    /// <summary>
    /// Each case is converted to object by itself, so an int next to a long is still returned as a
    /// boxed int.
    /// </summary>
    public readonly object? this[int index] => index switch { 0 => Item1, 1 => Item2, _ => throw new IndexOutOfRangeException() };
    public static Tuple<T1, T2> Create(T1 item1, T2 item2) => new(item1, item2);
}

/// <summary>
/// Converting a tuple to ITuple or object boxes a copy. Items that are set on the variable later
/// don't show up there.
/// </summary>
public struct Tuple<T1, T2, T3>(T1 item1, T2 item2, T3 item3) : ITuple
{
    public T1 Item1 { get; set; } = item1;
    public T2 Item2 { get; set; } = item2;
    public T3 Item3 { get; set; } = item3;
    public readonly int Length => 3;
    public readonly object? this[int index] =>
        index switch { 0 => Item1, 1 => Item2, 2 => Item3, _ => throw new IndexOutOfRangeException() };
    /// <summary>
    /// The types come from the arguments: Tuple&lt;long, long, long&gt;.Create(1, 2, 3) returns a
    /// tuple of three ints. Use the constructor to get longs.
    /// </summary>
    public static Tuple<U1, U2, U3> Create<U1, U2, U3>(U1 item1, U2 item2, U3 item3) => new(item1, item2, item3);
}

public struct Tuple<T1, T2, T3, T4>(T1 item1, T2 item2, T3 item3, T4 item4) : ITuple
{
    public T1 Item1 { get; set; } = item1;
    public T2 Item2 { get; set; } = item2;
    public T3 Item3 { get; set; } = item3;
    public T4 Item4 { get; set; } = item4;
    /// <summary>
    /// A positional pattern on an ITuple or object reference compares Length before it reads the
    /// items, so a wrong number here would make such patterns fail or throw.
    /// </summary>
    public readonly int Length => 4;
    public readonly object? this[int index] =>
        index switch { 0 => Item1, 1 => Item2, 2 => Item3, 3 => Item4, _ => throw new IndexOutOfRangeException() };
    public static Tuple<U1, U2, U3, U4> Create<U1, U2, U3, U4>(U1 item1, U2 item2, U3 item3, U4 item4) => new(item1, item2, item3, item4);
}

/// <summary>
/// Another item would need a type parameter, a constructor parameter, a property, a case in the
/// indexer, a higher Length and a change to Create.
/// </summary>
public struct Tuple<T1, T2, T3, T4, T5>(T1 item1, T2 item2, T3 item3, T4 item4, T5 item5) : ITuple
{
    public T1 Item1 { get; set; } = item1;
    public T2 Item2 { get; set; } = item2;
    public T3 Item3 { get; set; } = item3;
    public T4 Item4 { get; set; } = item4;
    public T5 Item5 { get; set; } = item5;
    public readonly int Length => 5;
    public readonly object? this[int index] =>
        index switch { 0 => Item1, 1 => Item2, 2 => Item3, 3 => Item4, 4 => Item5, _ => throw new IndexOutOfRangeException() };
    public static Tuple<U1, U2, U3, U4, U5> Create<U1, U2, U3, U4, U5>(U1 item1, U2 item2, U3 item3, U4 item4, U5 item5) =>
        new(item1, item2, item3, item4, item5);
}

public struct Tuple<T1, T2, T3, T4, T5, T6>(T1 item1, T2 item2, T3 item3, T4 item4, T5 item5, T6 item6) : ITuple
{
    public T1 Item1 { get; set; } = item1;
    public T2 Item2 { get; set; } = item2;
    public T3 Item3 { get; set; } = item3;
    public T4 Item4 { get; set; } = item4;
    public T5 Item5 { get; set; } = item5;
    public T6 Item6 { get; set; } = item6;
    public readonly int Length => 6;
    /// <summary>
    /// The last valid position is Length - 1, here 5 for Item6.
    /// </summary>
    public readonly object? this[int index] =>
        index switch { 0 => Item1, 1 => Item2, 2 => Item3, 3 => Item4, 4 => Item5, 5 => Item6, _ => throw new IndexOutOfRangeException() };
    public static Tuple<U1, U2, U3, U4, U5, U6> Create<U1, U2, U3, U4, U5, U6>(
        U1 item1, U2 item2, U3 item3, U4 item4, U5 item5, U6 item6) =>
        new(item1, item2, item3, item4, item5, item6);
}

public struct Tuple<T1, T2, T3, T4, T5, T6, T7>(T1 item1, T2 item2, T3 item3, T4 item4, T5 item5, T6 item6, T7 item7) : ITuple
{
    public T1 Item1 { get; set; } = item1;
    public T2 Item2 { get; set; } = item2;
    public T3 Item3 { get; set; } = item3;
    public T4 Item4 { get; set; } = item4;
    public T5 Item5 { get; set; } = item5;
    public T6 Item6 { get; set; } = item6;
    public T7 Item7 { get; set; } = item7;
    public readonly int Length => 7;
    public readonly object? this[int index] =>
        index switch
        {
            0 => Item1, 1 => Item2, 2 => Item3, 3 => Item4, 4 => Item5, 5 => Item6, 6 => Item7, _ => throw new IndexOutOfRangeException(),
        };
    /// <summary>
    /// The result fits a variable of the type on which Create is called only if the inferred types
    /// are the same as that type's arguments.
    /// </summary>
    public static Tuple<U1, U2, U3, U4, U5, U6, U7> Create<U1, U2, U3, U4, U5, U6, U7>(
        U1 item1, U2 item2, U3 item3, U4 item4, U5 item5, U6 item6, U7 item7) =>
        new(item1, item2, item3, item4, item5, item6, item7);
}

/// <summary>
/// Unlike in System.Tuple, whose eighth type argument must itself be a tuple with the remaining
/// items, T8 is an ordinary item here and counts as one in Length.
/// </summary>
public struct Tuple<T1, T2, T3, T4, T5, T6, T7, T8>(T1 item1, T2 item2, T3 item3, T4 item4, T5 item5, T6 item6, T7 item7, T8 item8) : ITuple
{
    public T1 Item1 { get; set; } = item1;
    public T2 Item2 { get; set; } = item2;
    public T3 Item3 { get; set; } = item3;
    public T4 Item4 { get; set; } = item4;
    public T5 Item5 { get; set; } = item5;
    public T6 Item6 { get; set; } = item6;
    public T7 Item7 { get; set; } = item7;
    public T8 Item8 { get; set; } = item8;
    public readonly int Length => 8;
    public readonly object? this[int index] =>
        index switch
        {
            0 => Item1, 1 => Item2, 2 => Item3, 3 => Item4, 4 => Item5, 5 => Item6, 6 => Item7, 7 => Item8, _ =>
                throw new IndexOutOfRangeException(),
        };
    public static Tuple<U1, U2, U3, U4, U5, U6, U7, U8> Create<U1, U2, U3, U4, U5, U6, U7, U8>(
        U1 item1, U2 item2, U3 item3, U4 item4, U5 item5, U6 item6, U7 item7,
        U8 item8) => new(item1, item2, item3, item4, item5, item6, item7, item8);
}
