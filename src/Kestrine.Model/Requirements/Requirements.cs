namespace Kestrine.Model.Requirements;

public enum BeatmapRewardSource : short
{
    NA = 0,
    FTUEStartingRewards = 1,
    VinylRecordBox = 2,
    ShopFeaturedSong = 3,
    ShopRecordBox = 4,
    Gift = 5,
    SongReplacement = 6,
    Cheat = 7,
    FTUETempSong = 8,
    PaintedSongs = 9,
    CardCase = 10,
    StarMilestone = 11,
    DeeplinkReward = 12,
    AppleMusicSyncReward = 13,
    FreeSongChoicePromoReward = 14,
    SeasonPassLevel = 15,
    LiveOpsBundle = 16,
    SongLeaderboardEvent = 17,
    SongLeaderboardEventRank = 18,
    FTUEFullVersion = 19,
    AdTotaliser = 20,
    TotaliserEvent = 21,
    ReactivationBundle = 22,
}

[Kind(3)]
public partial class RequireAnyOf : RequirementItem
{
    /// <summary>Whether none of the requirements may be met, instead of at least one.</summary>
    [F(1)] public bool inverted;
    [F(2)] public RequirementItem[] anyRequirements;
}

[Kind(20)]
public partial class RequireBragAvailable : RequirementItem;

[Kind(31)]
public partial class RequireInLastVenueMilestone : RequirementItem;

[Kind(41)]
public partial class RequireAppleMusicFeatureActive : RequirementItem;

[Kind(42)]
public partial class RequireAppleMusicShouldUpsell : RequirementItem;

[Kind(58)]
public partial class RequireAllOf : RequirementItem
{
    [F(1)] public RequirementItem[] allRequirements;
    /// <summary>Whether at least one requirement has to fail, instead of all being met.</summary>
    [F(2)] public bool inverted;
}

[Kind(63)]
public partial class RequireClaimableJourneyReward : RequirementItem;

/// <summary>One thing that a condition asks for.</summary>
[Family]
public partial class RequirementItem : TesselItem
{
    /// <summary>What the player is told when it isn't met. Empty takes the game's own words.</summary>
    [F(3)] public string failTextOverride;
}
