/*
 * Checks the collections mostly at their edges: full, empty, wrapped round, or given an index out
 * of range. The deque is compared with a List after each random step, while the other tests follow
 * short fixed sequences whose later checks depend on the earlier changes. The expected values also
 * fix behaviour that differs from List, such as which exception is thrown.
 */
using System.Runtime.CompilerServices;

namespace Quillon.Base.Tests.Collections;

public sealed class CollectionsTests
{
    [Fact]
    public void A_deque_behaves_like_a_list()
    {
        Random random = new(1);
        List<int> expected = [];
        // Starting without capacity makes the deque grow from nothing.
        Deque<int> deque = new(0);
        for (var i = 0; i < 20_000; i++)
        {
            var place = random.Next(expected.Count + 1);
            // Above 40 elements only the removals 4 to 7 are drawn, so the size stays at most 43
            // and the deque keeps growing and shrinking.
            switch (random.Next(expected.Count > 40 ? 4 : 0, 8))
            {
                case 0: deque.PushFront(i); expected.Insert(0, i); break;
                case 1: deque.PushBack(i); expected.Add(i); break;
                case 2: deque.Insert(place, i); expected.Insert(place, i); break;
                case 3: deque.InsertRange(place, [i, i, -i]); expected.InsertRange(place, [i, i, -i]); break;
                case 4 when expected.Count > 0: Assert.Equal(expected[0], deque.PopFront()); expected.RemoveAt(0); break;
                case 5 when expected.Count > 0: Assert.Equal(expected[^1], deque.PopBack()); expected.RemoveAt(expected.Count - 1); break;
                case 6 when place < expected.Count: deque.RemoveAt(place); expected.RemoveAt(place); break;
                case 7:
                    // At the end, place equals Count, so the limit is 1 and count is 0.
                    var count = random.Next(Math.Min(4, expected.Count - place + 1));
                    deque.RemoveRange(place, count);
                    expected.RemoveRange(place, count);
                    break;
            }
            Assert.Equal(expected, deque);
        }
        deque.Capacity = deque.Count;
        Assert.Equal(expected, deque.ToArray());
        Assert.Throws<ArgumentOutOfRangeException>(() => deque[deque.Count]);
    }

    [Fact]
    public void A_circular_array_keeps_the_newest_elements_with_their_indices()
    {
        CircularArray<string> array = new(3);
        foreach (var item in new[] { "a", "b", "c", "d" })
            array.Add(item);
        Assert.Equal(["b", "c", "d"], array);
        // The indexer keeps counting after "a" is overwritten, so "b" to "d" have indices 1 to 3,
        // but IndexOf gives 0 for "d".
        Assert.Equal(("b", "d", 0, -1), (array[1], array[3], array.IndexOf("d"), array.IndexOf("a")));
        Assert.Throws<IndexOutOfRangeException>(() => array[0]);
        Assert.Throws<IndexOutOfRangeException>(() => array[4]);
        Assert.Equal(["b", "c", "d"], array.ToArray());
        // Through IList, positions count from the oldest element: "b" is 0 and "c" is 1.
        Assert.Equal(("c", 1), (((IList<string>)array)[1], ((IList<string>)array).IndexOf("c")));
        array.RemoveAt(3);
        // The length stays 3: the others move towards the newest end and null fills the oldest
        // place.
        Assert.Equal([null!, "b", "c"], array);
        array.Clear();
        Assert.Empty(array);

        foreach (var item in new[] { "a", "b", "c" })
            array.Add(item);
        // "x" takes index 1, "b" and "c" move up to 2 and 3, and "a" drops out as the oldest.
        array.Insert(1, "x");
        Assert.Equal(["x", "b", "c"], array);
        Assert.Equal("x", array[1]);
        array.Release();
        Assert.Empty(array);
    }

    [Fact]
    public void A_fixed_list_never_grows()
    {
        FixedList<string> list = new(3) { "a", "c" };
        list.Insert(1, "b");
        Assert.Throws<ArgumentOutOfRangeException>(() => list.Add("d"));
        Assert.Throws<IndexOutOfRangeException>(() => list.Insert(0, "d"));
        Assert.True(list.Remove("a"));
        // An index past the end removes nothing, and -1 in the next call inserts at the end.
        list.RemoveAt(5);
        list.Insert(-1, "e");
        Assert.Equal(["b", "c", "e"], list);
        // Three elements from index 2 need five places.
        Assert.Throws<IndexOutOfRangeException>(() => list.CopyTo(new string[4], 2));
    }

    [Fact]
    public void A_flag_set_stores_enum_values_as_bits()
    {
        FlagSet<DayOfWeek> days = new();
        days.Set(DayOfWeek.Sunday);
        days.Set(DayOfWeek.Friday);
        days.Set(DayOfWeek.Friday, enabled: false);
        Assert.Equal(1u, days.Get());
        FlagSet<DayOfWeek> others = new();
        others.Set(DayOfWeek.Monday);
        others.Merge(days);
        Assert.True(others.IsSet([DayOfWeek.Sunday, DayOfWeek.Monday]));
        Assert.False(days.Any([DayOfWeek.Monday]));
        days.Flip();
        Assert.True(days.IsSet(DayOfWeek.Monday));

        FlagSet<int> numbers = new();
        numbers.Set(33);
        numbers.Set(-1);
        // Values wrap at 32 bits: 33 sets bit 1 and -1 sets bit 31.
        Assert.Equal(0x80000002, numbers.Get());
        Assert.True(FlagSet<DayOfWeek>.IsValidFlagType());
        Assert.False(FlagSet<int>.IsValidFlagType());
    }

    [Fact]
    public void Changes_to_a_copied_tuple_do_not_affect_the_original()
    {
        Quillon.Base.Collections.Tuple<int, string?, bool> tuple = new(5, "text", true);
        var copy = tuple;
        copy.Item2 = null;
        Assert.Equal([5, "text", true], Items(tuple));
        Assert.Equal([5, null, true], Items(copy));
        Assert.Throws<IndexOutOfRangeException>(() => tuple[3]);
        Assert.Equal(
            Enumerable.Range(1, 8).Cast<object?>(),
            Items(Quillon.Base.Collections.Tuple<int, int, int, int, int, int, int, int>.Create(1, 2, 3, 4, 5, 6, 7, 8)));

        static object?[] Items(ITuple items) => [.. Enumerable.Range(0, items.Length).Select(i => items[i])];
    }
}
