/*
 * Records progress as transaction steps: a medal score milestone, a new venue, or an unlocked
 * premium pass of a season. The data is kept in StepTO, and the properties give null without it.
 * The venue step also acts when it is seen: it updates the star milestones first and the shop
 * last, using systems that must have been injected by then.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Rewards;

public sealed class TotalMedalScoreMilestoneTransactionStep
    : AnnouncedTransactionStep<TotalMedalScoreMilestoneTransactionStep, TotalMedalScoreMilestoneTransactionStepTO>
{
    public TotalMedalScoreMilestoneTransactionStep() { }
    public TotalMedalScoreMilestoneTransactionStep(PlayerTotalMedalScoreMilestone milestone) =>
        StepTO = new(milestone.Root) { milestone = milestone };

    public PlayerTotalMedalScoreMilestone? Milestone => StepTO?.milestone;
}

public sealed class VenueUnlockedTransactionStep : AnnouncedTransactionStep<VenueUnlockedTransactionStep, VenueUnlockedTransactionStepTO>
{
    [Inject] readonly IMorvicTime morvicTime = null!;
    [Inject] readonly UserStarMilestones userStarMilestones = null!;
    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly ThemedBoxesShopSystem themedBoxesSystem = null!;

    public VenueUnlockedTransactionStep() { }
    public VenueUnlockedTransactionStep(TesselRoot root, uint? venueId) => StepTO = new(root) { venue_id = venueId };

    public VenueTemplate? Venue => StepTO?.venue;

    public override void SendAnalytic(Transaction parent, IMorvicAnalytics analytics)
    {
        // Without a venue template there is no id to report, so no event is sent, even if venue_id
        // is set.
        if (Venue is not { } venue) return;
        analytics.Track(
            CreateCollectAnalyticEvent(parent).Add(Venue_ID, venue.id).Add(Item, "VenueUnlock").Add(ItemQuantity, 1));
    }

    /// <summary>Moves the player to the new venue, and refreshes the shop for it.</summary>
    public override void OnHasBeenSeen(IMorvicEventDispatcher events)
    {
        // The order matters. The milestones handle the venue first, so the later calls already
        // work with the new one. The themed boxes' cache is dropped before the refresh, because a
        // refresh that used it could still show boxes for the previous venue. Venue may be null
        // here and is passed on as it is.
        userStarMilestones.OnVenueRewardSeen(Venue);
        base.OnHasBeenSeen(events);
        themedBoxesSystem.InvalidateCache();
        shopSystem.Cmd_RefreshShop(morvicTime.ExecutionTimestamp);
    }
}

public sealed class SeasonPremiumPassUnlockTransansactionStep : TransactionStepWithTO<SeasonPremiumPassUnlockTransansactionStepTO>
{
    [Inject] readonly UserSeasons userSeasons = null!;

    public SeasonPremiumPassUnlockTransansactionStep() { }
    public SeasonPremiumPassUnlockTransansactionStep(TesselRoot root, LiveOpsSeasonTemplate? seasonTemplate) =>
        StepTO = new(root) { season = seasonTemplate };

    public LiveOpsSeasonTemplate? SeasonTemplate => StepTO?.season;
    /// <summary>
    /// True only while the pass's season is the active one. It is false without a season template
    /// and also between seasons, since an id never equals null. The result can change over time, so
    /// it shouldn't be kept.
    /// </summary>
    public bool IsValidNow => SeasonTemplate is { } season && season.id == userSeasons.ActiveSeason?.id;
}
