/*
 * Holds the tuning of the manual calibration, which derives an audio offset from the player's taps
 * to a song. The common settings decide how taps are counted and combined, and contain the setup
 * of a testing step in which the value can be adjusted with buttons. ManualCalibrationStep
 * describes a single step, with its song and its rules for progress.
 */
namespace Kestrine.Model.Audio;

public enum ManualCalibrationValueSetsToUse : byte
{
    None = 0,
    CombinationOfBothStages = 1,
    JustFirstStage = 2,
    JustLastStage = 3,
    /// <summary>
    /// Goes by the flag ContributesToFinalCalibrationValue of each step, and not by the step's
    /// place in the order.
    /// </summary>
    StepContributionBools = 4,
}

/// <summary>
/// The median resists a stray tap better than the mean: offsets of 10, 12 and 80 have a mean of 34
/// but a median of 12.
/// </summary>
public enum ManualCalibrationValueToUse : byte { None, Mean, Median }

[Record]
public partial class ManualCalibrationCommonSettings : TesselItem
{
    /// <summary>
    /// A tap between two beats can be late for the first or early for the second, and this share of
    /// the beat settles which.
    /// </summary>
    [F(2)] public float PercentOfBeatConsideredToNext;
    [F(5)] public ManualCalibrationValueToUse ValueToSetCalibrationWith;
    [F(9, ZigZag)] public int SecondPassGoodTapsToFinish;
    [F(12), Unread] public float ProgressAutomaticallyDuration;
    [F(13)] public float DoubleTapProtectionThreshold;
    [F(20)] public bool SameBeatIgnore;
    [F(21)] public ManualCalibrationValueSetsToUse ValueSetsToUse;
    [F(22)] public float InputLagCompenstation;
    [F(23)] public ManualCalibrationTestingStepSetup? TestingStepSetup;
    [F(24)] public List<DeviceFilter> LogstashMessagesEnabled;
    [F(25)] public RequirementTemplate? ShowCalibrationButtonOnSongIntroScreen;
}

[Record]
public partial class ManualCalibrationTestingStepSetup : TesselItem
{
    [F(1)] public bool TestingStepEnabled;
    [F(2, ZigZag)] public int ClicksToFinish;
    [F(3), Unread] public float AdjustmentAmountEarly;
    [F(4), Unread] public float AdjustmentAmountLate;
    [F(5), Unread] public float AdjustmentMaxAmount;
    [F(6)] public partial BeatmapTemplate? Song { get; set; }
    [F(7)] public float ZeroCalibrationDisplayPercentage;
    [F(9)] public bool NumericCalibrationSignFlipped;
    [F(10, ZigZag)] public int NumericButtonAdjustmentAmountMS;
    [F(11)] public bool NumericShowCurrentValue;
    [F(12)] public bool NumericFlashTileWhenPassPerfect;
    [F(13)] public bool NumericFlashPerfectLineWhenPassPerfect;
    [F(14)] public bool NumericDoHapticWhenPassPerfect;
    /// <summary>
    /// Can be below 0, since an offset may go either way. Zigzag encoding keeps small negative
    /// numbers short: -100 becomes 199.
    /// </summary>
    [F(15, ZigZag)] public int NumericMinimumValueMS;
    [F(16, ZigZag)] public int NumericMaximumValueMS;
    [F(17)] public partial AudioEvent? NumericSoundEventAtEnter { get; set; }
    [F(18)] public partial AudioEvent? NumericSoundEventAtExit { get; set; }
    [F(19)] public partial AudioEvent? NumericSoundEventStaringProcess { get; set; }
    [F(20)] public partial AudioEvent? NumericSoundEventFinishProcess { get; set; }
    /// <summary>
    /// Separate from NumericButtonAdjustmentAmountMS and with its own default, so changing one
    /// leaves the other as it is.
    /// </summary>
    [F(21, ZigZag)] public int NumericButtonPositiveAdjustmentAmountMS = 10;
    /// <summary>
    /// With the defaults, a button held for 0.7 seconds starts to repeat every 0.1 seconds. At 10
    /// ms a step, that moves the value by about 100 ms each second.
    /// </summary>
    [F(22)] public float AutoIncrementsOnHoldAfterSecs = 0.7f;
    [F(23)] public float AutoIncrementsOnHoldStepSecs = 0.1f;
}

[Record]
public partial class ManualCalibrationStep : TesselItem
{
    [F(1)] public partial BeatmapTemplate? Song { get; set; }
    [F(3)] public bool ConsiderPercentToNextBeat;
    [F(4), Unread] public string InstructionsText;
    [F(5)] public bool CanFinishFromThisStep;
    /// <summary>
    /// Has to be in the same unit as ProgressIncreaseAmount: with 1 here and 0.25 there, four
    /// increases finish the step if nothing is lost in between.
    /// </summary>
    [F(6)] public float ProgressRequiredToFinish;
    [F(7, ZigZag)] public int IgnoreFirstTaps;
    [F(8, ZigZag)] public int StepHistoryTakeLastValues;
    [F(9)] public float IncreaseAllFirstValuesBy;
    [F(10)] public float ProgressIncreaseAmount;
    [F(11)] public float ProgressDecreaseAmount;
    [F(12)] public float OffsetsRangeConsideredGood;
    /// <summary>
    /// Lets a few bad taps pass before ProgressDecreaseAmount takes effect.
    /// </summary>
    [F(13, ZigZag)] public int ProgressNumberOfBadTapsToStartDecrease;
    [F(14), Unread] public float DelayBeforeSongStarts;
    [F(15), Unread] public float DelayAfterSongStarts;
    [F(16), Unread] public float DelayAfterInputReveal;
    [F(17), Unread] public partial AudioTrigger? CompleteAudioTrigger { get; set; }
    [F(18)] public float ProgressDoingPoorEachAmount;
    [F(19), Unread] public WwiseSwitch? StepSwitch;
    [F(20), Unread] public partial AudioEvent? SoundEventAtStart { get; set; }
    [F(21), Unread] public partial AudioEvent? SoundEventAtSongStart { get; set; }
    [F(22), Unread] public partial AudioEvent? SoundEventAtInputReveal { get; set; }
    [F(23), Unread] public partial AudioEvent? SoundEventAtComplete { get; set; }
    [F(24), Unread] public float DelayAfterInstructionsReveal;
    [F(25), Unread] public partial AudioEvent? SoundEventAfterInstructionsReveal { get; set; }
    [F(26)] public bool ContributesToFinalCalibrationValue;
}
