namespace Kestrine.Screens.PrizeWheel;

/// <summary>What lies on each field of a wheel. The same seed always lays out the same wheel, so all players of an event see one.</summary>
static class WheelLayout
{
    /// <summary>
    /// Rare tiers choose their places first, each spreading evenly around the wheel. Fields stay null when there aren't rewards enough.
    /// </summary>
    public static (BaseRewardTemplate Reward, TieredGachaRewardTier Tier)?[] Create(
        TieredGachaRewardsSet rewardsSet, int numSegments, int seed)
    {
        Random random = new(seed);
        var fields = new (BaseRewardTemplate, TieredGachaRewardTier)?[numSegments];
        foreach (var (tier, rewards) in TieredGachasSystem.CreateRewardsListByTierForWheel(rewardsSet, numSegments)
            .OrderBy(static entry => entry.Key.weight))
        {
            for (var count = rewards.Count; rewards.Count > 0;)
            {
                var index = random.Next(rewards.Count);
                var reward = rewards[index];
                rewards.RemoveAt(index);
                var target = (int)MathF.Round((float)(rewards.Count * numSegments) / count);
                if (FindFreeAround(fields, target, random) is not { } free) break;
                fields[free] = (reward, tier);
            }
        }
        return fields;
    }

    /// <summary>Whether the generator is asked counts for the layout as much as its answer: only when the upper place is free.</summary>
    static int? FindFreeAround<T>(T?[] fields, int target, Random random) where T : struct
    {
        for (var i = 0; i < fields.Length; i++)
        {
            int up = target + i, down = target - i;
            var isDownFree = IsFree(fields, down);
            if (IsFree(fields, up)) return random.Next(2) == 0 || !isDownFree ? up : down;
            if (isDownFree) return down;
        }
        return null;
    }

    static bool IsFree<T>(T?[] fields, int index) where T : struct => index >= 0 && index < fields.Length && fields[index] == null;
}
