namespace Kestrine.Rules.Boxes;

/// <summary>The star road: milestones in groups of as many stars, and the venues along it.</summary>
public sealed class StarMilestonesSystem
{
    // empty yet: all of these
    public IReadOnlyList<StarMilestoneGroup> MilestoneGroups => [];
    public bool IsCurrencyForMilestones(CurrencyDefinition? currency) => false;
    public StarMilestoneTemplate? GetMilestoneForTotalStars(int stars) => null;
    public StarMilestoneGroup? GetVenueGroupForTotalStars(int stars) => null;
    public StarMilestoneTemplate? GetStarMilestoneTemplateForVenue(VenueTemplate? venue) => null;
    public int GetStarsRequiredForVenue(VenueTemplate? venue) => 0;
    public StarMilestoneGroup? FindStarMilestoneGroupForVenue(VenueTemplate? venue) => null;
    public StarMilestoneTemplate? GetFirstClaimableMilestone(int upToStars, bool gachaBoxesOnly = false) => null;
    public bool HasAnyRewardToClaim(int upToStars, bool gachaBoxesOnly = false) => false;
    public void Cmd_RecalculateMilesStonesDueToStarLoss() { }
}
