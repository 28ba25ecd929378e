namespace Kestrine.Model.Play;

/// <summary>
/// Settings that determine what a play feels like: time windows, points, streaks, checkpoints, and the price for continuing.
/// </summary>
[Record]
public partial class TopOfFunnelConfigTemplate : TesselItem
{
    /// <summary>Seconds in which the player can continue after a failed song; 0 means no limit.</summary>
    [F(7)] public float RetryCountdown;
    [F(9), Unread] public float InteractionHeightToLaneWidthRatio;
    [F(11), Unread] public int ScorePerInteraction;
    [F(13), Unread] public TrackGenerationTemplate[] TrackGenerationConfigs;
    /// <summary>The length of a note's time window in seconds, from the earliest possible hit to the latest.</summary>
    [F(15)] public float HitAreaDefaultTime;
    /// <summary>The largest deviation of a hit for each judgement: 0 is exact, 1 the edge of the note's time window.</summary>
    [F(16)] public FloatForScoreType[] DefaultTargetAreaFractionForScores;
    /// <summary>Hits that come earlier than this many seconds before the note count as too early.</summary>
    [F(17)] public float timingsSecsForTooEarly;
    [F(18)] public IntForScoreType[] ScoreForScores;
    [F(19)] public int ScoreForHoldIntermediateBeat;
    [F(20)] public FloatForGameInteractionType[] HitAreaModifierForInteractions;
    [F(21)] public FloatForScoreType[] FlickTargetAreaFractionForScores;
    [F(22)] public partial VantorAsset? RhythmGameScene { get; set; }
    /// <summary>The judgements that keep a streak going.</summary>
    [F(25, Repeated)] public ScoreType[] ScoreTypesForStreak;
    [F(26)] public float HUDCircleHeightToScreenHeight;
    [F(27)] public float HUDCircleCenterYScreenHeightFraction;
    [F(29, Repeated)] public ScoreType[] ScoreTypesForPerfectSnap;
    /// <summary>After a streak was broken, the next one can't be broken for this many seconds of the song.</summary>
    [F(31)] public double StreakShieldTime;
    [F(35)] public int[] SongUnlockGoldDiscCosts;
    [F(37), Unread] public int MaxStarsInSong;
    [F(38, Repeated), Unread] public CurrencyAmountTO[] SongRerollCosts;
    [F(39)] public ScoreTypeName[] ScoreTypeNames;
    [F(40, Repeated)] public ScoreType[] DefaultScoreTypesForGame;
    [F(42), Unread] public TopOfFunnelGameMutatorOption[] Mutators;
    [F(43)] public float InteractionSpacingLaneWidthFraction;
    [F(44)] public StreakColorTemplate? DefaultStreakColors;
    [F(45)] public PlayerNamingTemplate? PlayerNaming;
    [F(46)] public SocialConfigTemplate? SocialConfig;
    [F(49)] public SongStreakColorDefaultsTemplate? DefaultSongStreakColors;
    [F(50)] public float HUDAccuracyFeedbackScreenHeightFraction;
    [F(61), Unread] public MasteryModeSettings? MasteryMode;
    [F(63, ZigZag | Repeated)] public int[] StreakPopupMilestones;
    [F(64)] public ScoringStreakMilestoneForDifficulty[] StreakMilestones;
    [F(65)] public ScoringStarMilestoneForDifficulty[] StarMilestones;
    [F(67)] public DisplayScoreMaxValueForDifficulty[] DisplayScoresForDifficulty;
    [F(71), Unread] public ColourForScoreType[] FeedbackTextByScoreColours;
    [F(74)] public string FeedbackTextWrongLaneColour;
    [F(75)] public BaseRewardTemplate[] RewardForCheckPointReached;
    [F(76, Repeated)] public partial Translation[] CheckpointTitlesLoc { get; set; }
    [F(77)] public partial Translation[] CheckpointCompleteNamesEndingLoc { get; set; }
    [F(78)] public partial Translation[] SongResultsCheckpointDescriptionTitleEndingLoc { get; set; }
    [F(80, Repeated)] public partial Translation[] CheckpointCompleteNamesLoc { get; set; }
    [F(81)] public partial Translation[] CheckpointTitlesEndingLoc { get; set; }
    [F(82, Repeated)] public partial Translation[] SongResultsCheckpointDescriptionTitleLoc { get; set; }
    [F(83, Repeated)] public RetryGameplayTemplate[] RetryGameplayOptions;
    [F(84)] public SingleTouchMultiClaimSettings? SingleTouchMultiClaimSettings;
    [F(85)] public float TapBelowLenientScoringSizeOffset;
    [F(86)] public FloatForScoreType[] SwitchHoldScoreInteractionDistanceMultipliersStraight;
    [F(87)] public BeatTimeFrequencyType DefaultHoldHapticBeatType;
    [F(88)] public BeatTimeFrequencyType DefaultHoldScoringBeatType;
    [F(89)] public FlickSettings? FlickSettings;
    [F(90, Repeated)] public FloatForScoreType[] SwitchHoldScoreInteractionDistanceMultipliersLaneChange;
    [F(91)] public FeedbackColourByScoreType[] FeedbackColoursByScoreType;
    [F(92)] public FeedbackColourByScoreType[] FeedbackColoursByScoreTypePerfectAlternative;
    [F(93, Repeated)] public ScoreType[] ScoreTypesForPerfectSnapPerfectAlternative;
    [F(94)] public DeluxeModeVisualSettings? DeluxeModeVisualSettings;
    [F(95)] public IntForScoreType[] ScoreForSwitchholdIntermediateScores;
    [F(96)] public ScoreTypeName[] AccuracyModeScoreTypeNames;
}

[Record]
public partial class TopOfFunnelGameMutatorOption : TesselItem
{
    [F(1)] public string Name;
    [F(2), Unread] public GameMutatorTemplate? Mutator;
}
