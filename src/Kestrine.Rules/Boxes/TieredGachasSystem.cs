namespace Kestrine.Rules.Boxes;

/// <summary>A wheel of rewards: each spin draws a tier, then a reward in it. What is in the unique tier can be won once, and falls due.</summary>
public sealed class TieredGachasSystem
{
    // empty yet: all of these
    public TieredGachas_PullResult Cmd_PullNextReward(TieredGachaRewardsSet rewardsSet, TieredGachaDataTO data) => default;
    public TieredGachas_PullResult Cmd_ClaimNextReward(TieredGachaRewardsSet rewardsSet, TieredGachaDataTO data, Transaction transaction) => default;
    public bool UniqueRewardClaimable(TieredGachaRewardsSet template, TieredGachaDataTO? tieredGachaDataTO, BaseRewardTemplate reward) => false;
    public bool HasAnyUniqueRewardsLeft(TieredGachaRewardsSet rewardsSet, TieredGachaDataTO data) => false;
    public Dictionary<TieredGachaRewardTier, List<BaseRewardTemplate>> CreateRewardsListByTierForWheel(TieredGachaRewardsSet rewardsSet, int numSegments) => [];
}
