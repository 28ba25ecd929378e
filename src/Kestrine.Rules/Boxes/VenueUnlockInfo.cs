namespace Kestrine.Rules.Boxes;

/// <summary>Where on the star road a venue opens.</summary>
public sealed class VenueUnlockInfo
{
    public StarMilestoneTemplate? Milestone { get; set; }
    public VenueTemplate? Venue { get; set; }
    public int StarsRequired { get; set; }
}
