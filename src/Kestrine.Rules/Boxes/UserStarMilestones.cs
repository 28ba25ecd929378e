namespace Kestrine.Rules.Boxes;

/// <summary>How far the player's stars have brought them: what they claimed on the way, and the venue that they play in.</summary>
public sealed class UserStarMilestones(MyProfileTO profileTO)
{
    public enum MilestoneState { Locked = 0, Claimable = 1, Claimed = 2 }

    readonly StarMilestonesTO data = profileTO.starMilestoneData ??= new(profileTO.Root);

    public VenueTemplate? CurrentVenue => data.currentVenue;
    public DateTime CurrentVenueReachedTime => data.venueReachedTime;

    // empty yet: all from here on
    public IReadOnlyList<StarMilestoneTemplate> StarMilestones => [];
    public IReadOnlyList<VenueUnlockInfo> SortedVenueUnlockData => [];
    public IReadOnlyList<VenueTemplate> SortedVenues => [];
    public VenueTemplate? HighestVenueInGame => null;
    public CurrencyDefinition? StarsCurrency => null;
    public static List<VenueUnlockInfo> GetSortedVenueUnlockData(IEnumerable<StarMilestoneTemplate> milestones) => [];
    public MilestoneState GetMilestoneStatus(StarMilestoneTemplate milestone) => MilestoneState.Locked;
    public MilestoneState GetMilestoneStatusForNumStars(StarMilestoneTemplate milestone, int stars) => MilestoneState.Locked;
    public bool HasClaimed(StarMilestoneTemplate? milestone) => false;
    public bool HasSeenVenueReward(VenueTemplate? venue) => false;
    public VenueTemplate? GetHighestUnlockedVenueTemplate() => null;
    public bool GetIsInLastVenueMilestone() => false;
    public void OnVenueReached(VenueTemplate? venue) { }
    public void OnVenueRewardSeen(VenueTemplate? venue) { }
    public void OnVenueRewardClaimed(VenueRewardTemplate venueReward, Transaction? transaction, TransactionStep? parentStep, RewardSource? rewardSource) { }
    public void Cmd_MarkClaimed(StarMilestoneTemplate? milestone) { }
    public void Cmd_ForgetClaimedMilestonesAboveMyStarCurrency(int stars) { }
    public void Cmd_ForceSetCurrentVenueDueToMigration(VenueTemplate? venue) { }
    public void Cmd_OnSessionStarted() { }
    public void Cmd_CalculateMilestoneChanges(Transaction transaction, int starsBefore, int starsNow) { }
    public void Cmd_EnsureMilestoneGachaBoxesAreGenerated() { }
    public void Debug_ClearCaches() { }
}
