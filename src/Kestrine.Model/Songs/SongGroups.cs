namespace Kestrine.Model.Songs;

public enum SongRemovalType : byte { FullRemoval, Disable }

/// <summary>A tag for songs that have something in common, such as a genre.</summary>
[Record]
public partial class SongTag : TesselItem
{
    [F(1, Always)] public uint id;
    [F(14, Always)] public string idLabel;
    [F(21)] public partial GameSKU? sku { get; set; }
}

[Record]
public partial class SongGroup : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
}

[Record]
public partial class SongBanGroup : TesselItem
{
    [F(1, Always)] public string id;
    [F(3)] public partial CountryTierCountryTemplate[] bannedCountries { get; set; }
    [F(4)] public bool blanketBanned;
    [F(5)] public string comment;
    [F(6)] public SongRemovalType removalType;
    [F(7)] public bool hideCoverArt;
}

/// <summary>A difficulty of charts.</summary>
[Record]
public partial class SongDifficulty : TesselItem
{
    [F(1, Always)] public uint id;
    /// <summary>The order of the difficulties. The easiest has the smallest number.</summary>
    [F(3)] public int difficulty;
    [F(15, Always)] public string idLabel;
}

/// <summary>The name and colours of a difficulty.</summary>
[Record]
public partial class SongDifficultyGameTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial SongDifficulty? difficultyTag { get; set; }
    [F(4)] public string textColour;
    /// <summary>Whether songs of this difficulty show its name.</summary>
    [F(5)] public bool displayTag;
    [F(6)] public GradientTO? backgroundGradient;
    [F(7)] public partial VantorAsset? iconSprite { get; set; }
    [F(8)] public string iconColour;
    [F(9)] public partial VantorAsset? boxVisualBakedImage { get; set; }
    [F(10)] public GradientTO? boxVisualBackgroundGradient;
    /// <summary>The curve that says how often bots reach each fraction of the highest possible score.</summary>
    [F(11)] public AnimationCurveTO? botScoreCurve;
    [F(12)] public partial Translation? nameLoc { get; set; }
    [F(13)] public partial RequirementTemplate? campaignUnlockRequirement { get; set; }
}

[Record]
public partial class SongGenreTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial SongTag? GenreTag { get; set; }
    [F(4, Always)] public string colour;
    [F(5)] public partial VantorAsset? largeImage { get; set; }
    /// <summary>Whether players can search for songs of this genre.</summary>
    [F(6)] public bool showInSongCollectionList;
    [F(7), Unread] public bool isValidQuestTag;
    [F(8)] public partial VantorAsset? icon { get; set; }
    [F(9)] public partial VantorAsset? background { get; set; }
    [F(10)] public partial VantorAsset? boxVisualBakedImage { get; set; }
    [F(11)] public GradientTO? boxVisualBackgroundGradient;
    [F(12)] public partial Translation? displayStringLoc { get; set; }
    [F(13)] public SongWeightingScore[] weightingTags;
}

[Record]
public partial class SongList : TesselItem
{
    [F(1)] public partial SongTemplate[] Songs { get; set; }
}

[Record]
public partial class SongTagList : TesselItem
{
    [F(1)] public partial List<SongTag> Tags { get; set; }
}
