/*
 * Gives a fixed answer to each question about deluxe songs: the lists are empty, the lookups
 * return null, the checks return false and the counts are 0. The class keeps no state, so the
 * commands and the two initialising methods change nothing, and the members can be called in any
 * order. No answer depends on an argument, so null is accepted as well.
 */
namespace Kestrine.Rules.Songs;

/// <summary>Songs with a second, deluxe chart: which belong together, and which the player has earned the right to collect.</summary>
public sealed class DeluxeBeatmaps
{
    // empty yet: all of these
    public IReadOnlyList<BeatmapTemplate> DeluxeBeatmapsList => [];
    public IReadOnlyList<BeatmapTemplate> CampaignBeatmapsList => [];
    public IReadOnlyList<BeatmapTemplate> UnlockableDeluxeBeatmaps => [];
    public IReadOnlyList<BeatmapTemplate> DeluxeBeatmapsUnlockableInFuture => [];
    public int NumOwnedDeluxeBeatmaps => 0;
    public Grade? GradeToAddSongToBox => null;
    public void Initialise() { }
    public void EnsureInitialised() { }
    public bool IsValidDeluxeBeatmap(BeatmapTemplate? beatmap) => false;
    public bool IsDeluxeBeatmapUnlockable(BeatmapTemplate? deluxeBeatmap) => false;
    public bool IsUnlockableInFuture(BeatmapTemplate? beatmap) => false;
    /// <summary>
    /// Null means that the song has no counterpart, so callers must check the result before they
    /// use it.
    /// </summary>
    public BeatmapTemplate? GetDeluxeVersion(BeatmapTemplate? campaignBeatmap) => null;
    public BeatmapTemplate? GetDeluxeVersion(BeatmapVariant? variant) => null;
    public BeatmapTemplate? GetCampaignVersion(BeatmapTemplate? deluxeBeatmap) => null;
    public BeatmapTemplate? GetCompanionVersion(BeatmapTemplate? beatmap) => null;
    public bool IsDeluxeFeatureUnlocked() => false;
    public bool CalculateCanDeluxeVersionBeUnlocked(BeatmapTO? campaignBeatmapTO) => false;
    public int GetNumDeluxeSongsLeftToUnlock() => 0;
    public int CalcualteNumDeluxeCards() => 0;
    public void Cmd_SongUnlocked(BeatmapTemplate beatmap) { }
    public void Cmd_NewVenueUnlocked() { }
    public void RefreshFeatureUnlockStatus() { }
    /// <summary>
    /// The event leaves here just as it came in, without any deluxe values.
    /// </summary>
    public void PopulateCollectAnalytics(MorvicAnalyticEvent evt) { }
    public void PopulateFullBalanceAnalytics(MorvicAnalyticEvent evt) { }
    public void PopulateRhythmGameEndedAnalytics(MorvicAnalyticEvent evt) { }
}
