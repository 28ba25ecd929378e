/*
 * Pins the generator's states and outputs to fixed values, so that a change to its arithmetic is
 * noticed.
 */
namespace Kestrine.Rules.Tests.Execution;

/// <summary>The random numbers for a seed must never change, since the server calculates the same ones.</summary>
public class MorvicRandomTests
{
    /// <summary>
    /// In the second row 12345 * 36969 = 456382305. The other seed is split: 67890 = 65536 + 2354,
    /// and 2354 * 18000 + 1 = 42372001.
    /// </summary>
    [Theory]
    [InlineData(1, null, 36969, 176904000, new[] { 1661456011, 467032730, 407686298 })]
    [InlineData(12345, 67890, 456382305, 42372001, new[] { 676702934, 952569145, 1066657468 })]
    public void A_seed_always_gives_the_same_numbers(int seed, int? seed2, int state, int state2, int[] numbers)
    {
        MorvicRandom random = new(seed, seed2);
        Assert.Equal((state, state2), (random.Seed1, random.Seed2));
        Assert.Equal(numbers, numbers.Select(_ => random.GetNext()));
    }

    [Fact]
    public void A_seed_always_gives_the_same_fractions_and_ranges()
    {
        MorvicRandom random = new(1);
        Assert.Equal([0.6f, 0.2736f, 0.6304f], Enumerable.Range(0, 3).Select(_ => random.GetFloat()));
        random.SetSeed(1);
        Assert.Equal([1, 0, 8, 5, 6], Enumerable.Range(0, 5).Select(_ => random.Range(0, 10)));
        (int, int) states = (random.Seed1, random.Seed2);
        // An empty range and a certain or impossible chance are decided without drawing, so the
        // states stay as they were.
        Assert.True(random.Range(5, 5) == 5 && random.Chance(1.5f) && !random.Chance(0));
        Assert.Equal(states, (random.Seed1, random.Seed2));
        // 8589934593 is 2 * 2^32 + 1: the lower half seeds the first state with 1, the upper half
        // the second with 2.
        Assert.Equal((36969, 36000), (MorvicRandom.CreateFromLong(8589934593).Seed1, MorvicRandom.CreateFromLong(8589934593).Seed2));
    }
}
