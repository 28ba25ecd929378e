namespace Kestrine.Rules.Boxes;

/// <summary>
/// The player's progress on the star road: the claimed milestones and the current venue. Claimed milestones stay claimed even if the player
/// loses stars.
/// </summary>
public sealed partial class UserStarMilestones(MyProfileTO profileTO) : IStarRoad
{
    public enum MilestoneState { Locked = 0, Claimable = 1, Claimed = 2 }

    [Inject] readonly IMorvicDiContainer container = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly StarMilestonesSystem starMilestones = null!;
    [Inject] readonly StarMilestoneGachaBoxSystem starMilestoneGachaBoxes = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxes = null!;
    [Inject] readonly CasesSystem cases = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly ShopSubSystems shopSubSystems = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    readonly StarMilestonesTO data = profileTO.starMilestoneData ??= new(profileTO.Root);
    StarMilestoneTemplate[]? milestones;
    List<VenueUnlockInfo>? sortedVenueUnlockData;
    VenueTemplate[]? sortedVenues;

    /// <summary>The milestones of this player's star road, the one with the fewest stars first.</summary>
    public IReadOnlyList<StarMilestoneTemplate> StarMilestones => milestones ??= FindMilestones();
    /// <summary>The milestones that unlock a venue, in the order of the star road.</summary>
    public IReadOnlyList<VenueUnlockInfo> SortedVenueUnlockData => sortedVenueUnlockData ??= GetSortedVenueUnlockData(StarMilestones);
    public IReadOnlyList<VenueTemplate> SortedVenues => sortedVenues ??= [.. SortedVenueUnlockData.Select(info => info.Venue!)];
    public VenueTemplate? HighestVenueInGame => SortedVenues.LastOrDefault();

    public VenueTemplate? CurrentVenue => data.currentVenue ?? SortedVenues.FirstOrDefault();
    public DateTime CurrentVenueReachedTime => data.venueReachedTime;
    public CurrencyDefinition? StarsCurrency => gameConfig.CommonCurrencies.StarsCurrency;

    int Stars => userCurrencies.ActualStarCurrencyAmount;

    public static List<VenueUnlockInfo> GetSortedVenueUnlockData(IEnumerable<StarMilestoneTemplate> milestones) =>
    [
        .. milestones.Where(milestone => milestone.GetVenue() != null)
            .Select(milestone =>
                new VenueUnlockInfo { Milestone = milestone, Venue = milestone.GetVenue(), StarsRequired = milestone.starsRequired }),
    ];

    public MilestoneState GetMilestoneStatus(StarMilestoneTemplate milestone) => GetMilestoneStatusForNumStars(milestone, Stars);

    public MilestoneState GetMilestoneStatusForNumStars(StarMilestoneTemplate milestone, int stars) =>
        stars < milestone.starsRequired ? MilestoneState.Locked
        : HasClaimed(milestone) ? MilestoneState.Claimed
        : MilestoneState.Claimable;

    /// <summary>Whether the milestone's reward was claimed. For a venue, the player must also have seen it open.</summary>
    public bool HasClaimed(StarMilestoneTemplate? milestone) => WasGiven(milestone) && !IsClaimPendingTransaction(milestone);

    /// <summary>Whether the player has got the reward, even if they haven't seen it yet.</summary>
    public bool WasGiven(StarMilestoneTemplate? milestone) => milestone != null && data.claimedMilestones_id.Contains(milestone.id);

    public bool IsClaimPendingTransaction(StarMilestoneTemplate? milestone) =>
        milestone.GetVenue() is { } venue && !HasSeenVenueReward(venue);

    public bool HasSeenVenueReward(VenueTemplate? venue) =>
        venue != null && !userTransactions.GetUnseenSteps<VenueUnlockedTransactionStep>().Any(step => step.Venue?.id == venue.id);

    public VenueTemplate? GetHighestUnlockedVenueTemplate() =>
        SortedVenueUnlockData.TakeWhile(info => info.StarsRequired <= Stars && WasGiven(info.Milestone)).LastOrDefault()?.Venue;

    public bool GetIsInLastVenueMilestone() => HighestVenueInGame is { } last && last == CurrentVenue;

    /// <summary>Moves the player to the venue, but never back to an earlier one.</summary>
    public void OnVenueReached(VenueTemplate? venue)
    {
        if (venue == null || GetStarsRequired(venue) <= GetStarsRequired(data.currentVenue)) return;
        events.Dispatch(new VenueUnlockedEvent(venue));
        SetCurrentVenue(venue);
    }

    public void OnVenueRewardSeen(VenueTemplate? venue) => OnVenueReached(venue);

    public void OnVenueRewardClaimed(
        VenueRewardTemplate venueReward, Transaction? transaction, TransactionStep? parentStep, RewardSource? rewardSource)
    {
        OnVenueReached(venueReward.Venue);
        transaction?.AddStep(new VenueUnlockedTransactionStep(gameConfig.Root, venueReward.Venue?.id), parentStep, rewardSource);
    }

    public void Cmd_MarkClaimed(StarMilestoneTemplate? milestone)
    {
        if (milestone == null || WasGiven(milestone)) return;
        data.claimedMilestones.Add(milestone);
        // Only this id is added. Setting the whole list would drop milestones that aren't configured at present. When these return, the
        // player would get their rewards again.
        data.claimedMilestones_id.Add(milestone.id);
    }

    /// <summary>Sets the venue after the player has lost stars, without announcing it.</summary>
    public void Cmd_ForceSetCurrentVenueDueToMigration(VenueTemplate? venue)
    {
        if (venue != data.currentVenue) SetCurrentVenue(venue);
    }

    public void BuildCachesIfNecessary() => _ = StarMilestones;

    public void Debug_ClearCaches()
    {
        milestones = null;
        sortedVenueUnlockData = null;
        sortedVenues = null;
    }

    int GetStarsRequired(VenueTemplate? venue) => starMilestones.GetStarMilestoneTemplateForVenue(venue)?.starsRequired ?? -1;

    void SetCurrentVenue(VenueTemplate? venue)
    {
        data.currentVenue = venue;
        data.venueReachedTime = kestrineTime.Timestamp;
    }

    StarMilestoneTemplate[] FindMilestones()
    {
        var config = gameConfig.StarMilestoneConfig;
        var active = GameConfigMetaLogicExtensions.GetStarMilestoneTemplatesForABGroups(config.activeAbGroups, gameConfig.StarMilestones);
        return config.maxVisibleRank is { } last
            ? [.. active.Where(milestone => milestone.starsRequired <= last.starsRequired)] : [.. active];
    }
}
