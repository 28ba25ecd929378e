namespace Kestrine.Model.Songs;

public enum BeatmapPoolType : byte { None, UserCampaign, Everything, AllCampaign }

/// <summary>Defines how beatmaps are chosen for a reward.</summary>
[Record]
public partial class BeatmapPickerTemplate : TesselItem
{
    /// <summary>The groups from which the reward's songs are chosen at random. The songs of all groups are combined.</summary>
    [F(1)] public List<BeatmapPickerSelectionGroupTemplate> SelectionGroups;
    /// <summary>The number of songs to choose; -1 means all.</summary>
    [F(6)] public int PullCount;
    [F(7)] public partial SongDifficulty? Difficulty { get; set; }
    [F(8)] public partial SongTag? SongTag { get; set; }
    [F(9)] public BeatmapPoolType pool = BeatmapPoolType.UserCampaign;
}

[Record]
public partial class BeatmapPickerSelectionGroupTemplate : TesselItem
{
    /// <summary>Songs that are chosen before all other songs.</summary>
    [F(1)] public partial BeatmapTemplate[] CuratedSongs { get; set; }
    /// <summary>Whether the group contains the songs that are unlocked at the player's venue.</summary>
    [F(2)] public bool AvailableSongs;
    /// <summary>Whether the group contains the songs that aren't unlocked at the player's venue yet.</summary>
    [F(3)] public bool LockedSongs;
    /// <summary>The difficulties to choose from. If empty, all of them.</summary>
    [F(4)] public partial SongDifficulty[] DifficultyModes { get; set; }
    /// <summary>The number of songs that the group contributes; -1 means all.</summary>
    [F(6)] public int BeatmapCount;
    /// <summary>The genres to choose from. If empty, all of them.</summary>
    [F(11)] public partial List<SongTag> GenreTags { get; set; }
    /// <summary>Whether the group contains the songs that the player has liked.</summary>
    [F(15)] public bool LikedSongs;
    /// <summary>Whether the group contains the songs of the player's current venue, without those of earlier venues.</summary>
    [F(17)] public bool CurrentVenueSongs;
    [F(18)] public partial List<LocalisedCampaignRecordBoxInfoTemplate> RecordBoxesInfo { get; set; }
    [F(19)] public BaseBeatmapFilter[] Filters;
    /// <summary>Whether the group contains the deluxe songs that the player can currently win.</summary>
    [F(20)] public bool DeluxeSongs;
}

[Record]
public partial class BeatmapPickerSelectionGroupInfo : TesselItem
{
    [F(1)] public BeatmapPickerSelectionGroupTemplate? Group;
    [F(2)] public float Chance;
}
