namespace Kestrine.Rules.Songs;

/// <summary>The songs that the player likes, in the order in which they did.</summary>
public sealed class UserLikedBeatmaps(MyProfileTO profileTO)
{
    public enum AddResult { Success, NullBeatmap, AlreadyInList }

    public enum RemoveResult { Success, NullBeatmap, WasNotRemoved }

    public LikedBeatmapsTO Data { get; } = profileTO.likedBeatmaps ??= new(profileTO.Root);

    public List<BeatmapTemplate> GetLikedBeatmapList() => Data.likedBeatmaps;
    public List<BeatmapTemplate> GetLikedBeatmaps() => Data.likedBeatmaps;

    // empty yet: all of these
    public bool IsLikedBeatmap(BeatmapTemplate? beatmap) => false;
    public bool BeatmapValidForLikedList(BeatmapTemplate? beatmap) => false;
    public bool BeatmapOwnershipTest(BeatmapTemplate? beatmap) => false;
    public int GetTotalLikedBeatmaps() => 0;
    public int GetTotalLikedBeatmapsForAnalytics() => 0;
    public int GetTotalLikedBeatmapsWithOwnedRemoved() => 0;
    public List<BeatmapTemplate> GetOwnedLikedBeatmaps() => [];
    public AddResult Cmd_AddBeatmaps(IEnumerable<BeatmapTemplate?> beatmaps) => default;
    public RemoveResult Cmd_RemoveBeatmaps(IEnumerable<BeatmapTemplate?> beatmaps) => default;
    public void Cmd_ClearAnyRemovedBeatmaps(BeatmapUsageData? playableSongs, BeatmapTemplate[] allSongsInRecordBoxes) { }
    public void UpdateCache() { }
}
