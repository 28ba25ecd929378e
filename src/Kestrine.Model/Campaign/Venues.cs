namespace Kestrine.Model.Campaign;

/// <summary>A venue of the campaign, with the songs that it brings.</summary>
[Record]
public partial class VenueTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>The colour that tints the venue's pictures. If empty, they aren't tinted.</summary>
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
    [F(26), Unread] public partial LocalisedCampaignRecordBoxInfoTemplate? recordBoxUnlocked { get; set; }
    /// <summary>The number of songs that are unlocked at this venue, including those of earlier venues.</summary>
    [F(27)] public int numCampaignSongs;
    /// <summary>The largest number of songs that the venue adds, for each difficulty.</summary>
    [F(28)] public DifficultyAndFloat[] maxDifficultyCounts;
}

/// <summary>A reward for reaching a number of stars.</summary>
[Record]
public partial class StarMilestoneTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public string abGroup;
    /// <summary>The player's total number of stars that the milestone requires, not the stars since the last milestone.</summary>
    [F(4)] public int starsRequired;
    [F(5)] public BaseRewardTemplate? reward;
}

[Record]
public partial class StarMilestoneConfigTemplate : TesselItem
{
    [F(1)] public string[] activeAbGroups;
    [F(2), Unread] public ABGroupsTemplate[] allowedABGroups;
    [F(3)] public partial GachaBoxTemplate? VenueGachaBoxFallbackBox { get; set; }
    [F(4)] public partial StarMilestoneTemplate? maxVisibleRank { get; set; }
}

[Record]
public partial class PlayerTotalMedalScoreMilestone : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3, ZigZag)] public int requiredTotalMedalScore;
    [F(4), Unread] public bool unlocksRecordBoxAndChallenges;
    [F(5), Unread] public bool unlocksSocialAndLeaderboards;
}

[Record]
public partial class DeluxeModeSettings : TesselItem
{
    /// <summary>The grade that a song needs before its deluxe version can be won.</summary>
    [F(1)] public partial Grade? RequiredGradeToUnlockDeluxeBeatmap { get; set; }
    [F(2)] public RequirementTemplate? FeatureUnlocksAt;
    /// <summary>
    /// The milestone at which the star road shows that deluxe songs are unlocked. FeatureUnlocksAt decides when they are really unlocked.
    /// </summary>
    [F(3)] public partial StarMilestoneTemplate? FeatureUnlocksAtStarMilestone { get; set; }
    /// <summary>The case that is opened by deluxe cards.</summary>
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
    [F(1), Unread] public int UnlockTotalMedalCountRequired;
    [F(2), Unread] public int UnlockPlatinumSongsRequired;
    [F(3), Unread] public int UnlockMasteryModeRecordBoxEvery;
}

[Record]
public partial class WishlistSettings : TesselItem
{
    /// <summary>The number of songs that the player has to like before they can open a wishlist box.</summary>
    [F(1, ZigZag)] public int minimumNumLikedBeatmapsToOpenWishlistBox;
    /// <summary>If fewer songs than this are left to win, requireLessLikedBeatmapsDivisor determines how many have to be liked.</summary>
    [F(2, ZigZag)] public int numberOfBeatmapsLeftBeforeRequireLessLiked;
    /// <summary>If fewer songs than this are left to win, one liked song is enough to open a wishlist box.</summary>
    [F(3, ZigZag)] public int numberOfBeatmapsLeftBeforeRequireJustOne;
    /// <summary>The number of songs that have to be liked is the number of songs left to win, divided by this.</summary>
    [F(4)] public float requireLessLikedBeatmapsDivisor;
}
