/*
 * Answers questions about the star road from the player's milestones and stars. MilestoneGroups
 * turns the flat list of milestones into linked groups on first use, and the searches for venues
 * and the rewards between them walk these groups. The dictionary of milestones by venue is also
 * built on first use; neither cache is rebuilt here, so later changes to the milestones wouldn't
 * show. Lookups by stars rely on milestones in ascending order. The Cmd_ methods move the player
 * back after a loss of stars and report an unlocked milestone.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Boxes;

/// <summary>The star road: its milestones, grouped by the stars that they need, and the venues along it.</summary>
public sealed class StarMilestonesSystem
{
    const int EndOfEmptyRoad = 100;

    /// <summary>The milestones between a venue and the next one.</summary>
    public readonly record struct RewardListAndNextVenue(
        bool FoundCurrentVenue, List<StarMilestoneGroup> Groups, StarMilestoneGroup? NextVenueGroup);

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserStarMilestones userStarMilestones = null!;
    [Inject] readonly StarMilestoneGachaBoxSystem starMilestoneGachaBoxes = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly IMorvicAnalytics analytics = null!;

    List<StarMilestoneGroup>? milestoneGroups;
    Dictionary<VenueTemplate, StarMilestoneTemplate>? milestonesByVenue;

    public IReadOnlyList<StarMilestoneGroup> MilestoneGroups => milestoneGroups ??= CreateGroups(userStarMilestones.StarMilestones);

    public bool IsCurrencyForMilestones(CurrencyDefinition? currency) => currency != null && currency == userStarMilestones.StarsCurrency;

    /// <summary>
    /// Takes the last milestone within reach, so with milestones at 10 and 25, 24 stars give the
    /// one at 10 and 9 stars give null.
    /// </summary>
    public StarMilestoneTemplate? GetMilestoneForTotalStars(int stars) =>
        userStarMilestones.StarMilestones.LastOrDefault(milestone => milestone.starsRequired <= stars);

    public StarMilestoneGroup? GetVenueGroupForTotalStars(int stars) =>
        MilestoneGroups.LastOrDefault(group => group.StarsRequired <= stars && group.GetVenueReward() != null);

    public static VenueRewardTemplate? GetVenueRewardTemplateFromMilestone(StarMilestoneTemplate? milestone) =>
        milestone?.reward as VenueRewardTemplate;

    public StarMilestoneTemplate? GetStarMilestoneTemplateForVenue(VenueTemplate? venue)
    {
        if (milestonesByVenue == null)
        {
            // If two milestones gave the same venue, the later one would replace the earlier one.
            milestonesByVenue = [];
            foreach (var info in userStarMilestones.SortedVenueUnlockData) milestonesByVenue[info.Venue!] = info.Milestone;
        }
        return venue == null ? null : milestonesByVenue.GetValueOrDefault(venue);
    }

    /// <summary>
    /// Returns 0 for a null venue or one without a milestone, so 0 doesn't prove that the venue is
    /// on the road.
    /// </summary>
    public int GetStarsRequiredForVenue(VenueTemplate? venue) => GetStarMilestoneTemplateForVenue(venue)?.starsRequired ?? 0;

    public StarMilestoneGroup? FindStarMilestoneGroupForVenue(VenueTemplate? venue) =>
        venue == null ? null : MilestoneGroups.FirstOrDefault(group => group.GetVenueReward()?.Venue?.id == venue.id);

    /// <summary>
    /// Starts after the given group, even if that one has a venue itself. Null means that no venue
    /// follows; the closing group has no milestones and so never matches.
    /// </summary>
    public StarMilestoneGroup? FindNextVenueMilestone(StarMilestoneGroup group)
    {
        var next = group.NextGroup;
        while (next != null && next.GetVenueReward() == null) next = next.NextGroup;
        return next;
    }

    /// <summary>Returns the badge that players have until this venue gives them a new one.</summary>
    public BadgeTemplate? FindPreviousBadge(VenueTemplate? venue)
    {
        // Only venues before this one count, and those without a badge are passed over. With
        // badges on the first and third of four venues, the second gets the first's badge and the
        // fourth gets the third's.
        var venues = userStarMilestones.SortedVenues;
        return venues.Contains(venue) ? venues.TakeWhile(other => other != venue).LastOrDefault(other => other.badge != null)?.badge : null;
    }

    public static bool IsNewMilestone(StarMilestoneTemplate? before, StarMilestoneTemplate? after) =>
        before != null && after != null && before != after;

    public bool MilestoneHasNewVenue(StarMilestoneTemplate? milestone) =>
        GetVenueRewardTemplateFromMilestone(milestone) is { } reward && reward.Venue != userStarMilestones.CurrentVenue;

    /// <summary>
    /// Stops at the first milestone above the limit, which is correct only in ascending order. The
    /// sequence is lazy: statuses and boxes are checked during enumeration, so claiming a milestone
    /// meanwhile can affect what follows.
    /// </summary>
    public IEnumerable<StarMilestoneTemplate> FindClaimableMilestones(int upToStars) =>
        userStarMilestones.StarMilestones.TakeWhile(milestone => milestone.starsRequired <= upToStars).Where(milestone =>
            userStarMilestones.GetMilestoneStatus(milestone) == UserStarMilestones.MilestoneState.Claimable
            && starMilestoneGachaBoxes.GachaBoxCanBeClaimed(milestone));

    /// <param name="gachaBoxesOnly">Makes no difference, since everything but boxes is claimed automatically.</param>
    public StarMilestoneTemplate? GetFirstClaimableMilestone(int upToStars, bool gachaBoxesOnly = false) =>
        FindClaimableMilestones(upToStars).FirstOrDefault();

    /// <summary>Whether the milestone's reward can be given. A box of songs may have nothing left for players who own them all.</summary>
    public bool HasRewardToGive(StarMilestoneTemplate milestone) =>
        milestone.reward is not GachaBoxRewardTemplate || starMilestoneGachaBoxes.GachaBoxCanBeClaimed(milestone);

    public bool HasAnyRewardToClaim(int upToStars, bool gachaBoxesOnly = false) =>
        GetFirstClaimableMilestone(upToStars, gachaBoxesOnly) != null;

    /// <summary>
    /// On a road of venue A, groups 1 and 2, then venue B, asking for A returns groups 1 and 2 with
    /// B as the next venue. For the last venue the next one is null, and the list ends with the
    /// empty closing group. An unknown venue gives an empty list.
    /// </summary>
    public RewardListAndNextVenue CalcRewardListBetweenVenues(VenueTemplate? currentVenue)
    {
        List<StarMilestoneGroup> between = [];
        var found = false;
        foreach (var group in MilestoneGroups)
        {
            if (group.GetVenueReward() is { } reward)
            {
                // Tested before found is updated; the other way round, the current venue would be
                // returned as its own next venue.
                if (found) return new(found, between, group);
                found = reward.Venue == currentVenue;
            }
            else if (found) between.Add(group);
        }
        return new(found, between, null);
    }

    /// <summary>
    /// Moves the player back to the last venue for which they have enough stars. Rewards that they have claimed stay theirs.
    /// </summary>
    public void Cmd_RecalculateMilesStonesDueToStarLoss()
    {
        var stars = userCurrencies.ActualStarCurrencyAmount;
        // Without a venue within reach, the current venue stays as it is, but the boxes above the
        // star count are still forgotten.
        if (GetVenueGroupForTotalStars(stars)?.GetVenueReward() is { } reward)
            userStarMilestones.Cmd_ForceSetCurrentVenueDueToMigration(reward.Venue);
        starMilestoneGachaBoxes.Cmd_ForgetGachaBoxesAboveMyStar(stars);
    }

    public void Cmd_SendUnlockMilestoneAnalyticEvent(StarMilestoneTemplate? newMilestone)
    {
        if (newMilestone?.reward is null or VenueRewardTemplate || !analytics.Enabled) return;
        // Compares star counts, not milestones, so any milestone at that count is marked. Without
        // a configured milestone this is false.
        var unlocksDeluxe = newMilestone.starsRequired == gameConfig.DeluxeModeSettings.FeatureUnlocksAtStarMilestone?.starsRequired;
        var evt = new MorvicAnalyticEvent(UnlockEvent)
            .Add(KestrineAnalyticsConstants.RewardSource, StarRoadRewardSource)
            .Add(Item, newMilestone.idLabel)
            .Add(ItemQuantity, 1)
            .Add(ModeUnlock, unlocksDeluxe ? ModeUnlock_Deluxe : null);
        if (userStarMilestones.GetHighestUnlockedVenueTemplate() is { } venue) evt.Add(Venue_ID, venue.id);
        userCurrencies.AddCommonCurrenciesToAnalyticEvent(evt);
        analytics.Track(evt);
    }

    /// <summary>
    /// Only neighbours are compared, so equal star counts must be adjacent or they end up in
    /// separate groups.
    /// </summary>
    static List<StarMilestoneGroup> CreateGroups(IEnumerable<StarMilestoneTemplate> milestones)
    {
        List<StarMilestoneGroup> groups = [];
        foreach (var milestone in milestones)
        {
            if (groups.Count == 0 || groups[^1].StarsRequired != milestone.starsRequired) groups.Add(new(milestone.starsRequired));
            groups[^1].Milestones.Add(milestone);
        }

        // From the last milestone to the end of the road, it is as far as between the last two milestones.
        var end = groups switch
        {
            [] => EndOfEmptyRoad,
            [var only] => 2 * only.StarsRequired,
            [.., var secondToLast, var last] => 2 * last.StarsRequired - secondToLast.StarsRequired,
        };
        // Milestones at 10, 10 and 25 make two groups, and the end is at 2 * 25 - 10 = 40. A
        // single group at 10 puts it at 20.
        groups.Add(new(end) { IsLastMilestoneGroup = true });

        // Linking comes after the closing group is added, so the last real group points to it. The
        // first group has no previous one, and the closing group has no next one.
        for (var i = 1; i < groups.Count; i++)
        {
            groups[i].PreviousGroup = groups[i - 1];
            groups[i - 1].NextGroup = groups[i];
        }
        return groups;
    }
}
