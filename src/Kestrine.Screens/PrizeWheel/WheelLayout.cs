namespace Kestrine.Screens.PrizeWheel;

/// <summary>
/// Distributes rewards over a wheel's segments. The same seed always gives the same layout, so that all players of an event see the same
/// wheel.
/// </summary>
static class WheelLayout
{
    /// <summary>
    /// Places the rarest tiers first, and spreads the rewards of each tier evenly around the wheel. A segment is null if there aren't
    /// enough rewards.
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

    /// <summary>
    /// Returns the free segment that is closest to the target. The random generator must be called exactly as it is now, since any other
    /// call would change the layout that belongs to a seed.
    /// </summary>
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
