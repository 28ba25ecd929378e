namespace Kestrine.Rules.Songs;

/// <summary>The venues that the player's stars lead to, and the one that they have reached. Each opens more of the campaign.</summary>
interface IStarRoad
{
    VenueTemplate? CurrentVenue { get; }
    VenueTemplate? HighestVenueInGame { get; }
    IReadOnlyList<VenueTemplate> SortedVenues { get; }
    IReadOnlyList<VenueUnlockInfo> SortedVenueUnlockData { get; }
}
