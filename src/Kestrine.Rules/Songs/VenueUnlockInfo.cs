namespace Kestrine.Rules.Songs;

/// <summary>The star milestone that opens a venue, or songs.</summary>
public sealed class VenueUnlockInfo
{
    public required StarMilestoneTemplate Milestone { get; init; }
    public VenueTemplate? Venue { get; init; }
    public int StarsRequired { get; init; }
}
