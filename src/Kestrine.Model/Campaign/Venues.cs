namespace Kestrine.Model.Campaign;

/// <summary>A stage of the campaign, with the songs that it brings.</summary>
[Record]
public partial class VenueTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(12)] public string visualsColour;
    [F(13)] public GradientTO? visualsGradient;
    [F(15)] public partial VantorAsset? smallIconAsset { get; set; }
    [F(17)] public partial VantorAsset? backgroundImage { get; set; }
    [F(18)] public partial VantorAsset? colourLogo { get; set; }
    [F(19)] public partial VantorAsset? venueElementBackgroundPrefab { get; set; }
    [F(20)] public partial BadgeTemplate? badge { get; set; }
    [F(22)] public GradientTO? visualsGradientBanner;
    [F(24)] public partial VantorAsset? venueSubElementPrefab { get; set; }
    [F(25)] public partial Translation? nameLoc { get; set; }
    [F(26)] public partial LocalisedCampaignRecordBoxInfoTemplate? recordBoxUnlocked { get; set; }
    [F(27)] public int numCampaignSongs;
    [F(28)] public DifficultyAndFloat[] maxDifficultyCounts;
}

/// <summary>What a number of stars gives.</summary>
[Record]
public partial class StarMilestoneTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public string abGroup;
    [F(4)] public int starsRequired;
    [F(5)] public BaseRewardTemplate? reward;
}

[Record]
public partial class StarMilestoneConfigTemplate : TesselItem
{
    [F(1)] public string[] activeAbGroups;
    [F(2)] public ABGroupsTemplate[] allowedABGroups;
    [F(3)] public partial GachaBoxTemplate? VenueGachaBoxFallbackBox { get; set; }
    [F(4)] public partial StarMilestoneTemplate? maxVisibleRank { get; set; }
}

[Record]
public partial class PlayerTotalMedalScoreMilestone : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3, ZigZag)] public int requiredTotalMedalScore;
    [F(4)] public bool unlocksRecordBoxAndChallenges;
    [F(5)] public bool unlocksSocialAndLeaderboards;
}

[Record]
public partial class DeluxeModeSettings : TesselItem
{
    [F(1)] public partial Grade? RequiredGradeToUnlockDeluxeBeatmap { get; set; }
    [F(2)] public RequirementTemplate? FeatureUnlocksAt;
    [F(3)] public partial StarMilestoneTemplate? FeatureUnlocksAtStarMilestone { get; set; }
    [F(4)] public partial CaseTemplate? deluxeCase { get; set; }
}

[Record]
public partial class DeluxeModeVisualSettings : TesselItem
{
    [F(1)] public bool DeluxeModeSwitchHoldsHaveGoldRim;
    [F(2)] public bool DeluxeModeGoldSkinEnabled;
}

[Record]
public partial class MasteryModeSettings : TesselItem
{
    [F(1)] public int UnlockTotalMedalCountRequired;
    [F(2)] public int UnlockPlatinumSongsRequired;
    [F(3)] public int UnlockMasteryModeRecordBoxEvery;
}

[Record]
public partial class WishlistSettings : TesselItem
{
    [F(1, ZigZag)] public int minimumNumLikedBeatmapsToOpenWishlistBox;
    [F(2, ZigZag)] public int numberOfBeatmapsLeftBeforeRequireLessLiked;
    [F(3, ZigZag)] public int numberOfBeatmapsLeftBeforeRequireJustOne;
    [F(4)] public float requireLessLikedBeatmapsDivisor;
}
