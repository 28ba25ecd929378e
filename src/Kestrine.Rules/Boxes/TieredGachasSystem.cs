namespace Kestrine.Rules.Boxes;

/// <summary>
/// A wheel of rewards: each spin draws a tier, then a reward in it. Each reward of the unique tier can be won once, and one is due after a
/// set number of spins.
/// </summary>
public sealed class TieredGachasSystem(UserRandoms userRandoms, IRewardSystem rewardSystem)
{
    /// <summary>Spins the wheel, and gives the reward.</summary>
    public TieredGachas_PullResult Cmd_ClaimNextReward(TieredGachaRewardsSet rewardsSet, TieredGachaDataTO data, Transaction transaction)
    {
        var result = Cmd_PullNextReward(rewardsSet, data);
        if (result.Reward != null) rewardSystem.AddRewardFromTemplate(result.Reward, transaction, null);
        return result;
    }

    /// <summary>
    /// Spins the wheel and records the result, but doesn't give the reward. If no tier has anything left, the result has no reward.
    /// </summary>
    public TieredGachas_PullResult Cmd_PullNextReward(TieredGachaRewardsSet rewardsSet, TieredGachaDataTO? data)
    {
        if (data == null)
            throw new ArgumentNullException(nameof(data), "TieredGachaDataTO must be newed up before passing into TieredGachasSystem");
        var tiers = GetWeightedTiers(rewardsSet, data);
        var totalWeight = WeightedRandoms.GetTotal(tiers, tier => tier.Weight);
        if (totalWeight == 0) return default;
        MorvicRandom random = new(userRandoms.GetNextRandomGachaSeed());
        var tier = WeightedRandoms.ChooseFromWeight(tiers, candidate => candidate.Weight, random).Tier;
        var isUnique = tier == rewardsSet.uniqueTier;
        var eligible = GetEligibleIndexes(tier, isUnique ? data.claimedUniqueRewardIndexes : []);
        var index = eligible[random.Range(0, eligible.Count)];

        var drawn = tier.rewards[index];
        var given = FindRewardToGive(tier, drawn);
        if (given == tier.fallbackReward && !rewardSystem.HasContentToBeRewarded(given))
        {
            Logger.Error(ErrorCodes.TierdGachasSystem_FailedToRewardFallback,
                $"Failed to reward fallback reward. {given}. Must be cms bug, fallback should be something a player can always get.");
            return default;
        }

        data.totalClaimCount++;
        data.claimsSinceLastUniqueReward++;
        if (isUnique)
        {
            data.claimedUniqueRewardIndexes.Add(index);
            data.claimsSinceLastUniqueReward = 0;
        }
        return new(tier, given, given == drawn ? null : drawn);
    }

    /// <summary>Whether the wheel can still give this reward. Always true for rewards that aren't unique.</summary>
    public bool UniqueRewardClaimable(TieredGachaRewardsSet template, TieredGachaDataTO? tieredGachaDataTO, BaseRewardTemplate reward)
    {
        if (tieredGachaDataTO == null || template.uniqueTier == null) return true;
        var index = Array.IndexOf(template.uniqueTier.rewards, reward);
        return index < 0 || !tieredGachaDataTO.claimedUniqueRewardIndexes.Contains(index) && CanBeRewarded(reward);
    }

    /// <summary>
    /// The reward that a segment of the wheel gives now. Unique rewards are shown as they are, even if they have been won.
    /// </summary>
    public BaseRewardTemplate FindRewardToShow(TieredGachaRewardsSet rewardsSet, BaseRewardTemplate reward) =>
        rewardsSet.uniqueTier?.rewards.Contains(reward) != true
            && Array.Find(rewardsSet.repeatableTiers, tier => tier.rewards.Contains(reward)) is { } tier
            ? FindRewardToGive(tier, reward) : reward;

    /// <summary>Returns the drawn reward, or a replacement if the player already has all that it could give.</summary>
    BaseRewardTemplate FindRewardToGive(TieredGachaRewardTier tier, BaseRewardTemplate drawn) =>
        rewardSystem.HasContentToBeRewarded(drawn) ? drawn
            : rewardSystem.TryCreateReplacementRewardTemplate(drawn) ?? tier.fallbackReward ?? drawn;

    /// <summary>
    /// The tier's chance from 0 to 1, for a spin at which no unique reward is due. Tiers that have nothing left leave their share to the
    /// others.
    /// </summary>
    public float GetChance(TieredGachaRewardsSet rewardsSet, TieredGachaDataTO? data, TieredGachaRewardTier tier)
    {
        var tiers = GetTiersLeft(rewardsSet, data?.claimedUniqueRewardIndexes ?? []);
        return tiers.Contains(tier) ? (float)tier.weight / tiers.Sum(static left => left.weight) : 0;
    }

    public bool HasAnyUniqueRewardsLeft(TieredGachaRewardsSet rewardsSet, TieredGachaDataTO data) =>
        rewardsSet.uniqueTier is { } tier && GetEligibleIndexes(tier, data.claimedUniqueRewardIndexes).Count > 0;

    /// <summary>
    /// Distributes the rewards over the wheel's segments. Each reward gets one segment. The remaining segments go to the tiers with the
    /// highest weights first.
    /// </summary>
    public static Dictionary<TieredGachaRewardTier, List<BaseRewardTemplate>> CreateRewardsListByTierForWheel(
        TieredGachaRewardsSet rewardsSet, int numSegments)
    {
        Dictionary<TieredGachaRewardTier, List<BaseRewardTemplate>> segments = [];
        if (rewardsSet.uniqueTier is { } unique) segments[unique] = [.. unique.rewards];
        var repeatable = Array.FindAll(rewardsSet.repeatableTiers, tier => tier.weight > 0);
        foreach (var tier in repeatable) segments[tier] = [.. tier.rewards];

        var filled = segments.Values.Sum(rewards => rewards.Count);
        var free = numSegments - filled;
        var totalWeight = repeatable.Sum(tier => tier.weight);
        foreach (var tier in repeatable.OrderByDescending(tier => tier.weight))
        {
            var share = MorvicMath.CeilToInt((float)(free * tier.weight) / totalWeight);
            for (var i = 0; i < share && filled < numSegments && tier.rewards.Length > 0; i++, filled++)
                segments[tier].Add(tier.rewards[i % tier.rewards.Length]);
        }
        return segments;
    }

    /// <summary>Returns the tiers to draw from, with their weights. If a unique reward is due, this is only the unique tier.</summary>
    List<(TieredGachaRewardTier Tier, int Weight)> GetWeightedTiers(TieredGachaRewardsSet rewardsSet, TieredGachaDataTO data)
    {
        var isDue = rewardsSet.uniqueRewardEveryN >= 1 && data.claimsSinceLastUniqueReward + 1 >= rewardsSet.uniqueRewardEveryN;
        if (isDue && HasAnyUniqueRewardsLeft(rewardsSet, data))
            return [(rewardsSet.uniqueTier!, Math.Max(1, rewardsSet.uniqueTier!.weight))];
        return [.. GetTiersLeft(rewardsSet, data.claimedUniqueRewardIndexes).Select(static tier => (tier, tier.weight))];
    }

    /// <summary>The tiers that still have something to give, the unique one first.</summary>
    List<TieredGachaRewardTier> GetTiersLeft(TieredGachaRewardsSet rewardsSet, List<int> claimed)
    {
        var tiers = rewardsSet.repeatableTiers.Where(tier => GetEligibleIndexes(tier, []).Count > 0);
        return rewardsSet.uniqueTier is { } unique && GetEligibleIndexes(unique, claimed).Count > 0 ? [unique, .. tiers] : [.. tiers];
    }

    /// <summary>
    /// Returns the indexes of the rewards that can still be drawn. If the tier has a fallback reward, rewards that can't be given are
    /// included, since the fallback reward is given instead.
    /// </summary>
    List<int> GetEligibleIndexes(TieredGachaRewardTier tier, List<int> claimed) =>
        [.. Enumerable.Range(0, tier.rewards.Length).Where(index =>
            !claimed.Contains(index) && (tier.fallbackReward != null || CanBeRewarded(tier.rewards[index])))];

    bool CanBeRewarded(BaseRewardTemplate reward) =>
        rewardSystem.HasContentToBeRewarded(reward) || rewardSystem.HasReplacementReward(reward);
}
