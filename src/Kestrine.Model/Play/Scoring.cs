/*
 * Defines the judgements of hits, and the points and milestones that build on them. Stars and
 * streaks have lists of milestones for each difficulty, which TopOfFunnelConfigTemplate holds in
 * StarMilestones and StreakMilestones.
 */
namespace Kestrine.Model.Play;

/// <summary>
/// The value 5 is missing and APLUS comes after C, so the numbers can't serve as a ranking or as
/// indexes without gaps.
/// </summary>
public enum ScoreType { None = 0, Miss = 1, A = 2, B = 3, C = 4, APLUS = 6 }

[Record]
public partial class IntForScoreType : TesselItem
{
    [F(1)] public ScoreType ScoreType;
    [F(2)] public int Value;
}

[Record]
public partial class StringForScoreType : TesselItem
{
    [F(1)] public ScoreType ScoreType;
    [F(2)] public string Value;
}

[Record]
public partial class ScoreTemplate : TesselItem
{
    [F(5, Repeated)] public IntForScoreType[] Scores;
}

[Record]
public partial class ScoreTypeName : TesselItem
{
    [F(1)] public ScoreType scoreType;
    [F(4)] public float textKerning;
    [F(5)] public partial Translation? earlyNameLoc { get; set; }
    [F(6)] public partial Translation? lateNameLoc { get; set; }
}

[Record]
public partial class ScoringStarMilestone : TesselItem
{
    /// <summary>
    /// A new milestone starts with a score of 1, not with 0, the usual default of a uint.
    /// </summary>
    [F(2)] public uint Score = 1;
    [F(4)] public FloatForScoreType[] ThresholdModifier;
}

[Record]
public partial class ScoringStarMilestoneForDifficulty : TesselItem
{
    [F(1)] public partial SongDifficulty? Difficulty { get; set; }
    [F(2)] public ScoringStarMilestone[] ScoringStarMilestones;
}

[Record]
public partial class ScoringStreakMilestone : TesselItem
{
    /// <summary>The number of hits in a row that reach the milestone.</summary>
    [F(1)] public uint StreakCount;
    /// <summary>
    /// As a factor, the initial 1 leaves a score of 200 at 200, where the usual default of 0 would
    /// wipe it out.
    /// </summary>
    [F(2)] public float ScoreMultiplier = 1.0f;
    /// <summary>How much the streak's text is enlarged: 0 for its normal size, 1 for its largest.</summary>
    [F(3)] public float StreakMilestoneSizeExaggeration;
    [F(6)] public bool ShowStreakAsFull;
    [F(8)] public StreakColorTemplate? MilestoneColors;
    [F(9)] public partial AudioEvent? ActivationAudio { get; set; }
    /// <summary>
    /// Starts as true, unlike ShowStreakAsFull, so a milestone has to switch its text off
    /// explicitly.
    /// </summary>
    [F(11)] public bool ShowStreakText = true;
}

[Record]
public partial class ScoringStreakMilestoneForDifficulty : TesselItem
{
    [F(1)] public partial SongDifficulty? Difficulty { get; set; }
    [F(2)] public ScoringStreakMilestone[] ScoringStreakMilestones;
}

[Record]
public partial class ThresholdModifiersForDifficultyTemplate : TesselItem
{
    [F(1)] public partial SongDifficulty? Difficulty { get; set; }
    /// <summary>
    /// The entries carry no number or score of their own, so only their position can tell which
    /// star milestone they belong to. Keep their order when adding or removing one.
    /// </summary>
    [F(2)] public ThresholdModifiersForStarMilestoneTemplate[] StarMilestones;
}

[Record]
public partial class ThresholdModifiersForStarMilestoneTemplate : TesselItem
{
    [F(1)] public FloatForScoreType[] ThresholdModifiers;
}
