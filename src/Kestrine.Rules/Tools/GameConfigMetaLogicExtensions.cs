namespace Kestrine.Rules.Tools;

/// <summary>Questions that rules and screens ask of the configuration.</summary>
public static class GameConfigMetaLogicExtensions
{
    /// <summary>How many shared requirements are followed at most, since downloaded ones may form a cycle.</summary>
    const int LongestChain = 100;

    public static T? FindRequirementItem<T>(this RequirementTemplate? requirementTemplate) where T : RequirementItem =>
        GetChain(requirementTemplate).SelectMany(template => template.requirements).OfType<T>().FirstOrDefault();

    public static List<T> FindRequirementItems<T>(this RequirementTemplate? requirementTemplate) where T : RequirementItem =>
        [.. GetChain(requirementTemplate).SelectMany(template => template.requirements).OfType<T>()];

    /// <summary>Returns the item if nothing else is required, otherwise null.</summary>
    public static T? FindRequirementItemExclusive<T>(this RequirementTemplate? requirementTemplate) where T : RequirementItem =>
        GetChain(requirementTemplate).FirstOrDefault(template => template.requirements.Length > 0) is { requirements: [var only] }
            ? FindRequirementItemInside<T>(only) : null;

    /// <summary>Returns the item itself, or the first that fits among its alternatives.</summary>
    public static T? FindRequirementItemInside<T>(this RequirementItem? requirementItem) where T : RequirementItem =>
        requirementItem as T ?? (requirementItem as RequireAnyOf)?.anyRequirements.Select(FindRequirementItemInside<T>)
            .FirstOrDefault(found => found != null);

    public static T? FindSubProfileTO<T>(this MyProfileTO profileTO) where T : BaseSubProfileTO =>
        profileTO.subProfileTOs.OfType<T>().FirstOrDefault();

    public static bool Exists(this CurrencyAmountTO? definition) => definition?.currency != null;

    public static bool HasReachedEndBefore(this BeatmapTO beatmapTo) => beatmapTo.HighestCheckpoint >= beatmapTo.template.GetNumStars();

    /// <summary>
    /// Whether content for the groups in the filter is meant for a player in these A/B groups. Without a group, only an empty filter
    /// matches.
    /// </summary>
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

    /// <summary>The star road of these groups.</summary>
    public static List<StarMilestoneTemplate> GetStarMilestoneTemplatesForABGroups(
        IReadOnlyCollection<string>? abGroupsToMatch, IEnumerable<StarMilestoneTemplate> allMilestones) =>
        [.. allMilestones.Where(milestone => milestone.MatchesAbGroup(abGroupsToMatch)).OrderBy(milestone => milestone.starsRequired)];

    /// <summary>The venue that it opens.</summary>
    public static VenueTemplate? GetVenue(this StarMilestoneTemplate? milestone) => (milestone?.reward as VenueRewardTemplate)?.Venue;

    public static string GetABGroupsString(this ABGroupsTemplate? abGroupsTemplate) =>
        abGroupsTemplate is { abGroups.Count: > 0 } ? string.Concat(abGroupsTemplate.abGroups) : "<Blank ABGroups>";

    /// <summary>A tier holds from its position down to the next one's.</summary>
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
