/*
 * Checks weighted and uniform choices as well as index lookups that tolerate any index. The
 * generator has a fixed seed, so the statistical ranges give the same result on each run.
 */
namespace Kestrine.Rules.Tests.Execution;

public class SelectionTests
{
    readonly MorvicRandom random = new(1);

    /// <summary>
    /// B has a fixed 50 %, and the other half is divided by weight between A and B. B thus gets 75
    /// %, about 3000 of 4000 draws.
    /// </summary>
    [Fact]
    public void Weights_divide_the_probability_that_remains_after_fixed_percentages()
    {
        (string Name, float Weight, float Percent)[] items = [("A", 1, 0), ("B", 1, 0.5f), ("never", 0, 0), ("excluded", 9, 0)];
        Dictionary<string, int> drawn = [];
        for (var i = 0; i < 4000; i++)
        {
            var name = items.SelectWeighted(random, item => item.Weight, item => item.Percent, item => item.Name != "excluded").Value.Name;
            drawn[name] = drawn.GetValueOrDefault(name) + 1;
        }
        Assert.Equal(["A", "B"], drawn.Keys.Order());
        Assert.InRange(drawn["B"], 2900, 3100);
    }

    [Fact]
    public void A_selection_can_have_a_weight_for_choosing_no_item()
    {
        string[] items = ["x"];
        // Weight 1 for the item against 3 for nothing gives 1/4, about 250 of 1000.
        var draws = Enumerable.Range(0, 1000).Count(_ => items.SelectWeighted(random, _ => 1, _ => 0, null, 3).HasValue);
        Assert.InRange(draws, 200, 300);
        Assert.Equal(new() { ["x"] = 0.25f }, items.GetSelectionChances(_ => 1, null, 3));
        Assert.False(items.SelectWeighted(random, _ => 0, _ => 0).HasValue);
    }

    /// <summary>If the device and the server used up different amounts of random numbers, all later numbers would differ.</summary>
    [Fact]
    public void A_random_choice_uses_up_one_random_number_even_if_the_list_is_empty()
    {
        List<int> none = [];
        Assert.Equal(1, CountDraws(() => none.PopRandom(random)));
        // A missing list draws nothing, unlike an empty one.
        Assert.Equal(0, CountDraws(() => ((int[]?)null).SelectRandom(random)));
        List<int> three = [1, 2, 3];
        Assert.Equal(1, CountDraws(() => three.PopRandom(random)));
        Assert.Equal(2, three.Count);
        // Five items take four draws, one fewer than there are items.
        Assert.Equal(4, CountDraws(() => new[] { 1, 2, 3, 4, 5 }.ShuffleStable(random)));
    }

    /// <summary>
    /// With three items, index 4 is clamped to 2 or wraps to 4 - 3 = 1. In the last row, -1 makes
    /// the comparison subtract 1, so the value expected for index -1 is 0, the first item.
    /// </summary>
    [Theory]
    [InlineData(4, 2, 1)]
    [InlineData(3, 2, 0)]
    [InlineData(1, 1, 1)]
    [InlineData(-3, 0, 0)]
    [InlineData(-1, 0, -1)]
    public void An_index_out_of_range_is_clamped_or_wraps_around(int index, int clamped, int repeated)
    {
        int[] items = [0, 1, 2];
        Assert.Equal(clamped, items.GetArraySafeClamped(index));
        Assert.Equal(repeated, repeated < 0 ? items.GetArraySafeRepeated(index) - 1 : items.GetArraySafeRepeated(index));
        // Empty arrays give the default value for any index.
        Assert.Equal(0, Array.Empty<int>().GetArraySafeClamped(index) + Array.Empty<int>().GetArraySafeRepeated(index));
    }

    /// <summary>
    /// Runs the action from a known seed, then advances a second generator with that seed until
    /// both states agree. The steps taken are the numbers used up; -1 means no match within 100
    /// checks.
    /// </summary>
    int CountDraws(Action action)
    {
        MorvicRandom same = new(7);
        random.SetSeed(7);
        action();
        for (var draws = 0; draws < 100; draws++, same.GetNext())
            if ((same.Seed1, same.Seed2) == (random.Seed1, random.Seed2)) return draws;
        return -1;
    }
}
