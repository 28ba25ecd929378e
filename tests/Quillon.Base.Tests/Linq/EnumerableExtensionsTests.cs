/*
 * Checks helpers that search, compare and count, mainly for ties, missing matches and empty or
 * null input. GetBest leaves the choice between two elements to the caller's function. That
 * function therefore decides ties, and it isn't called for a single element.
 */
namespace Quillon.Base.Tests.Linq;

public sealed class EnumerableExtensionsTests
{
    [Fact]
    public void The_best_element_is_found_by_comparing_pairs()
    {
        string[] words = ["fox", "hare", "wolf", "owl"];
        // "hare" and "wolf" both have 4 letters: > keeps the earlier one, >= takes the later one.
        static string FirstLongest(string best, string next) => next.Length > best.Length ? next : best;
        static string LastLongest(string best, string next) => next.Length >= best.Length ? next : best;
        Assert.Equal("hare", words.GetBest(FirstLongest));
        Assert.Equal("wolf", words.GetBest(LastLongest));
        Assert.Equal("fox", words.GetBest(static word => word.Contains('o'), static (best, _) => best));
        Assert.Equal(
            "only", new[] { "only" }.GetBest(static (_, _) => throw new InvalidOperationException("There is nothing to compare.")));
        Assert.False(words.GetBest<string>(static _ => false, FirstLongest, out _));
        Assert.True(words.GetFirst(static word => word[0] > 'g', out var first));
        Assert.Equal("hare", first);
        Assert.Equal(0, new[] { 1, 2 }.GetFirst(static number => number > 2));
    }

    [Fact]
    public void Arrays_are_compared_by_their_elements()
    {
        int[] a = [1, 2, 2, 3], b = [2, 3, 4];
        // Keeps the elements of a that also occur in b, with repeats: 1 is left out and 4 isn't
        // added.
        Assert.Equal([2, 2, 3], Arrays.GetUnionArray(a, b));
        Assert.True(Arrays.ContainsAnyFrom(a, b));
        Assert.False(Arrays.ContainsAllFrom(a, b));
        Assert.True(Arrays.ContainsAllFrom(a, []));
        // Each element of the second array must occur in the first, so swapping the arguments
        // changes the answer: 2 isn't in [1, 1].
        Assert.True(Arrays.IsIdenticalTo([1, 2], [1, 1]));
        Assert.False(Arrays.IsIdenticalTo([1, 1], [1, 2]));
        Assert.True(ArrayHelpers.ArraysEqual<int>(null, null));
        Assert.False(ArrayHelpers.ArraysEqual(null, Array.Empty<int>()));
        Assert.True(ArrayHelpers.ArraysEqual(a, [1, 2, 2, 3]));
    }

    [Fact]
    public void A_missing_key_is_created_when_its_count_is_increased()
    {
        Dictionary<string, int> counts = [];
        counts.Increment("songs", 5);
        counts.Increment("songs", -5);
        Assert.Equal(0, counts["songs"]);
    }
}
