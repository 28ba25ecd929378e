namespace Kestrine.Play.Charts;

/// <summary>Looks up the points and milestones that apply to a beatmap.</summary>
public sealed class GameScoringUtils(GameConfig gameConfig, BeatmapInstance beatmapInstance)
{
    /// <summary>
    /// Returns the streak's milestones for the beatmap's difficulty. If there are none, returns those of the first configured difficulty.
    /// </summary>
    public ScoringStreakMilestone[]? GetStreakDataForBeatmapDifficulty(BeatmapTemplate? beatmap)
    {
        var rows = gameConfig.TopOfFunnelConfig.StreakMilestones;
        if (beatmap == null || rows.Length == 0) return null;
        var difficulty = beatmap.GetDifficulty()?.id;
        return (rows.FirstOrDefault(row => row.Difficulty?.id == difficulty) ?? rows[0]).ScoringStreakMilestones;
    }

    public ScoringStreakMilestone[]? GetStreakDataForCurrentBeatmapDifficulty() =>
        GetStreakDataForBeatmapDifficulty(beatmapInstance.BeatmapTemplate);

    public ScoringStarMilestone[]? GetStarMilestonesForCurrentBeatmapDifficulty() =>
        beatmapInstance.BeatmapTemplate.GetStarMilestonesForDifficulty(gameConfig);

    /// <summary>Returns the sum of all checkpoints' bonuses.</summary>
    public int CalculateAbsoluteMaxScoreForStages(BeatmapTemplate? beatmap)
    {
        if (beatmap.GetDifficulty() is not { } difficulty) return 0;
        ScoringStarMilestoneForDifficulty? row = gameConfig.TopOfFunnelConfig.StarMilestones.FirstOrDefault(
            row => row.Difficulty?.id == difficulty.id);
        return row?.ScoringStarMilestones.Take(beatmap.GetNumStars()).Sum(milestone => (int)milestone.Score) ?? 0;
    }

    public int CalculateAbsoluteMaxScoreForStages() => CalculateAbsoluteMaxScoreForStages(beatmapInstance.BeatmapTemplate);
}
