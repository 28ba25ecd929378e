/*
 * Decides conditions about gacha boxes, star milestones, venues, journey rewards and hard gates.
 * Each handle answers in IsMet, mostly by passing a current value, with the operator and target
 * from the item, to ComparisonUtils. Where an item has several criteria, they must all hold, and a
 * criterion that isn't set is skipped. The milestone handle is the one that remembers something
 * between calls: the star count it last logged as an error.
 */
namespace Kestrine.Rules.Checks;

/// <summary>Checks how many boxes the player has received and opened, and whether a slot's box is in one of the wanted states.</summary>
sealed class RequireCampaignBoxProgressHandle(
    UserCurrencies userCurrencies, UserCampaignGachaBoxSlots slots, CampaignGachaBoxesSystem campaignGachaBoxes, IMorvicTime morvicTime,
    IMorvicPlayerData playerData) : PredicateHandle<RequireCampaignBoxProgress>
{
    /// <summary>
    /// Players on game logic below this version are judged by the slot's stored flag, so that their
    /// results stay the same. Version 18 reads countingDown, while version 19 asks the box system
    /// with the current time.
    /// </summary>
    const int FirstVersionThatAsksTheClock = 19;

    protected override bool IsMet(RequireCampaignBoxProgress item)
    {
        var allocated = item.allocatedBoxesMustBeWishlist ? slots.Data.numWishlistBoxesAllocated : slots.Data.numBoxesAllocated;
        if (!ComparisonUtils.Compare(item.numBoxesOpenedComparer, userCurrencies.NumGoldDiscBoxesOpened, item.numBoxesOpened)) return false;
        if (!ComparisonUtils.Compare(item.numBoxesAllocatedComparer, allocated, item.numBoxesAllocated)) return false;
        // Without a specific slot, all active slots are candidates.
        var wanted = slots.ActiveSlots.FindAll(slot => item.specificSlot == null || slot.template == item.specificSlot);
        var asksForState = item.specificBox != null || item.notReadyToOpen || item.readyToOpen || item.isOpening || item.readyToClaim;
        // One fitting slot is enough. The condition is also met if no state is asked for, or if no
        // active slot is a candidate, so in those cases only the two counts above decide.
        return !asksForState || wanted.Count == 0 || wanted.Exists(slot =>
            (item.specificBox == null || slot.gachaBox?.box == item.specificBox) && IsInState(item, slot));
    }

    /// <summary>
    /// The flags of the item are alternatives, so one matching state is enough. With both
    /// notReadyToOpen and readyToOpen set, a slot that isn't counting down passes either way.
    /// </summary>
    bool IsInState(RequireCampaignBoxProgress item, CampaignGachaBoxSlotTO slot)
    {
        // Read once, so that the checks below judge the slot at the same moment.
        var now = morvicTime.ExecutionTimestamp;
        var canBegin = campaignGachaBoxes.CanCountdownBegin(slot.template, now);
        return item.notReadyToOpen && !slot.countingDown && !canBegin
            || item.readyToOpen && canBegin
            || item.isOpening && (playerData.GameLogicVersion < FirstVersionThatAsksTheClock
                ? slot.countingDown : campaignGachaBoxes.IsCountingDown(slot.template, now))
            || item.readyToClaim && campaignGachaBoxes.CanBeClaimed(slot.template, now);
    }
}

sealed class RequireNextCampaignGachaBoxHandle(CampaignGachaBoxesSystem campaignGachaBoxes) : PredicateHandle<RequireNextCampaignGachaBox>
{
    /// <summary>
    /// Slots without a box are passed over. With no active slots the condition isn't met.
    /// </summary>
    protected override bool IsMet(RequireNextCampaignGachaBox item) =>
        campaignGachaBoxes.GetActiveSlots().Exists(slot => slot.gachaBox?.box is { } box && item.RequiredGachaBoxes.Contains(box));
}

sealed class RequireRecordBoxTotalizerHandle(UserCurrencies userCurrencies) : PredicateHandle<RequireRecordBoxTotalizer>
{
    protected override bool IsMet(RequireRecordBoxTotalizer item) =>
        ComparisonUtils.Compare(item.numBoxesOpenedComparer, userCurrencies.NumGoldDiscBoxesOpened, item.numBoxesOpened);
}

sealed class RequireVenueGachaBoxesSinceNewVenueHandle(UserCampaignGachaBoxSlots slots)
    : PredicateHandle<RequireVenueGachaBoxesSinceNewVenue>
{
    protected override bool IsMet(RequireVenueGachaBoxesSinceNewVenue item) =>
        ComparisonUtils.Compare(item.ValueComparer, slots.GetNumVenueBoxesOpenedSinceVenueUnlock(), item.Value);
}

/// <summary>
/// Compares the player's stars with an exact count, a milestone, or both, using the same operator.
/// If both are given, both must hold.
/// </summary>
sealed class RequireStarMilestoneHandle(UserGrades userGrades, StarMilestonesSystem starMilestones) : PredicateHandle<RequireStarMilestone>
{
    /// <summary>
    /// Starts at -1 so that a count of 0 is still reported.
    /// </summary>
    int reported = -1;

    protected override bool IsMet(RequireStarMilestone item)
    {
        var stars = userGrades.TotalStarsEarned;
        // A count of zero or less turns this check off.
        if (item.orExactStarCount > 0 && !ComparisonUtils.Compare(item.comparer, stars, item.orExactStarCount)) return false;
        if (item.starMilestone is not { } milestone) return true;
        // Without an adjustment, milestones are compared with each other, so stars earned beyond
        // the last one don't matter. If milestones need 100 and 200 stars, a player with 130 is
        // compared as 100. With an adjustment of -10 on the first, the real 130 is compared with
        // 90.
        return item.milestoneStarAdjustment == 0
            ? ComparisonUtils.Compare(item.comparer, GetStarsOfReachedMilestone(stars), milestone.starsRequired)
            : ComparisonUtils.Compare(item.comparer, stars, milestone.starsRequired + item.milestoneStarAdjustment);
    }

    /// <summary>Returns the stars that the last reached milestone requires. Before the first milestone, returns all stars.</summary>
    int GetStarsOfReachedMilestone(int stars)
    {
        if (starMilestones.GetMilestoneForTotalStars(stars) is { } milestone) return milestone.starsRequired;
        // Conditions are checked often, so the same number isn't reported twice in a row.
        if (reported != stars)
            Logger.ErrorCh("StarMilestonesSystem", ErrorCodes.StarMilestonesSystem_CouldNotFindStarMilestone,
                "Couldn't find milestone for number of stars:", stars);
        // Only the latest failing count is kept, so the counts 5, 6, 5 log three errors, while 5,
        // 5, 5 logs one.
        reported = stars;
        return stars;
    }
}

/// <summary>Outdated, since stars are counted instead. Never met.</summary>
sealed class RequireTotalMedalScoreMilestoneHandle : PredicateHandle<RequireTotalMedalScoreMilestone>
{
    protected override bool IsMet(RequireTotalMedalScoreMilestone item) => false;
}

sealed class RequireInLastVenueMilestoneHandle(UserStarMilestones userStarMilestones) : PredicateHandle<RequireInLastVenueMilestone>
{
    protected override bool IsMet(RequireInLastVenueMilestone item) => userStarMilestones.GetIsInLastVenueMilestone();
}

sealed class RequireTimeInCurrentVenueHandle(
    UserStarMilestones userStarMilestones, KestrineTime time) : PredicateHandle<RequireTimeInCurrentVenue>
{
    /// <summary>
    /// The duration is added to the time of arrival. For a venue reached at 10:00 and a duration of
    /// two hours, the clock is compared with 12:00.
    /// </summary>
    protected override bool IsMet(RequireTimeInCurrentVenue item) =>
        ComparisonUtils.Compare(item.comparer, time.Timestamp, userStarMilestones.CurrentVenueReachedTime + item.duration);
}

sealed class RequireClaimableJourneyRewardHandle(StarMilestonesSystem starMilestones, UserCurrencies userCurrencies)
    : PredicateHandle<RequireClaimableJourneyReward>
{
    /// <summary>
    /// Goes by the star currency the player holds, not by the total stars earned that the milestone
    /// condition uses.
    /// </summary>
    protected override bool IsMet(RequireClaimableJourneyReward item) =>
        starMilestones.HasAnyRewardToClaim(userCurrencies.ActualStarCurrencyAmount);
}

sealed class RequireHardGateHandle(HardGates hardGates) : PredicateHandle<RequireHardGate>
{
    /// <summary>
    /// The two questions about being gated are asked only if the item cares about the answer, so
    /// Any skips that work.
    /// </summary>
    protected override bool IsMet(RequireHardGate item) =>
        ComparisonUtils.Matches(item.requiresPassActive, hardGates.HasActiveHardGatePassNow())
        && ComparisonUtils.Matches(item.shopBundleEnabled, hardGates.HardGatePassShopBundleEnabled)
        && (item.hardGatedNow == YesNoAny.Any || ComparisonUtils.Matches(item.hardGatedNow, hardGates.IsUserHardGated()))
        && (item.canEverBeHardGated == YesNoAny.Any
            || ComparisonUtils.Matches(item.canEverBeHardGated, hardGates.UserCampaignCanGetIntoHardGateSituation()))
        && ComparisonUtils.Compare(item.activePassTimeLeftComparer, hardGates.HardGatePassTimeLeft, item.activePassTimeLeft);
}
