/*
 * Orders scores by absolute points, but tests a required score by normalised ones. The comparison
 * helpers, Max and Min all rest on Compare, so a change there reaches them all. The last two
 * methods convert between points and the share of the maximum that GradingSystem gives for a
 * difficulty.
 */
namespace Kestrine.Rules.Songs;

/// <summary>Compares scores by the points that players see.</summary>
public static class BeatmapScoreExtensions
{
    /// <summary>
    /// With 0.9 required, 0.899995 still reaches it, but 0.8999 doesn't.
    /// </summary>
    const double Tolerance = 0.00001;

    public static int Compare(this BeatmapScore score, BeatmapScore other) => score.absoluteScore.CompareTo(other.absoluteScore);
    /// <summary>
    /// On equal points, both Max and Min return scoreA.
    /// </summary>
    public static BeatmapScore Max(BeatmapScore scoreA, BeatmapScore scoreB) => scoreB.IsGreaterThan(scoreA) ? scoreB : scoreA;
    public static BeatmapScore Min(BeatmapScore scoreA, BeatmapScore scoreB) => scoreB.IsLessThan(scoreA) ? scoreB : scoreA;
    public static bool IsGreaterThan(this BeatmapScore score, BeatmapScore other) => score.Compare(other) > 0;
    public static bool IsGreaterThanOrEqualTo(this BeatmapScore score, BeatmapScore other) => score.Compare(other) >= 0;
    public static bool IsLessThan(this BeatmapScore score, BeatmapScore other) => score.Compare(other) < 0;
    public static bool IsLessThanOrEqualTo(this BeatmapScore score, BeatmapScore other) => score.Compare(other) <= 0;

    /// <summary>Whether the required score is reached. Rounding errors are tolerated.</summary>
    public static bool ReachedRequiredScore(this BeatmapScore? myScore, BeatmapScore? requiredScore) =>
        myScore != null && requiredScore != null && myScore.normalizedScore - requiredScore.normalizedScore >= -Tolerance;

    /// <summary>
    /// The divisor is at least 1, so a maximum of 0 can't cause a division by zero. 450 points out
    /// of 600 give 0.75; a result above 1 isn't capped.
    /// </summary>
    public static BeatmapScore CreateFromAbsoluteScore(int absoluteScore, BeatmapTemplate beatmap, GameConfig gameConfig) =>
        new(gameConfig.Root)
    {
        normalizedScore = absoluteScore / (double)Math.Max(
            1, GradingSystem.GetAbsoluteMaxScoreForDifficulty(gameConfig, beatmap.GetDifficulty())),
        absoluteScore = absoluteScore,
    };

    /// <summary>
    /// The way back, rounded to whole points: 0.75 of 600 gives 450.
    /// </summary>
    public static int ConvertNormalizedScoreToAbsoluteScore(double normalizedScore, SongDifficulty songDifficulty, GameConfig gameConfig) =>
        MorvicMath.RoundToInt((float)(GradingSystem.GetAbsoluteMaxScoreForDifficulty(gameConfig, songDifficulty) * normalizedScore));
}
