namespace Kestrine.Model.Songs;

public enum BeatmapPoolType : byte { None, UserCampaign, Everything, AllCampaign }

/// <summary>How beatmaps are chosen for a reward.</summary>
[Record]
public partial class BeatmapPickerTemplate : TesselItem
{
    /// <summary>Where the songs come from. Each group adds its own.</summary>
    [F(1)] public List<BeatmapPickerSelectionGroupTemplate> SelectionGroups;
    /// <summary>How many songs are drawn; -1 takes all.</summary>
    [F(6)] public int PullCount;
    [F(7)] public partial SongDifficulty? Difficulty { get; set; }
    [F(8)] public partial SongTag? SongTag { get; set; }
    [F(9)] public BeatmapPoolType pool = BeatmapPoolType.UserCampaign;
}

[Record]
public partial class BeatmapPickerSelectionGroupTemplate : TesselItem
{
    /// <summary>Songs that are drawn before all others.</summary>
    [F(1)] public partial BeatmapTemplate[] CuratedSongs { get; set; }
    /// <summary>Adds the songs that are open at the player's venue.</summary>
    [F(2)] public bool AvailableSongs;
    /// <summary>Adds the songs that aren't open at the player's venue yet.</summary>
    [F(3)] public bool LockedSongs;
    /// <summary>Empty for every difficulty.</summary>
    [F(4)] public partial SongDifficulty[] DifficultyModes { get; set; }
    /// <summary>How many songs the group has to draw from; -1 takes all.</summary>
    [F(6)] public int BeatmapCount;
    /// <summary>Empty for every genre.</summary>
    [F(11)] public partial List<SongTag> GenreTags { get; set; }
    /// <summary>Adds the songs that the player has liked.</summary>
    [F(15)] public bool LikedSongs;
    /// <summary>Adds the songs that the player's venue has opened, without those before it.</summary>
    [F(17)] public bool CurrentVenueSongs;
    [F(18)] public partial List<LocalisedCampaignRecordBoxInfoTemplate> RecordBoxesInfo { get; set; }
    [F(19)] public BaseBeatmapFilter[] Filters;
    /// <summary>Adds the deluxe songs that the player can win now.</summary>
    [F(20)] public bool DeluxeSongs;
}

[Record]
public partial class BeatmapPickerSelectionGroupInfo : TesselItem
{
    [F(1)] public BeatmapPickerSelectionGroupTemplate? Group;
    [F(2)] public float Chance;
}
