namespace Kestrine.Rules.Songs;

/// <summary>Converts points into the score that players see, and the score into a grade.</summary>
public sealed partial class GradingSystem(GameConfig gameConfig)
{
    /// <summary>The grade for a score, and the next better one.</summary>
    public readonly record struct GradeData(Grade? CurrentGrade, Grade? NextGrade, SongDifficulty? SongDifficulty);

    const string Channel = "GradingSystem";

    /// <summary>Null where scores are graded without a player.</summary>
    [Inject(Optional = true)] readonly UserBeatmaps? beatmaps = null;
    readonly Dictionary<BeatmapVariantType, List<Grade>> sortedGradesAscending = [], sortedGradesDescending = [];
    int lastInteractionScoreAdded, lastInteractionScoreValue;

    /// <summary>Returns the grades, the worst first. Grades of equal rank are in the order of the configuration.</summary>
    public IReadOnlyList<Grade> GetSortedGradesAscending(BeatmapVariantType beatmapType) =>
        GetSorted(sortedGradesAscending, beatmapType, static grades => grades.OrderBy(grade => grade.rank));

    public IReadOnlyList<Grade> GetSortedGradesDescending(BeatmapVariantType beatmapType) =>
        GetSorted(sortedGradesDescending, beatmapType, static grades => grades.OrderByDescending(grade => grade.rank));

    /// <summary>Returns the best grade that gives stars but no medal.</summary>
    public Grade? FindHighestStarGrade(BeatmapVariantType beatmapType) =>
        GetSortedGradesDescending(beatmapType).FirstOrDefault(grade => !IsMedalGrade(grade));

    public bool IsMedalGrade(Grade? grade) => grade != null && gameConfig.FrontEndConfig.MedalGrades_id.Contains(grade.id);

    /// <summary>Returns the score of a perfect play.</summary>
    public static int GetAbsoluteMaxScoreForDifficulty(GameConfig gameConfig, SongDifficulty? difficulty)
    {
        if (difficulty == null) return 0;
        // Called for every note of a play, so this must not allocate memory.
        foreach (var row in gameConfig.TopOfFunnelConfig.DisplayScoresForDifficulty)
            if (row.Difficulty?.id == difficulty.id) return row.MaxScore;
        return 0;
    }

    /// <summary>Stores the score of the last note, to log it if the total is impossible.</summary>
    public void SetLastInteractionScore(int added, int value)
    {
        lastInteractionScoreAdded = added;
        lastInteractionScoreValue = value;
    }

    public BeatmapScore CalculateBeatmapScore(
        int scoreForInteractions, int absoluteScoreForStages, int absoluteMaxScoreForStages, BeatmapTemplate? beatmap)
    {
        (var normalized, var absolute) =
            CalculateBeatmapScoreStruct(scoreForInteractions, absoluteScoreForStages, absoluteMaxScoreForStages, beatmap, forHud: false);
        return new() { normalizedScore = normalized, absoluteScore = absolute };
    }

    /// <summary>
    /// Calculates the score of a play. For the HUD, invalid values aren't logged, since the HUD calls this often, even with incomplete
    /// data.
    /// </summary>
    public (double Normalized, int Absolute) CalculateBeatmapScoreStruct(
        int scoreForInteractions, int absoluteScoreForStages, int absoluteMaxScoreForStages, BeatmapTemplate? beatmap, bool forHud)
    {
        if (beatmap == null)
        {
            Logger.ErrorCh(Channel, ErrorCodes.GradingSystemNullInput, "No beatmap passed in to calculate normalized score.");
            return default;
        }

        var maxScore = beatmap.GetMaxScore();
        var fraction = maxScore < 1 ? 0 : (double)scoreForInteractions / maxScore;
        if (!forHud && maxScore < 1)
            Logger.ErrorCh(Channel, ErrorCodes.GradingSystemMaxScoreInvalid, "Beatmap has an invalid maxScore (less than or equal to 0):",
                maxScore, ", beatmap id:", beatmap.id);
        if (!forHud && fraction > 1)
        {
            Logger.LogCh(Channel, "GameScoring, lastInteractionScoreAdded:", lastInteractionScoreAdded,
                ", debug_lastInteractionScoreValue:", lastInteractionScoreValue, ", absoluteScoreForStages:", absoluteScoreForStages,
                ", absoluteMaxScoreForStages:", absoluteMaxScoreForStages);
            Logger.ErrorCh(Channel, ErrorCodes.GradingSystemMaxScoreInvalid,
                "Beatmap has a maxScore that is less than the score you get from the tiles (run the max score generation again).",
                "score:", scoreForInteractions, ", max score: ", maxScore, ", beatmap id:", beatmap.id);
        }

        return CalculateBeatmapScoreFromNormalized(
            Math.Min(fraction, 1), absoluteScoreForStages, absoluteMaxScoreForStages, beatmap, forHud);
    }

    /// <summary>
    /// Adds the checkpoints' bonuses to the points for notes. A perfect play gets exactly the difficulty's maximum, bonuses included.
    /// </summary>
    public (double Normalized, int Absolute) CalculateBeatmapScoreFromNormalized(
        double normalizedScoreForInteractions, int absoluteScoreForStages, int absoluteMaxScoreForStages, BeatmapTemplate beatmap,
        bool forHud)
    {
        if (!forHud && double.IsNaN(normalizedScoreForInteractions))
            Logger.ErrorCh(Channel, ErrorCodes.GradingSystemNormalizedScoreNaN,
                "Normalized score is NaN. This should never happen. Score =", normalizedScoreForInteractions, ", beatmap id:", beatmap.id);
        var displayMax = Math.Max(0, GetAbsoluteMaxScoreForDifficulty(gameConfig, beatmap.GetDifficulty()));
        if (displayMax < absoluteMaxScoreForStages)
        {
            if (!forHud)
                Logger.ErrorCh(Channel, ErrorCodes.GradingSystemMaxScoreInvalid, "The ScoringStarMilestones (", absoluteMaxScoreForStages,
                    ") are over the DisplayScoresForDifficulty (", displayMax, ")");
            return default;
        }
        var forNotes = MorvicMath.RoundToInt((float)((displayMax - absoluteMaxScoreForStages) * normalizedScoreForInteractions));
        var absolute = Math.Min(forNotes + Math.Min(absoluteScoreForStages, absoluteMaxScoreForStages), displayMax);
        return (displayMax < 1 ? normalizedScoreForInteractions : absolute / (double)displayMax, absolute);
    }

    List<Grade> GetSorted(
        Dictionary<BeatmapVariantType, List<Grade>> cache, BeatmapVariantType type,
        Func<IEnumerable<Grade>, IOrderedEnumerable<Grade>> sort)
    {
        if (type is not (BeatmapVariantType.Regular or BeatmapVariantType.Promode))
            throw new ArgumentOutOfRangeException(nameof(type), "Unsupported beatmaptype " + type);
        if (!cache.TryGetValue(type, out var grades))
        {
            var ofType = gameConfig.Grades.Where(grade => grade.beatmapTypes.Length == 0 || grade.beatmapTypes.Contains(type));
            grades = [.. sort(ofType)];
            cache[type] = grades;
        }
        return grades;
    }
}
