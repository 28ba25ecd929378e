namespace Kestrine.Model.Tutorials;

/// <summary>A new player's first steps: tutorials, hints, and which features are unlocked when.</summary>
[Record]
public partial class FtueConfig : TesselItem
{
    [F(2)] public string[] abGroups;
    [F(11)] public RequirementAndReward[] checkpointRewardsOverride;
    [F(12)] public partial RequirementTemplate? flyMedalToCurrencyHudRequirement { get; set; }
    [F(13)] public partial RequirementTemplate? songCollectionUnlockedReq { get; set; }
    [F(14)] public partial FtueFlowTemplate? initialGameplayFLow { get; set; }
    [F(15)] public partial FtueFlag? notificationPermissionAcceptedFlag { get; set; }
    [F(20)] public partial RequirementTemplate? showSongCollectionElementHighlight { get; set; }
    /// <summary>While this is met, continuing after a failed song is free.</summary>
    [F(25)] public partial RequirementTemplate? freeGemSkipRequirement { get; set; }
    [F(28)] public partial VantorAsset? SongCollectionElementHighlight { get; set; }
    [F(30)] public partial RequirementTemplate? showProfileElementRequirement { get; set; }
    [F(31)] public partial RequirementTemplate? forceShowRecordBoxProgressRequirement { get; set; }
    /// <summary>While this is met, players who fail a song must continue it, as long as they can pay for that.</summary>
    [F(33)] public partial RequirementTemplate? disableContinueScreenCountdown { get; set; }
    [F(34)] public partial FtueFlag? ftueSkipped { get; set; }
    [F(35)] public partial RequirementTemplate? showFtueSkipButtonRequirement { get; set; }
    [F(36)] public BaseActionTemplate[] ftueSkippedAction;
    [F(37)] public partial FtueFlag? calibrationIntroductionFlag { get; set; }
    [F(38)] public partial RequirementTemplate? challengesUnlockedRequirement { get; set; }
    [F(39)] public partial RequirementTemplate? songCollectionMedalBubbleShowReq { get; set; }
    [F(40)] public partial RequirementTemplate? sendFullInteractionTypeAnalyticsRequirement { get; set; }
    [F(41)] public partial RequirementTemplate? skippableSongResultsRequirement { get; set; }
    [F(42)] public partial RequirementTemplate? socialUnlockedRequirement { get; set; }
    [F(43)] public float interactionDialogCloseBtnDelaySecs = 1.5f;
    [F(44)] public float interactionDialogVdieoCloseBtnDelayLerpSecs = 0.5f;
    /// <summary>While this is met, a countdown is shown before each of the first notes.</summary>
    [F(45)] public partial RequirementTemplate? gameplayFirstSongInteractiveTutorialRequirement { get; set; }
    /// <summary>While this is met, the song is rewound when a note was missed.</summary>
    [F(46)] public partial RequirementTemplate? gameplayNoMissRequirement { get; set; }
    [F(47)] public partial RequirementTemplate? gameplayEarlyTapTutorialRequirement { get; set; }
    /// <summary>The countdown is shown until the player has hit this many notes.</summary>
    [F(50, ZigZag)] public int gameplayCountdownNumTiles;
    /// <summary>The number of beats between two numbers of the countdown.</summary>
    [F(51, ZigZag)] public int gameplayCountdownNumBeats;
    /// <summary>The first number of the countdown, at most 5.</summary>
    [F(52, ZigZag)] public int gameplayCountdownMaxCount;
    /// <summary>All texts of the countdown appear earlier by this many seconds.</summary>
    [F(53)] public float gameplayCountdownTimeOffset;
    /// <summary>The number of early hits in a row after which a hint is shown.</summary>
    [F(54, ZigZag)] public int gameplayEarlyTutorialTriggersAt;
    /// <summary>Hits before the note count as early if they have this judgement.</summary>
    [F(55)] public ScoreType gameplayEarlyTutorialScore;
    /// <summary>If the song stops after early hits, the overlay disappears this many seconds after the song continues.</summary>
    [F(56)] public float gameplayEarlyTutorialOverlayDuration;
    /// <summary>The overlay for a missed note disappears this many seconds after the song continues.</summary>
    [F(57)] public float gameplayRewindOnMissOverlayDuration;
    [F(58)] public float gameplayGradientSizeTweak;
    /// <summary>The countdown's text disappears this many beats after a missed note.</summary>
    [F(59)] public float gameplayCountdownMissBeatMultiple;
    [F(60)] public bool gameplayBlockAndStopForEarlyTaps;
    /// <summary>If the song doesn't stop after early hits, the hint about them is shown for this many seconds.</summary>
    [F(61)] public float gameplayNoBlockAndStopForEarlyTapsTextDuration;
    [F(62)] public float gameplayCountdownTapNowTimeOffset;
    [F(63)] public float songIntroThumbsShowAfterDuration;
    [F(64, ZigZag)] public int gameplayFirstSongInteractiveOverlayBeats;
    [F(65)] public partial RequirementTemplate? songCollectionScrollUpAnimationReq { get; set; }
    [F(66)] public partial RequirementTemplate? songCollectionWishlistHeartHighlightReq { get; set; }
    [F(67)] public partial VantorAsset? songCollectionWishlistHeartHighlight { get; set; }
    [F(68)] public partial RequirementTemplate? showWishlistInSongCollectionReq { get; set; }
    /// <summary>While this is met, wishlist boxes give the hardest songs only when no others are left.</summary>
    [F(70)] public partial RequirementTemplate? deprioritiseExtremeSongsInWishlistBox { get; set; }
    /// <summary>While this is met, wishlist boxes give hard songs only when no easier ones are left.</summary>
    [F(71)] public partial RequirementTemplate? deprioritiseHardSongsInWishlistBox { get; set; }
    [F(72)] public partial RequirementTemplate? starRoadScrollDownAnimationReq { get; set; }
    /// <summary>While this is met, the home screen may announce items of the shop with a dialog.</summary>
    [F(73)] public partial RequirementTemplate? shopEnabledReq { get; set; }
    /// <summary>The currencies and other rewards that new players get.</summary>
    [F(74)] public BaseRewardCollectionTemplate? StartingCurrencyRewards;
    [F(75)] public bool blockInteractionsDuringPushNotificationPrompt;
    [F(76)] public partial RequirementTemplate? ShowRankBubbleReq { get; set; }
    [F(77)] public partial RequirementTemplate? ShowNoFriendBubbleReq { get; set; }
    /// <summary>Until this is met, swipes are played as taps.</summary>
    [F(78)] public partial RequirementTemplate? gameplayUnlockedSwipesRequirement { get; set; }
    /// <summary>Until this is met, the swipes at the end of holds are left out.</summary>
    [F(79)] public partial RequirementTemplate? gameplayUnlockedHoldSwipesRequirement { get; set; }
    [F(80)] public partial SongDifficulty[] gameplayLockableDifficulties { get; set; }
    [F(82)] public partial FtueFlag? songScreenPrioritizeFtueBubbleFlag { get; set; }
    [F(83)] public partial FtueFlag? trackSkinRewardDialogActiveFlag { get; set; }
}

[Record]
public partial class FTUEBeatmapMappingTemplate : TesselItem
{
    [F(1)] public partial BeatmapTemplate? ftueBeatmap { get; set; }
    [F(2)] public partial BeatmapTemplate? postFTUERewardedBeatmap { get; set; }
    [F(3)] public FTUEBeatmapMappingStyle style;
}

[Record]
public partial class RhythmTutorialTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(3, Always)] public partial VantorAsset? prefab { get; set; }
    [F(4, Always)] public string idLabel;
}

public enum FTUEBeatmapMappingStyle : byte { Unknown, PerformReplacement, NoReplacement }
