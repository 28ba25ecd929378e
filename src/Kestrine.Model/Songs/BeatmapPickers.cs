namespace Kestrine.Model.Songs;

public enum BeatmapPoolType : byte { None, UserCampaign, Everything, AllCampaign }

/// <summary>How beatmaps are chosen for a reward.</summary>
[Record]
public partial class BeatmapPickerTemplate : TesselItem
{
    [F(1)] public List<BeatmapPickerSelectionGroupTemplate> SelectionGroups;
    [F(6)] public int PullCount;
    [F(7)] public partial SongDifficulty? Difficulty { get; set; }
    [F(8)] public partial SongTag? SongTag { get; set; }
    [F(9)] public BeatmapPoolType pool = BeatmapPoolType.UserCampaign;
}

[Record]
public partial class BeatmapPickerSelectionGroupTemplate : TesselItem
{
    [F(1)] public partial BeatmapTemplate[] CuratedSongs { get; set; }
    [F(2)] public bool AvailableSongs;
    [F(3)] public bool LockedSongs;
    [F(4)] public partial SongDifficulty[] DifficultyModes { get; set; }
    [F(6)] public int BeatmapCount;
    [F(11)] public partial List<SongTag> GenreTags { get; set; }
    [F(15)] public bool LikedSongs;
    [F(17)] public bool CurrentVenueSongs;
    [F(18)] public partial List<LocalisedCampaignRecordBoxInfoTemplate> RecordBoxesInfo { get; set; }
    [F(19)] public BaseBeatmapFilter[] Filters;
    [F(20)] public bool DeluxeSongs;
}

[Record]
public partial class BeatmapPickerSelectionGroupInfo : TesselItem
{
    [F(1)] public BeatmapPickerSelectionGroupTemplate? Group;
    [F(2)] public float Chance;
}
