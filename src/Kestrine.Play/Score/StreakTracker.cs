namespace Kestrine.Play.Score;

/// <summary>
/// Counts good hits in a row. At its milestones, the multiplier rises. A miss or an inexact hit breaks the streak, which sets it back to an
/// earlier milestone. For a moment afterwards, the multiplier can't be lowered again.
/// </summary>
public sealed class StreakTracker
{
    readonly GameConfig gameConfig;
    readonly GameSongStreakColorData gameSongStreakColorData;
    readonly HashSet<ScoreType> scoreTypesForStreak;
    readonly uint highestMultiplierStreak;
    double songTimeToEnableStreakLoss;

    public StreakTracker(GameConfig gameConfig, GameSongStreakColorData gameSongStreakColorData, GameScoringUtils gameScoringUtils)
    {
        this.gameConfig = gameConfig;
        this.gameSongStreakColorData = gameSongStreakColorData;
        scoreTypesForStreak = new(gameConfig.TopOfFunnelConfig.ScoreTypesForStreak, ScoreTypeDictionary<bool>.Comparer.Instance);
        StreakMilestonesData = gameScoringUtils.GetStreakDataForCurrentBeatmapDifficulty() ?? [];
        highestMultiplierStreak = StreakMilestonesData.Select(milestone => milestone.StreakCount).DefaultIfEmpty().Max();
    }

    public ScoringStreakMilestone[] StreakMilestonesData { get; }
    /// <summary>The number of good hits since the streak was last broken.</summary>
    public int Streak { get; private set; }
    /// <summary>
    /// The number of hits that is compared with the milestones. After the streak was broken, the number continues from the milestone to
    /// which the streak was set back.
    /// </summary>
    public int StreakForMultipliers { get; private set; }
    /// <summary>The index of the last milestone that was reached, or -1 if there was none.</summary>
    public int CurrentScoringStreakMilestoneIndex { get; private set; } = -1;
    public int MaxStreak { get; private set; }
    /// <summary>The highest multiplier that was reached at a milestone, or 0 if there was none.</summary>
    public float MaxStreakMultiplier { get; private set; }
    public StreakColorData PreviousScoringStreakData { get; private set; }
    public StreakColorData CurrentScoringStreakData { get; private set; }
    public StreakColorData NextScoringStreakData { get; private set; }
    public StreakColorData NextMultiplierChangeData { get; private set; }

    public float StreakMultiplier => CurrentScoringStreakData.ScoreMultiplier;
    public int CurrentScoringStreakMilestoneVisualIntensity => CurrentScoringStreakData.VisualIntensityLevel;

    public bool DoesScoreTypeAffectStreak(ScoreType type) => scoreTypesForStreak.Contains(type);

    public bool CanReduceStreak(ScoreType type, double songTime) =>
        songTime >= songTimeToEnableStreakLoss && !DoesScoreTypeAffectStreak(type);

    /// <summary>Counts a good hit. Returns true if the streak has reached a milestone.</summary>
    public bool UpdateStreakForScoreType(ScoreType type)
    {
        if (!DoesScoreTypeAffectStreak(type)) return false;
        Streak++;
        StreakForMultipliers++;
        MaxStreak = Math.Max(MaxStreak, StreakForMultipliers);
        if (!NextScoringStreakData.HasMilestoneData() || NextScoringStreakData.StreakCount == 0
            || StreakForMultipliers < NextScoringStreakData.StreakCount)
            return false;
        PreviousScoringStreakData = CurrentScoringStreakData;
        MoveTo(CurrentScoringStreakMilestoneIndex + 1);
        MaxStreakMultiplier = Math.Max(MaxStreakMultiplier, StreakMultiplier);
        return true;
    }

    /// <summary>
    /// Returns whether the streak has reached a number that is celebrated. After the streak was broken, only numbers beyond the highest
    /// milestone are celebrated.
    /// </summary>
    public bool UpdateForStreakCounter(ScoreType type)
    {
        if (!DoesScoreTypeAffectStreak(type)) return false;
        foreach (var milestone in gameConfig.TopOfFunnelConfig.StreakPopupMilestones)
            if (milestone == Streak && (milestone == StreakForMultipliers || milestone > highestMultiplierStreak)) return true;
        return false;
    }

    public void ReduceStreak(double songTime)
    {
        var index = GetIndexAfterBreak();
        if (index < 0) ResetStreak();
        else
        {
            MoveTo(index);
            PreviousScoringStreakData = gameSongStreakColorData.GetStreakColorData(Math.Max(0, index - 1));
            StreakForMultipliers = CurrentScoringStreakData.StreakCount;
        }
        Streak = 0;
        songTimeToEnableStreakLoss = songTime + gameConfig.TopOfFunnelConfig.StreakShieldTime;
    }

    public void ResetStreak()
    {
        Streak = 0;
        StreakForMultipliers = 0;
        songTimeToEnableStreakLoss = 0;
        PreviousScoringStreakData = default;
        MoveTo(-1);
    }

    /// <summary>Resets the highest streak and multiplier for another attempt.</summary>
    public void ResetMaximum()
    {
        MaxStreak = 0;
        MaxStreakMultiplier = 0;
    }

    /// <summary>
    /// Returns the next milestone with a different multiplier, or the last milestone if the multiplier doesn't change any more.
    /// </summary>
    public StreakColorData GetColorDataWithMultiplierChange()
    {
        var index = CurrentScoringStreakMilestoneIndex + 1;
        while (index < StreakMilestonesData.Length - 1 && StreakMilestonesData[index].ScoreMultiplier == StreakMultiplier) index++;
        return gameSongStreakColorData.GetStreakColorData(Math.Min(index, StreakMilestonesData.Length - 1));
    }

    /// <summary>Returns the index of the milestone to which a broken streak is set back, or -1 if the streak starts from 0.</summary>
    int GetIndexAfterBreak()
    {
        var index = CurrentScoringStreakMilestoneIndex - 1;
        if (index < 0) return -1;
        if (CurrentScoringStreakData.ShowStreakAsFull) return index;
        // Several milestones can have the same multiplier. The streak goes back to the first of them.
        var multiplier = StreakMilestonesData[index].ScoreMultiplier;
        while (index > 0 && StreakMilestonesData[index - 1].ScoreMultiplier == multiplier) index--;
        return multiplier == StreakMultiplier || multiplier == 1 ? -1 : index;
    }

    void MoveTo(int index)
    {
        CurrentScoringStreakMilestoneIndex = index;
        CurrentScoringStreakData = gameSongStreakColorData.GetStreakColorData(index);
        (NextScoringStreakData, NextMultiplierChangeData) = StreakMilestonesData.Length > 0
            ? (gameSongStreakColorData.GetStreakColorData(index + 1), GetColorDataWithMultiplierChange()) : default;
    }
}
