namespace Kestrine.Rules.Songs;

// Calculates the grade for a score, and the progress to the next grade.
public sealed partial class GradingSystem
{
    public static string GetRequiredScoreForGradeStringFormat() => "N0";

    public float? RequiredScoreFraction(Grade? grade, SongDifficulty? songDifficulty)
    {
        if (grade == null || songDifficulty == null)
        {
            Logger.ErrorCh(Channel, ErrorCodes.GradingSystemNullInput, grade == null
                ? "No grade passed in to calculate normalized score."
                : "No song difficulty passed in to calculate normalized score.");
            return null;
        }
        return grade.requiredScoreFractions.FirstOrDefault(row => row.Difficulty?.id == songDifficulty.id)?.RequiredScoreFraction;
    }

    /// <summary>The score needed for a grade. It is 0 if none is configured for this difficulty.</summary>
    public BeatmapScore GetRequiredScoreForGrade(Grade? grade, SongDifficulty? songDifficulty)
    {
        if (RequiredScoreFraction(grade, songDifficulty) is { } fraction)
        {
            return new()
            {
                normalizedScore = fraction,
                absoluteScore = BeatmapScoreExtensions.ConvertNormalizedScoreToAbsoluteScore(fraction, songDifficulty!, gameConfig),
            };
        }
        Logger.ErrorCh(Channel, ErrorCodes.GradingSystemNoRequiredScoreFractionResult, "No required score fraction for Grade:",
            grade?.idLabel, ", SongDifficulty:", songDifficulty?.idLabel);
        return new();
    }

    public Grade? GetGradeForScore(BeatmapScore score, SongDifficulty? songDifficulty, IReadOnlyList<Grade> sortedGradesAscending) =>
        sortedGradesAscending.LastOrDefault(grade => score.IsGreaterThanOrEqualTo(GetRequiredScoreForGrade(grade, songDifficulty)));

    public Grade? GetNextGradeForScore(BeatmapScore score, SongDifficulty? songDifficulty, IReadOnlyList<Grade> sortedGradesAscending) =>
        sortedGradesAscending.FirstOrDefault(grade => GetRequiredScoreForGrade(grade, songDifficulty).IsGreaterThan(score));

    public GradeData GetGradeData(BeatmapScore score, BeatmapTemplate? beatmap)
    {
        var difficulty = beatmap.GetDifficulty();
        var grades = GetSortedGradesAscending(beatmap.GetBeatmapType());
        return new(GetGradeForScore(score, difficulty, grades), GetNextGradeForScore(score, difficulty, grades), difficulty);
    }

    /// <summary>Returns the progress to the next grade, from 0 to 1. It is 0 if the player has the best grade.</summary>
    public float GetFractionToNextGrade(GradeData gradeData, BeatmapScore score)
    {
        var current = gradeData.CurrentGrade == null ? 0 : RequiredScoreFraction(gradeData.CurrentGrade, gradeData.SongDifficulty) ?? 0;
        var next = gradeData.NextGrade == null ? 0 : RequiredScoreFraction(gradeData.NextGrade, gradeData.SongDifficulty) ?? 0;
        return next == current ? 0 : MorvicMath.Clamp01((float)((score.normalizedScore - current) / (next - current)));
    }

    public Grade? CalculateGradeFromScore(BeatmapScore? score, BeatmapTemplate? beatmapTemplate) =>
        CalculateGradeFromScore(score, beatmapTemplate.GetDifficulty(), GetSortedGradesAscending(beatmapTemplate.GetBeatmapType()));

    /// <summary>Returns the best grade that the score reaches. If several grades need the same score, it is the lowest of them.</summary>
    public Grade? CalculateGradeFromScore(BeatmapScore? score, SongDifficulty? songDifficulty, IReadOnlyList<Grade> sortedGradesAscending)
    {
        if (score == null) return null;
        Grade? best = null;
        float bestFraction = 0;
        foreach (var grade in sortedGradesAscending)
        {
            if (!score.IsGreaterThanOrEqualTo(GetRequiredScoreForGrade(grade, songDifficulty))) continue;
            var fraction = RequiredScoreFraction(grade, songDifficulty) ?? 0;
            if (best == null || fraction > bestFraction)
            {
                best = grade;
                bestFraction = fraction;
            }
        }
        return best;
    }

    /// <summary>Returns the score for this number of points on this difficulty.</summary>
    public BeatmapScore CalculateGradeFromDifficultyScore(int absoluteScore, SongDifficulty songDifficulty) => new()
    {
        normalizedScore = absoluteScore / (double)Math.Max(1, GetAbsoluteMaxScoreForDifficulty(gameConfig, songDifficulty)),
        absoluteScore = absoluteScore,
    };

    /// <summary>Whether the player can get grades for the song. There are none for tutorials.</summary>
    public static bool CanGetGradesFromSong(BeatmapTO? beatmapTO) => beatmapTO?.template is { } beatmap && !beatmap.IsTutorial();

    public static int CalculateTotalStarsFromSongs(IEnumerable<BeatmapTO>? beatmapTOs) =>
        beatmapTOs?.Sum(owned => owned.GetTotalStarsAchieved()) ?? 0;

    public int CalculateTotalStarsFromSongs() =>
        CalculateTotalStarsFromSongs(beatmaps!.Songs) + CalculateTotalStarsFromSongs(beatmaps.DisabledSongs);

    /// <summary>Returns the player's stars, including those from songs that were removed from the game.</summary>
    public int CalculateTotalEverStars() => CalculateTotalStarsFromSongs() + CalculateTotalStarsFromSongs(beatmaps!.RemovedSongs);

    /// <summary>Adds up the stars, and fills the given list with the number of songs for each medal.</summary>
    public void CalculateTotalStarsAndMedalsFromSongs(
        IEnumerable<BeatmapTO> beatmapTOs, IEnumerable<BeatmapTO> disabledBeatmapTOs, List<GradeCountTO> gradeCountTos, out int totalStars)
    {
        var counted = beatmapTOs.Concat(disabledBeatmapTOs).Where(CanGetGradesFromSong);
        Grade[] grades = [.. counted.Select(owned => owned.HighestGrade).OfType<Grade>()];
        totalStars = grades.Sum(grade => grade.starsForAchievingGrade);
        gradeCountTos.Clear();
        gradeCountTos.AddRange(grades.Where(IsMedalGrade).GroupBy(grade => grade.id).OrderBy(group => group.Key)
            .Select(group => new GradeCountTO(gameConfig.Root) { grade = group.First(), count = group.Count() }));
    }

    public static RoosterQuery GetRoosterQueryForNewGrade(BeatmapTemplate beatmapTemplate) =>
        new(UserRoosters.NewGrade_Prefix + beatmapTemplate.id, false);
}
