namespace Kestrine.Rules.Songs;

/// <summary>
/// The venues of the star road, and the one that the player has reached. Each venue makes more songs of the campaign available.
/// </summary>
interface IStarRoad
{
    VenueTemplate? CurrentVenue { get; }
    VenueTemplate? HighestVenueInGame { get; }
    IReadOnlyList<VenueTemplate> SortedVenues { get; }
    IReadOnlyList<VenueUnlockInfo> SortedVenueUnlockData { get; }
}
