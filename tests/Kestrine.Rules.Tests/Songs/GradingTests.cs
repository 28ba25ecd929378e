/*
 * Checks how points from notes and checkpoints become a display score, and how that score becomes
 * a grade. The constructor builds a small configuration with one difficulty, whose display scores
 * go up to 100,000, and one song worth 1000 raw points.
 */
using Quillon.Serialisation;

namespace Kestrine.Rules.Tests.Songs;

public class GradingTests
{
    readonly TesselRoot root = new();
    readonly GradingSystem grading;
    readonly BeatmapTemplate beatmap;
    readonly SongDifficulty easy;

    public GradingTests()
    {
        easy = new(root) { id = 1, idLabel = "easy" };
        SongConfig songs = new(root) { SongDifficulties = [easy] };
        root.Register(songs, true);
        GameConfig config = new(root);
        config.AddMissing();
        config.TopOfFunnelConfig.DisplayScoresForDifficulty = [new(root) { Difficulty = easy, MaxScore = 100_000 }];
        // The grades are out of order on purpose of the cases below: 3 and 4 need the same score,
        // and the Promode grade 5 must not be given for this song.
        config.Grades = [Grade(1, 1, 0), Grade(3, 3, 0.8f), Grade(2, 2, 0.5f), Grade(4, 4, 0.8f),
            Grade(5, 1, 0.1f, BeatmapVariantType.Promode)];
        grading = new(config);
        beatmap = new(root) { id = 7, BeatmapVariantReference = new(root) { id = 7, Difficulty = easy, MaxScore = 1000 } };
    }

    Grade Grade(uint id, int rank, float fraction, params BeatmapVariantType[] types) => new(root)
    {
        id = id, rank = rank, beatmapTypes = types,
        requiredScoreFractions = [new(root) { Difficulty = easy, RequiredScoreFraction = fraction }],
    };

    /// <summary>
    /// Checkpoints count up to their maximum, and notes share what is left of 100,000. The first
    /// case gives 4000 + 500 / 1000 * 90,000 = 49,000. Both parts are capped, and a checkpoint
    /// maximum above 100,000 leaves nothing for the notes.
    /// </summary>
    [Theory]
    [InlineData(500, 4000, 10_000, 49_000)]
    [InlineData(500, 12_000, 10_000, 55_000)]
    [InlineData(1200, 10_000, 10_000, 100_000)]
    [InlineData(500, 0, 200_000, 0)]
    public void Checkpoint_bonuses_and_notes_make_up_the_score(int forNotes, int forStages, int maxForStages, int expected)
    {
        var score = grading.CalculateBeatmapScore(forNotes, forStages, maxForStages, beatmap);
        Assert.Equal((expected, expected / 100_000.0), (score.absoluteScore, score.normalizedScore));
    }

    /// <summary>
    /// One point below 50,000 is 49,999 / 50,000 of the way to grade 2. At the highest grade there
    /// is no next one, and the fraction is 0.
    /// </summary>
    [Theory]
    [InlineData(49_999, 1u, 2u, 0.99998f)]
    [InlineData(50_000, 2u, 3u, 0)]
    [InlineData(90_000, 4u, null, 0)]
    public void A_grade_is_reached_at_exactly_its_required_score(int points, uint grade, uint? next, float fraction)
    {
        var score = grading.CalculateGradeFromDifficultyScore(points, easy);
        var data = grading.GetGradeData(score, beatmap);
        Assert.Equal((grade, next), (data.CurrentGrade!.id, data.NextGrade?.id));
        Assert.Equal(fraction, grading.GetFractionToNextGrade(data, score), 4);
        // If two grades need the same score, CalculateGradeFromScore returns the lower one.
        Assert.Equal(Math.Min(grade, 3), grading.CalculateGradeFromScore(score, beatmap)!.id);
    }
}
