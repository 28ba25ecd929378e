namespace Kestrine.Rules.Songs;

/// <summary>The star milestone that makes a venue or a song available.</summary>
public sealed class VenueUnlockInfo
{
    public required StarMilestoneTemplate Milestone { get; init; }
    public VenueTemplate? Venue { get; init; }
    public int StarsRequired { get; init; }
}
