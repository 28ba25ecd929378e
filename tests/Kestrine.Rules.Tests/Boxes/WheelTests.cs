namespace Kestrine.Rules.Tests.Boxes;

public class WheelTests : BoxesTest
{
    readonly TieredGachaDataTO data = new();

    public WheelTests() => Begin();

    TieredGachaRewardTier Tier(int weight, params BaseRewardTemplate[] rewards) => new(Root) { weight = weight, rewards = rewards };
    CurrencyRewardTemplate Coins(int amount) => new(Root) { Currency = Soft, Amount = amount };
    BeatmapRewardTemplate Song(int index) => new(Root) { Beatmap = Beatmaps[index] };

    /// <summary>Earlier, the wheel stopped for ever when a unique tier without a weight was due.</summary>
    [Fact]
    public void Every_third_spin_of_the_wheel_gives_a_unique_reward_until_none_is_left()
    {
        TieredGachaRewardsSet wheel = new(Root)
        {
            uniqueRewardEveryN = 3, uniqueTier = Tier(0, Song(0), Song(1)), repeatableTiers = [Tier(1, Coins(10))],
        };
        var won = Enumerable.Range(0, 8).Select(_ => Get<TieredGachasSystem>().Cmd_PullNextReward(wheel, data).Tier == wheel.uniqueTier);
        Assert.Equal([false, false, true, false, false, true, false, false], won);
        Assert.Equal([0, 1], data.claimedUniqueRewardIndexes.Order());
        Assert.False(Get<TieredGachasSystem>().HasAnyUniqueRewardsLeft(wheel, data));
        Assert.Equal(8, data.totalClaimCount);
    }

    /// <summary>The unique tier is drawn by its weight, or is due at every second spin.</summary>
    [Theory]
    [InlineData(0, 100)]
    [InlineData(2, 0)]
    public void The_unique_tier_gives_only_songs_that_the_player_lacks(int every, int weight)
    {
        TieredGachaRewardsSet wheel = new(Root)
        {
            uniqueRewardEveryN = every,
            uniqueTier = Tier(weight, Song(0), Song(1), Song(2), Song(3)),
            repeatableTiers = [Tier(1, Coins(10))],
        };
        Win([Beatmaps[0], Beatmaps[1], Beatmaps[3]]);
        var won = Enumerable.Range(0, 20).Select(_ => Get<TieredGachasSystem>().Cmd_ClaimNextReward(
            wheel, data, Get<IRewardSystem>().CreateTransaction(RewardSource.SongLeaderboardEventWheelPrize)));
        Assert.Same(wheel.uniqueTier.rewards[2], Assert.Single(won, result => result.Tier == wheel.uniqueTier).Reward);
    }

    [Fact]
    public void A_tier_gives_its_fallback_reward_if_nothing_else_can_be_given()
    {
        TieredGachaRewardsSet wheel = new(Root) { repeatableTiers = [Tier(1, Song(0))] };
        Win([Beatmaps[0]]);
        var seed = Get<UserRandoms>().GetCurrentRandomGachaSeed();
        Assert.Equal(default, Get<TieredGachasSystem>().Cmd_PullNextReward(wheel, data));
        Assert.Equal((0, seed), (data.totalClaimCount, Get<UserRandoms>().GetCurrentRandomGachaSeed()));

        var fallback = wheel.repeatableTiers[0].fallbackReward = Coins(25);
        var result = Get<TieredGachasSystem>().Cmd_ClaimNextReward(
            wheel, data, Get<IRewardSystem>().CreateTransaction(RewardSource.SongLeaderboardEventWheelPrize));
        Assert.Equal(new(wheel.repeatableTiers[0], fallback, wheel.repeatableTiers[0].rewards[0]), result);
        Assert.Equal(25, Balance(Soft));
    }

    [Fact]
    public void The_chance_of_an_empty_tier_is_distributed_among_the_other_tiers()
    {
        TieredGachaRewardsSet wheel = new(Root)
        {
            uniqueTier = Tier(10, Song(0)),
            repeatableTiers = [Tier(60, Coins(1)), Tier(30, new GachaBoxRewardTemplate(Root) { GachaBox = SongBox })],
        };
        TieredGachaRewardTier[] tiers = [wheel.uniqueTier, .. wheel.repeatableTiers];
        var box = wheel.repeatableTiers[1].rewards[0];
        Assert.Equal([10, 60, 30], GetPercents());
        Assert.Same(box, Get<TieredGachasSystem>().FindRewardToShow(wheel, box));

        Win(Beatmaps);
        data.claimedUniqueRewardIndexes.Add(0);
        Assert.Equal([0, 67, 33], GetPercents());
        Assert.Same(Config.CaseSettings.songRewardReplacements[0], Get<TieredGachasSystem>().FindRewardToShow(wheel, box));
        Assert.Same(wheel.uniqueTier.rewards[0], Get<TieredGachasSystem>().FindRewardToShow(wheel, wheel.uniqueTier.rewards[0]));

        IEnumerable<double> GetPercents() =>
            tiers.Select(tier => Math.Round(Get<TieredGachasSystem>().GetChance(wheel, data, tier) * 100.0));
    }

    [Fact]
    public void Tiers_with_more_weight_get_more_segments_of_the_wheel()
    {
        TieredGachaRewardsSet wheel = new(Root)
        {
            uniqueTier = Tier(1, Song(0), Song(1)),
            repeatableTiers = [Tier(1, Coins(1), Coins(2)), Tier(3, Coins(3), Coins(4)), Tier(0, Coins(5))],
        };
        var segments = TieredGachasSystem.CreateRewardsListByTierForWheel(wheel, 12);
        Assert.Equal([2, 3, 7], segments.Values.Select(rewards => rewards.Count));
    }

    [Theory]
    [InlineData(new[] { 3, 0, 2 }, new[] { 0, 0, 0, 2, 2 })]
    [InlineData(new[] { 1, -5, 1 }, new[] { 0, 2 })]
    [InlineData(new[] { 0, -1 }, new[] { -1 })]
    public void Options_are_picked_at_random_in_proportion_to_their_weights(int[] weights, int[] owners)
    {
        var drawn = Enumerable.Range(0, 200).Select(seed =>
        {
            var roll = new MorvicRandom(seed).Range(0, owners.Length);
            var chosen = WeightedRandoms.ChooseFromWeight(
                weights.Select((weight, i) => (int?)i), i => weights[i!.Value], new MorvicRandom(seed));
            return (Expected: owners[roll], Chosen: chosen ?? -1);
        });
        Assert.All(drawn, draw => Assert.Equal(draw.Expected, draw.Chosen));
    }
}
