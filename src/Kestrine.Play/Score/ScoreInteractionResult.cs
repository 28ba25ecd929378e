namespace Kestrine.Play.Score;

public enum ScoreTypeTiming { Early, Late }

/// <summary>The result of a judgement. Interaction is null for a touch that hit no note.</summary>
public readonly record struct ScoreInteractionResult(
    Interaction? Interaction, ScoreType ScoreType, float TimeFromPerfect, UpdateStreakResult UpdateStreakResult,
    ReduceStreakResult ReduceStreakResult,
    int ScoringStreak, int UnblemishedStreak);

/// <summary>Whether a judgement brought the streak to another step, and the steps before and after.</summary>
public readonly record struct UpdateStreakResult(
    bool NewStreakMultiplierMilestoneHit, bool NewStreakCounterReached, StreakColorData StreakDataBefore, StreakColorData StreakDataAfter);

/// <summary>Whether a judgement broke the streak, and the steps before and after.</summary>
public readonly record struct ReduceStreakResult(
    int StreakBefore, bool StreakMilestoneReduced, StreakColorData StreakDataBefore, StreakColorData StreakDataAfter)
{
    public bool StreakMultiplierChanged => StreakDataBefore.ScoreMultiplier - StreakDataAfter.ScoreMultiplier > 0.01f;

    public bool StreakMultiplierReduced => StreakDataBefore.HasData() && !StreakDataAfter.HasData()
        || StreakDataBefore.ShowStreakAsFull != StreakDataAfter.ShowStreakAsFull || StreakMultiplierChanged;

    public bool StreakMilestoneReset =>
        StreakDataBefore.StreakCount != StreakDataAfter.StreakCount && StreakDataAfter.IsFirstMilestone() && !StreakMultiplierChanged;
}
