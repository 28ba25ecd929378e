namespace Kestrine.Play.Score;

public enum ScoreTypeTiming { Early, Late }

/// <summary>The result of a judgement. Interaction is null if a touch hit no note.</summary>
public readonly record struct ScoreInteractionResult(
    Interaction? Interaction, ScoreType ScoreType, float TimeFromPerfect, UpdateStreakResult UpdateStreakResult,
    ReduceStreakResult ReduceStreakResult,
    int ScoringStreak, int UnblemishedStreak);

/// <summary>Describes whether a judgement took the streak to a new milestone, with its milestones before and after the judgement.</summary>
public readonly record struct UpdateStreakResult(
    bool NewStreakMultiplierMilestoneHit, bool NewStreakCounterReached, StreakColorData StreakDataBefore, StreakColorData StreakDataAfter);

/// <summary>Describes whether a judgement broke the streak, with the streak's milestones before and after the judgement.</summary>
public readonly record struct ReduceStreakResult(
    int StreakBefore, bool StreakMilestoneReduced, StreakColorData StreakDataBefore, StreakColorData StreakDataAfter)
{
    public bool StreakMultiplierChanged => StreakDataBefore.ScoreMultiplier - StreakDataAfter.ScoreMultiplier > 0.01f;

    public bool StreakMultiplierReduced => StreakDataBefore.HasData() && !StreakDataAfter.HasData()
        || StreakDataBefore.ShowStreakAsFull != StreakDataAfter.ShowStreakAsFull || StreakMultiplierChanged;

    public bool StreakMilestoneReset =>
        StreakDataBefore.StreakCount != StreakDataAfter.StreakCount && StreakDataAfter.IsFirstMilestone() && !StreakMultiplierChanged;
}
