namespace Kestrine.Game.Alone;

/// <summary>
/// What each rival has reached, whatever the player does: the first few know a chart or two, the last ones all of them. Among any neighbours
/// some are good and some aren't, and towards the end all play well.
/// </summary>
public sealed class RivalScores(
    GameConfig gameConfig, SongConfig songConfig, AnimationCurveWeightsCache curveWeights, GradingSystem gradingSystem)
{
    public const int Count = 100;

    /// <summary>How far a rival can be better or worse in one song than in most.</summary>
    const float Moodiness = 0.12f;
    /// <summary>Multiples of this, modulo 1, never come close to each other.</summary>
    const float GoldenSection = 0.618034f;

    /// <summary>For each type of chart, each rival's scores in the charts that they know.</summary>
    readonly Dictionary<BeatmapVariantType, Dictionary<BeatmapTemplate, int>[]> scores = [];

    /// <summary>Returns all rivals' scores in a chart, 0 for those who don't know it.</summary>
    public int[] GetScores(BeatmapTemplate beatmap) =>
        [.. GetScores(beatmap.GetBeatmapType()).Select(known => known.GetValueOrDefault(beatmap))];

    public int[] GetTotals(BeatmapVariantType type) => [.. GetScores(type).Select(static known => known.Values.Sum())];

    public IEnumerable<Grade> GetGrades(int number) => Enum.GetValues<BeatmapVariantType>().SelectMany(type => GetGrades(number, type));

    public IEnumerable<Grade> GetGrades(int number, BeatmapVariantType type) => GetScores(type)[number]
        .Select(known => gradingSystem.CalculateGradeFromScore(
            BeatmapScoreExtensions.CreateFromAbsoluteScore(known.Value, known.Key, gameConfig), known.Key))
        .OfType<Grade>();

    /// <summary>
    /// Rivals learn easy charts first, as the player does, and charts of the same difficulty each in their own order. So beginners have
    /// company in their songs, and rivals have about the medals that players expect beside their total scores.
    /// </summary>
    Dictionary<BeatmapTemplate, int>[] GetScores(BeatmapVariantType type)
    {
        if (scores.TryGetValue(type, out var known)) return known;
        var beatmaps = Array.FindAll(songConfig.Beatmaps, beatmap => beatmap.GetBeatmapType() == type
            && beatmap.availability is BeatmapAvailability.InCampaign or BeatmapAvailability.OutsideCampaign);
        return scores[type] = [.. Enumerable.Range(0, Count).Select(number => beatmaps
            .OrderBy(static beatmap => beatmap.GetDifficulty()?.difficulty)
            // With these seeds the other way round, hardly anybody would know some charts.
            .ThenBy(beatmap => new MorvicRandom(number + 1, (int)beatmap.id).GetNext())
            .Take(CanPlay(number, type) ? (beatmaps.Length * (number + 1) + Count - 1) / Count : 0)
            .ToDictionary(static beatmap => beatmap, beatmap => GetScore(number, beatmap)))];
    }

    /// <summary>Deluxe charts open on the star road, for rivals as for the player.</summary>
    bool CanPlay(int number, BeatmapVariantType type) => type == BeatmapVariantType.Regular
        || GetGrades(number, BeatmapVariantType.Regular).Sum(static grade => grade.starsForAchievingGrade)
            >= (gameConfig.DeluxeModeSettings.FeatureUnlocksAtStarMilestone?.starsRequired ?? 0);

    /// <summary>From the curve that says how often players reach which score.</summary>
    int GetScore(int number, BeatmapTemplate beatmap)
    {
        var difficulty = beatmap.GetDifficulty();
        var skill = GetSkill(number);
        var mood = Math.Min(Moodiness, Math.Min(skill, 1 - skill));
        MorvicRandom random = new(number + 1, (int)beatmap.id);
        // The first number decides how early the rival learns the chart, which mustn't affect the score.
        random.GetNext();
        var quantile = skill + random.Range(-mood, mood);
        var reached = difficulty.GetGameDifficultyTemplate()?.botScoreCurve is { } curve
            ? curveWeights.Get(curve).EvaluateArea(quantile) : quantile;
        return (int)(reached * GradingSystem.GetAbsoluteMaxScoreForDifficulty(gameConfig, difficulty));
    }

    /// <summary>Returns the share of players who are worse, from 0 to 1.</summary>
    static float GetSkill(int number)
    {
        var practice = (number + 0.5f) / Count;
        var talent = (number + 1) * GoldenSection % 1;
        return talent + (1 - talent) * practice * practice;
    }
}
