namespace Kestrine.Rules.Tools;

/// <summary>Queries for the configuration.</summary>
public static class GameConfigMetaLogicExtensions
{
    /// <summary>The maximum number of shared requirements that are followed, since downloaded ones may form a cycle.</summary>
    const int LongestChain = 100;

    public static T? FindRequirementItem<T>(this RequirementTemplate? requirementTemplate) where T : RequirementItem =>
        GetChain(requirementTemplate).SelectMany(template => template.requirements).OfType<T>().FirstOrDefault();

    public static List<T> FindRequirementItems<T>(this RequirementTemplate? requirementTemplate) where T : RequirementItem =>
        [.. GetChain(requirementTemplate).SelectMany(template => template.requirements).OfType<T>()];

    /// <summary>Returns the requirement of the wanted type if nothing else is required, otherwise null.</summary>
    public static T? FindRequirementItemExclusive<T>(this RequirementTemplate? requirementTemplate) where T : RequirementItem =>
        GetChain(requirementTemplate).FirstOrDefault(template => template.requirements.Length > 0) is { requirements: [var only] }
            ? FindRequirementItemInside<T>(only) : null;

    /// <summary>
    /// Returns the requirement itself if it has the wanted type, otherwise the first of its alternatives that has this type.
    /// </summary>
    public static T? FindRequirementItemInside<T>(this RequirementItem? requirementItem) where T : RequirementItem =>
        requirementItem as T ?? (requirementItem as RequireAnyOf)?.anyRequirements.Select(FindRequirementItemInside<T>)
            .FirstOrDefault(found => found != null);

    public static T? FindSubProfileTO<T>(this MyProfileTO profileTO) where T : BaseSubProfileTO =>
        profileTO.subProfileTOs.OfType<T>().FirstOrDefault();

    public static bool Exists(this CurrencyAmountTO? definition) => definition?.currency != null;

    public static bool HasReachedEndBefore(this BeatmapTO beatmapTo) => beatmapTo.HighestCheckpoint >= beatmapTo.template.GetNumStars();

    /// <summary>Whether the player's A/B groups and the content's groups have a group in common, or are both empty.</summary>
    public static bool MatchesAbGroup(IReadOnlyCollection<string>? abGroups, IReadOnlyCollection<string> abFilter) =>
        abGroups is { Count: > 0 } ? abFilter.Any(abGroups.Contains) : abFilter.Count == 0;

    public static bool MatchesAbGroup(this FtueConfig ftueConfig, IReadOnlyCollection<string> abFilter) =>
        MatchesAbGroup(ftueConfig.abGroups, abFilter);

    public static bool MatchesAbGroup(this ShopSettings shopSettings, ShopItemTemplate itemTemplate) =>
        itemTemplate.abGroups.Length == 0 || MatchesAbGroup(shopSettings.abGroups, itemTemplate.abGroups);

    public static bool MatchesAbGroup(this StarMilestoneTemplate? starMilestoneTemplate, IReadOnlyCollection<string>? abGroups)
    {
        if (starMilestoneTemplate == null) return false;
        return abGroups is { Count: > 0 }
            ? abGroups.Contains(starMilestoneTemplate.abGroup) : string.IsNullOrEmpty(starMilestoneTemplate.abGroup);
    }

    /// <summary>Returns the milestones for players in these groups.</summary>
    public static List<StarMilestoneTemplate> GetStarMilestoneTemplatesForABGroups(
        IReadOnlyCollection<string>? abGroupsToMatch, IEnumerable<StarMilestoneTemplate> allMilestones) =>
        [.. allMilestones.Where(milestone => milestone.MatchesAbGroup(abGroupsToMatch)).OrderBy(milestone => milestone.starsRequired)];

    /// <summary>Returns the venue that the milestone opens, if any.</summary>
    public static VenueTemplate? GetVenue(this StarMilestoneTemplate? milestone) => (milestone?.reward as VenueRewardTemplate)?.Venue;

    public static string GetABGroupsString(this ABGroupsTemplate? abGroupsTemplate) =>
        abGroupsTemplate is { abGroups.Count: > 0 } ? string.Concat(abGroupsTemplate.abGroups) : "<Blank ABGroups>";

    /// <summary>Returns the reward tier for a position. Each tier applies from its position until the next tier's position.</summary>
    public static PositionRewardTier? GetRewardForPosition(this IEnumerable<PositionRewardTier> rewardTiers, int position) =>
        position < 0 ? null : rewardTiers.OrderBy(tier => tier.position).LastOrDefault(tier => tier.position <= position);

    public static PositionAndCount? GetRewardForPosition(this IEnumerable<PositionAndCount> rewardTiers, int position) =>
        position < 1 ? null : rewardTiers.OrderBy(tier => tier.position).LastOrDefault(tier => tier.position <= position);

    public static int GetNumPlayers(this LiveOpsLeaderboardEventTemplate template, LiveOpsLeaderboardEventMatchMakingBucket bucket) =>
        Math.Clamp(FixedNumberUtils.MultiplyWholeWith3dp(template.numPlayers, bucket.numPlayersMultiplier3dp), 1, 80);

    static IEnumerable<RequirementTemplate> GetChain(RequirementTemplate? template)
    {
        for (var depth = 0; template != null && depth < LongestChain; depth++, template = template.sharedRequirement) yield return template;
    }
}
