/*
 * Checks list and array helpers that differ from the usual ones in order, ties or treatment of bad
 * indices. Several removals fill the gap with the last element instead of moving the rest, so the
 * remaining order changes. Lists are changed in place, whereas arrays are replaced through a ref
 * variable or returned as a new array.
 */
namespace Quillon.Base.Tests.Linq;

public sealed class IListExtensionsTests
{
    static readonly string[] abc = ["a", "b", "c"];

    [Theory]
    [InlineData(-1, null, "a", "c")]
    [InlineData(-3, null, "a", "a")]
    [InlineData(-5, null, "a", "b")]
    [InlineData(1, "b", "b", "b")]
    [InlineData(3, null, "c", "a")]
    [InlineData(4, null, "c", "b")]
    public void An_index_outside_a_list_is_clamped_or_wrapped_or_gives_null(int index, string? safe, string clamped, string wrapped)
    {
        Assert.Equal(safe, abc.GetSafe(index));
        Assert.Equal(clamped, abc.GetSafeClamped(index));
        // Negative indices wrap from the end: -5 + 2 * 3 = 1, which is "b".
        Assert.Equal(wrapped, abc.GetSafeWrapped(index));
        Assert.Null(Array.Empty<string>().GetSafeClamped(index));
        Assert.Null(((string[]?)null).GetSafeWrapped(index));
    }

    [Theory]
    [InlineData(2, new[] { 5, 1 })]
    [InlineData(0, new[] { 5, 1, 5, 5 })]
    [InlineData(-1, new[] { 1 })]
    public void A_removal_can_be_limited_to_a_number_of_elements(int maximum, int[] left)
    {
        List<int> list = [5, 1, 5, 5];
        // A maximum of 0 removes nothing and -1 sets no limit.
        list.RemoveFast(5, maximum);
        Assert.Equal(left, list);
    }

    [Fact]
    public void No_element_is_skipped_when_elements_are_removed_during_a_scan()
    {
        // The list ends in a 2 as well, so an element moved into a gap can itself match.
        List<int> list = [2, 1, 2, 3, 2];
        IListExtensions.RemoveAll(list, 2);
        Assert.Equal([3, 1], list);

        List<int> kept = [1, 2, 3];
        kept.WhereMutate(x => x > 1);
        Assert.Equal([3, 2], kept);

        List<string> distinct = ["A", "A", "B", "B", "V", "V", "A"];
        distinct.DistinctMutate();
        // Sorted first, so that the check doesn't depend on the order DistinctMutate leaves.
        Assert.Equal(["A", "B", "V"], distinct.Order());
    }

    [Fact]
    public void MaxBy_and_MinBy_return_the_last_of_equal_elements()
    {
        // Equal versions in separate objects, so that Assert.Same can tell which one was chosen.
        Version x = new(1, 0), y = new(1, 0);
        Assert.Same(y, new[] { x, y }.MaxBy());
        Assert.Same(y, new[] { x, y }.MinBy());
        Assert.Equal(0, Array.Empty<int>().MaxBy());
        // CompareTo ranks NaN below the other numbers, so a plain comparison would return NaN
        // here.
        Assert.Equal(1f, new[] { float.NaN, 1f }.MinBy());
    }

    [Theory]
    [InlineData(new int[0], 5, new[] { 5 })]
    [InlineData(new[] { 1, 3 }, 0, new[] { 0, 1, 3 })]
    [InlineData(new[] { 1, 3 }, 2, new[] { 1, 2, 3 })]
    [InlineData(new[] { 1, 3 }, 4, new[] { 1, 3, 4 })]
    public void Elements_are_inserted_in_sorted_order(int[] before, int value, int[] after)
    {
        List<int> list = [.. before];
        list.InsertIntoSortedList(value);
        Assert.Equal(after, list);
    }

    [Fact]
    public void Functors_change_elements_in_place_without_allocating()
    {
        List<int> list = [1, 2];
        list.ForEach(new Double());
        // Counts this thread only, so tests running in parallel don't disturb the figure; a boxed
        // functor would show up in it.
        var start = GC.GetAllocatedBytesForCurrentThread();
        list.ForEachReverse(new Double());
        var index = list.IndexOf(new SimpleFindFunctor<int>(8));
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - start);
        Assert.Equal(1, index);
        Assert.Equal([4, 8], list);
    }

    [Fact]
    public void An_array_variable_gets_a_new_array_when_elements_are_added_or_removed()
    {
        string[]? array = [.. abc], missing = null;
        ArrayExtensions.AddToArray(ref array, "d");
        // Adding to a null array leaves the variable null.
        ArrayExtensions.AddToArray(ref missing, "d");
        ArrayExtensions.RemoveIndexFromArray(ref array, 0);
        ArrayExtensions.RemoveFromArray(ref array, new List<string> { "c", "c", "x" });
        Assert.Equal(["b", "d"], array);
        Assert.Null(missing);
        Assert.Equal(new[] { "b", "x", "d" }, array.InsertInArray("x", 1));
        // -1 appends, and "x" occurs once because the previous call left array unchanged.
        Assert.Equal(new[] { "b", "d", "x" }, array.InsertInArray("x", -1));
    }

    struct Double : IForEachFunctor<int>
    {
        public readonly void ForEachElement(ref int item) => item *= 2;
    }
}
