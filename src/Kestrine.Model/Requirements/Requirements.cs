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
    /// <summary>If true, the condition is met if none of its requirements is met. If false, at least one of them must be met.</summary>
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
    /// <summary>If true, the condition is met if at least one requirement isn't met. If false, all of them must be met.</summary>
    [F(2)] public bool inverted;
}

[Kind(63)]
public partial class RequireClaimableJourneyReward : RequirementItem;

/// <summary>One of the requirements in a condition.</summary>
[Family]
public partial class RequirementItem : TesselItem
{
    /// <summary>The text for players who don't meet the requirement. If empty, the game's default text is used.</summary>
    [F(3)] public string failTextOverride;
}
