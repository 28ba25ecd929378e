namespace Kestrine.Rules.Tools;

// Empty yet: stands in until the real classes come, and goes with them. Delete the whole file then.
public static class AnalyticsUtils
{
    public static string AddSeasonAnalyticsPrefix(RewardSource rewardSource, string? baseString) => baseString ?? "";
}

public static class GameConfigMetaLogicExtensions
{
    public static List<StarMilestoneTemplate> GetStarMilestoneTemplatesForABGroups(
        IReadOnlyCollection<string>? abGroupsToMatch, IEnumerable<StarMilestoneTemplate> allMilestones) => [.. allMilestones.OrderBy(milestone => milestone.starsRequired)];
}
