namespace Kestrine.Rules.Songs;

// How the venues of the star road cut the campaign into ranks.
public sealed partial class CampaignSongsSystem
{
    public int NumCampaignSongsInUserRank => GetReach(starMilestones.CurrentVenue);
    public int NumCampaignSongsInGame => GetReach(starMilestones.HighestVenueInGame);

    public IEnumerable<BeatmapTemplate> GetAllBeatmapsInUserRankEnumerable() => AllBeatmapsInUserCampaign.Take(NumCampaignSongsInUserRank);
    public IEnumerable<BeatmapTemplate> GetUnownedBeatmapsInUserRankEnumerable() =>
        GetAllBeatmapsInUserRankEnumerable().Where(beatmap => !userBeatmaps.IsOwned(beatmap));

    public bool IsSongAvailableInUserRank(BeatmapTemplate? beatmap) =>
        GetIndex(beatmap) is var index and >= 0 && index < NumCampaignSongsInUserRank;

    /// <summary>
    /// How many campaign songs are available at the venue that lies this many venues after the given one, or at the first or last venue if
    /// there is none.
    /// </summary>
    public int GetNumCampaignSongsFromVenueDelta(VenueTemplate? venue, int offset)
    {
        var venues = starMilestones.SortedVenues;
        if (venues.Count == 0) return AllBeatmapsInUserCampaign.Length;
        var index = venues.ToList().FindIndex(other => other.id == venue?.id);
        return GetReach(venues[MorvicMath.Clamp(index + offset, 0, venues.Count - 1)]);
    }

    public int GetNumberOfNewBeatmapsUnlockedInVenue(VenueTemplate? venue) =>
        GetNumCampaignSongsFromVenueDelta(venue, 0) - GetNumCampaignSongsFromVenueDelta(venue, -1);

    /// <summary>Leaves out the venue's songs that the player has won elsewhere before.</summary>
    public int CountSongsToWinInVenue(VenueTemplate? venue) =>
        GetNewBeatmapsUnlockedInVenueEnumerable(venue).Count(beatmap => !userBeatmaps.IsOwned(beatmap));

    public IEnumerable<BeatmapTemplate> GetNewBeatmapsUnlockedInVenueEnumerable(VenueTemplate? venue) =>
        GetRange(GetNumCampaignSongsFromVenueDelta(venue, -1), GetNumCampaignSongsFromVenueDelta(venue, 0));

    public IEnumerable<BeatmapTemplate> GetCurrentRankOnlyCampaignBeatmapsEnumerable() =>
        GetNewBeatmapsUnlockedInVenueEnumerable(starMilestones.CurrentVenue);

    public IEnumerable<BeatmapTemplate> GetNextRankUserCampaignBeatmapsEnumerable() =>
        GetRange(NumCampaignSongsInUserRank, GetNumCampaignSongsFromVenueDelta(starMilestones.CurrentVenue, 1));

    public VenueUnlockInfo? FindUnlockInfoForBeatmap(BeatmapTemplate? beatmap) =>
        GetIndex(beatmap) is var index and >= 0 ? FindUnlockInfoForCampaignBeatmapAtIndex(index) : null;

    public VenueUnlockInfo? FindUnlockInfoForCampaignBeatmapAtIndex(int index) =>
        starMilestones.SortedVenueUnlockData.FirstOrDefault(unlock => unlock.Venue?.numCampaignSongs > index);

    int GetReach(VenueTemplate? venue) => Math.Min(venue?.numCampaignSongs ?? 0, AllBeatmapsInUserCampaign.Length);

    int GetIndex(BeatmapTemplate? beatmap) =>
        beatmap == null ? -1 : Array.FindIndex(AllBeatmapsInUserCampaign, other => other.id == beatmap.id);

    IEnumerable<BeatmapTemplate> GetRange(int start, int end) => AllBeatmapsInUserCampaign.Take(end).Skip(start);
}
