/*
 * Looks up a season's levels and their free and premium rewards, so that callers can chain the
 * first two lookups without checking for a missing season or level.
 */
namespace Kestrine.Rules.Seasons;

public static class SeasonLevelTemplateExtensions
{
    public static LiveOpsSeasonLevel? GetLevelByIndex(this LiveOpsSeasonTemplate? season, int index) => season?.levels.GetArraySafe(index);

    public static BaseRewardTemplate? GetReward(this LiveOpsSeasonLevel? level, UserSeasons.RewardType rewardType) =>
        rewardType == UserSeasons.RewardType.Premium ? level?.premiumReward : level?.freeReward;

    /// <summary>Returns the level's rewards, the free one first.</summary>
    public static List<BaseRewardTemplate> GetAllRewards(this LiveOpsSeasonLevel level, List<BaseRewardTemplate>? list = null)
    {
        // A list passed in is added to, not cleared, so SeasonRewardInfo can gather several levels
        // in one list.
        list ??= [];
        if (level.freeReward != null) list.Add(level.freeReward);
        if (level.premiumReward != null) list.Add(level.premiumReward);
        return list;
    }
}
