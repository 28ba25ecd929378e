namespace Kestrine.Model.Songs;

public enum SongCollectionSortType : byte { NA, ScoreAscending, ScoreDescending }

public enum SongCollectionFilterType : short
{
    NA = 0,
    SongTag = 1,
    AllSongs = 2,
    UnownedSongs = 3,
    LikedSongs = 5,
    SongDifficulty = 6,
    DeluxeSongs = 7,
    SongsWithDeluxeBeatmapsNotUnlockedYet = 8,
    EventSong_Totaliser = 9,
    DisabledSongs = 10,
}

[Record]
public partial class SongCollectionFilter : TesselItem
{
    [F(1, Always)] public uint id;
    [F(5, Always)] public string idLabel;
    /// <summary>The tag of the songs that a filter of the type SongTag shows.</summary>
    [F(6)] public partial SongTag? songTag { get; set; }
    [F(8)] public string TagColor;
    [F(9)] public SongCollectionFilterType Type;
    [F(10)] public partial VantorAsset? Icon { get; set; }
    /// <summary>The difficulty of the songs that a filter of the type SongDifficulty shows.</summary>
    [F(11)] public partial SongDifficulty? songDifficulty { get; set; }
    [F(12)] public partial Translation? NameLoc { get; set; }
    [F(13)] public bool Invisible;
    /// <summary>The player can choose the filter while this is met.</summary>
    [F(14)] public RequirementTemplate? ShowRequirements;
}

[Record]
public partial class SongCollectionSettings : TesselItem
{
    [F(1)] public partial List<SongCollectionFilter> Filters { get; set; }
    /// <summary>The filter that applies while the player has chosen no other.</summary>
    [F(2)] public partial SongCollectionFilter? DefaultFilter { get; set; }
    [F(3)] public SongCollectionSortType DefaultSort;
    [F(4)] public bool EnableMultiFilters;
    [F(5)] public partial FlyingCurrencyDefinition? HeartFlyingCurrency { get; set; }
}

[Record]
public partial class SongConfigSettings : TesselItem
{
    [F(1)] public partial GameSKU? gameSku { get; set; }
}

[Record]
public partial class SongCurationSettings : TesselItem
{
    /// <summary>The length of the stored list of songs that were recently chosen for events.</summary>
    [F(1)] public int historyLength;
    /// <summary>
    /// A song that was chosen this many times in the stored history isn't chosen again. 1 counts as 2, and 0 excludes no song.
    /// </summary>
    [F(2)] public int repeatsAllowed;
}

[Record]
public partial class SongDisableSettings : TesselItem
{
    [F(1)] public partial TimeSpan unlimitedPlayPerSongDisabled { get; set; }
    [F(2)] public partial TimeSpan maxUnlimitedPlayRewarded { get; set; }
    [F(3)] public partial VantorAsset? disabledCoverArt { get; set; }
}

[Record]
public partial class SongSettings : TesselItem
{
    [F(1)] public partial VantorAsset? SongNotLoadedSprite { get; set; }
}

[Record]
public partial class SongSelectionWeighting : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public int totaliser;
    [F(4)] public int shuffle;
    [F(5)] public int easyQueue;
    [F(6)] public int box;
}

[Record]
public partial class SongWeightingTag : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
}

[Record]
public partial class SongWeightingScore : TesselItem
{
    [F(1)] public partial SongWeightingTag? tag { get; set; }
    /// <summary>The tag's weight, in thousandths.</summary>
    [F(2)] public int weight3dp;
}

[Record]
public partial class SongWeightingTagAndValues : TesselItem
{
    [F(1)] public partial SongWeightingTag? tag { get; set; }
    /// <summary>The weights, in thousandths, for an answer that was chosen once, twice, and so on.</summary>
    [F(2)] public int[] values3dp;
}
