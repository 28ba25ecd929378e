namespace Quillon.Base.Tests;

public sealed class QLRandomTests
{
    [Fact]
    public void A_seed_gives_the_same_random_numbers_on_every_device()
    {
        foreach (var random in new QLRandom[] { new(), new(0), new(1) })
        {
            Assert.Equal([36_969, 176_904_000], random.State);
            Assert.Equal([11, 30, 98, 85, 46], Enumerable.Range(0, 5).Select(_ => random.Range(0, 100)));
        }
        QLRandom fractions = new(1);
        Assert.Equal([0.6f, 0.2736f, 0.6304f], [fractions.GetFloat(), fractions.GetFloat(), fractions.GetFloat()]);
        Assert.Equal([456_382_305, 121_753_023], new QLRandom(12345).State);
        Assert.Equal(0.6912f, QLRandom.GetFloatFromSeed(1));
    }

    [Fact]
    public void A_chance_of_0_or_1_and_a_choice_from_an_empty_list_use_up_no_random_number()
    {
        QLRandom random = new(1);
        var start = random.State;
        Assert.True(random.Chance(1));
        Assert.False(random.Chance(0));
        Assert.Null(random.PickOne(Array.Empty<string>()));
        Assert.Equal(start, random.State);
        Assert.Equal(5, random.Range(5, 5));
        Assert.NotEqual(start, random.State);
    }
}
