namespace Kestrine.Rules.Songs;

/// <summary>The player's own campaign: which songs they can play at all, in which order they come, and which venue brings them.</summary>
public sealed class CampaignSongsSystem
{
    // empty yet: all of these
    public BeatmapUsageData AllUserPlayableBeatmaps { get; } = new();
    public BeatmapUsageData AllDisabledBeatmaps { get; } = new();
    public BeatmapUsageData AllRemovedBeatmaps { get; } = new();
    public BeatmapTemplate[] AllBeatmapsInUserCampaign => [];
    public int NumCampaignSongsInUserRank => 0;
    public int NumCampaignSongsInGame => 0;
    public bool IsUserPlayable(BeatmapTemplate? beatmap) => true;
    public bool ShouldCompensate(BeatmapTemplate? beatmap) => false;
    public IEnumerable<BeatmapTemplate> GetAllUserPlayableCampaignBeatmapsEnumerable() => [];
    public BeatmapTemplate[] FindWeightedBeatmapsOrdered(IEnumerable<BeatmapTemplate> beatmaps, int maxSongs) => [];
    public BeatmapTemplate[] CalculateUserTempTutorialBeatmaps() => [];
    public IEnumerable<BeatmapTemplate> GetAllBeatmapsInUserRankEnumerable() => [];
    public int GetNumCampaignSongsFromVenueDelta(VenueTemplate? venue, int offset) => 0;
    public int GetNumberOfNewBeatmapsUnlockedInVenue(VenueTemplate? venue) => 0;
    public IEnumerable<BeatmapTemplate> GetNewBeatmapsUnlockedInVenueEnumerable(VenueTemplate? venue) => [];
    public IEnumerable<BeatmapTemplate> GetCurrentRankOnlyCampaignBeatmapsEnumerable() => [];
    public IEnumerable<BeatmapTemplate> GetNextRankUserCampaignBeatmapsEnumerable() => [];
    public bool IsSongAvailableInUserRank(BeatmapTemplate? beatmap) => false;
    public bool FindIfAnyUnownedBeatmapsInUserCampaign() => false;
    public IEnumerable<BeatmapTemplate> GetUnownedBeatmapsInUserCampaignEnumerable() => [];
    public IEnumerable<BeatmapTemplate> GetOwnedBeatmapsInUserCampaignEnumerable() => [];
    public IEnumerable<BeatmapTemplate> GetUnownedBeatmapsInUserRankEnumerable() => [];
    public VenueUnlockInfo? FindUnlockInfoForBeatmap(BeatmapTemplate? beatmap) => null;
    public VenueUnlockInfo? FindUnlockInfoForCampaignBeatmapAtIndex(int index) => null;
    public void Cmd_ProfileWeightsChanged() { }
    public void ClearAllCachingForTests() { }
}
