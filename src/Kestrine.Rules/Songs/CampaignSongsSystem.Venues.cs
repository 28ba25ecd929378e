/*
 * Translates venues into positions in AllBeatmapsInUserCampaign. A venue's numCampaignSongs is a
 * running total, not the number of songs it adds, so the songs that are new in a venue lie between
 * the total of the venue before and its own. GetReach caps the totals at the campaign's length,
 * GetNumCampaignSongsFromVenueDelta finds neighbouring venues, and GetRange cuts out the songs
 * between two totals.
 */
namespace Kestrine.Rules.Songs;

// How the campaign is divided among the venues of the star road
public sealed partial class CampaignSongsSystem
{
    public int NumCampaignSongsInUserRank => GetReach(starMilestones.CurrentVenue);
    public int NumCampaignSongsInGame => GetReach(starMilestones.HighestVenueInGame);

    public IEnumerable<BeatmapTemplate> GetAllBeatmapsInUserRankEnumerable() => AllBeatmapsInUserCampaign.Take(NumCampaignSongsInUserRank);
    public IEnumerable<BeatmapTemplate> GetUnownedBeatmapsInUserRankEnumerable() =>
        GetAllBeatmapsInUserRankEnumerable().Where(beatmap => !userBeatmaps.IsOwned(beatmap));

    /// <summary>
    /// GetIndex returns -1 for a song outside the campaign, which would pass the upper bound alone.
    /// </summary>
    public bool IsSongAvailableInUserRank(BeatmapTemplate? beatmap) =>
        GetIndex(beatmap) is var index and >= 0 && index < NumCampaignSongsInUserRank;

    /// <summary>
    /// Returns how many campaign songs are available <paramref name="offset"/> venues after the given one. If the road ends before, its
    /// first or last venue is used.
    /// </summary>
    public int GetNumCampaignSongsFromVenueDelta(VenueTemplate? venue, int offset)
    {
        var venues = starMilestones.SortedVenues;
        if (venues.Count == 0) return AllBeatmapsInUserCampaign.Length;
        // An unknown or null venue gives -1, so an offset of 1 leads to the first venue.
        var index = venues.ToList().FindIndex(other => other.id == venue?.id);
        return GetReach(venues[MorvicMath.Clamp(index + offset, 0, venues.Count - 1)]);
    }

    /// <summary>
    /// If the totals of two neighbouring venues are 10 and 25, the second one adds 15 songs.
    /// </summary>
    public int GetNumberOfNewBeatmapsUnlockedInVenue(VenueTemplate? venue) =>
        GetNumCampaignSongsFromVenueDelta(venue, 0) - GetNumCampaignSongsFromVenueDelta(venue, -1);

    /// <summary>Returns the number of songs in the venue that the player doesn't own yet.</summary>
    public int CountSongsToWinInVenue(VenueTemplate? venue) =>
        GetNewBeatmapsUnlockedInVenueEnumerable(venue).Count(beatmap => !userBeatmaps.IsOwned(beatmap));

    public IEnumerable<BeatmapTemplate> GetNewBeatmapsUnlockedInVenueEnumerable(VenueTemplate? venue) =>
        GetRange(GetNumCampaignSongsFromVenueDelta(venue, -1), GetNumCampaignSongsFromVenueDelta(venue, 0));

    public IEnumerable<BeatmapTemplate> GetCurrentRankOnlyCampaignBeatmapsEnumerable() =>
        GetNewBeatmapsUnlockedInVenueEnumerable(starMilestones.CurrentVenue);

    /// <summary>
    /// At the last venue both ends are the same, so the result is empty. Without a current venue it
    /// starts at 0 and covers the songs of the first venue.
    /// </summary>
    public IEnumerable<BeatmapTemplate> GetNextRankUserCampaignBeatmapsEnumerable() =>
        GetRange(NumCampaignSongsInUserRank, GetNumCampaignSongsFromVenueDelta(starMilestones.CurrentVenue, 1));

    public VenueUnlockInfo? FindUnlockInfoForBeatmap(BeatmapTemplate? beatmap) =>
        GetIndex(beatmap) is var index and >= 0 ? FindUnlockInfoForCampaignBeatmapAtIndex(index) : null;

    /// <summary>
    /// Positions start at 0, so the total must be greater than the index. With totals of 10 and 25,
    /// index 9 belongs to the first venue and index 10 to the second. Null means that no venue
    /// reaches that far.
    /// </summary>
    public VenueUnlockInfo? FindUnlockInfoForCampaignBeatmapAtIndex(int index) =>
        starMilestones.SortedVenueUnlockData.FirstOrDefault(unlock => unlock.Venue?.numCampaignSongs > index);

    /// <summary>
    /// The campaign can have fewer songs than the venue is configured for.
    /// </summary>
    int GetReach(VenueTemplate? venue) => Math.Min(venue?.numCampaignSongs ?? 0, AllBeatmapsInUserCampaign.Length);

    int GetIndex(BeatmapTemplate? beatmap) =>
        beatmap == null ? -1 : Array.FindIndex(AllBeatmapsInUserCampaign, other => other.id == beatmap.id);

    /// <summary>
    /// The end is a position, not a length, so Take must come before Skip. From 10 to 25 this
    /// returns the 15 songs at positions 10 to 24.
    /// </summary>
    IEnumerable<BeatmapTemplate> GetRange(int start, int end) => AllBeatmapsInUserCampaign.Take(end).Skip(start);
}
