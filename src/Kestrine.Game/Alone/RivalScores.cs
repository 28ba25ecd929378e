namespace Kestrine.Game.Alone;

/// <summary>
/// The rivals' scores, which don't depend on the player. Rivals with higher numbers have played more charts: the first only one or two, the
/// last all of them. Good and bad players are mixed, but the last rivals all play well.
/// </summary>
public sealed class RivalScores(
    GameConfig gameConfig, SongConfig songConfig, AnimationCurveWeightsCache curveWeights, GradingSystem gradingSystem)
{
    public const int Count = 100;

    /// <summary>How much a rival's skill in a single song can differ from their usual skill.</summary>
    const float Moodiness = 0.12f;
    /// <summary>Multiples of this number, modulo 1, are spread evenly, so that no two are close to each other.</summary>
    const float GoldenSection = 0.618034f;

    /// <summary>For each type of chart, each rival's scores in the charts that they have played.</summary>
    readonly Dictionary<BeatmapVariantType, Dictionary<BeatmapTemplate, int>[]> scores = [];

    /// <summary>Returns all rivals' scores in a chart, 0 for those who haven't played it.</summary>
    public int[] GetScores(BeatmapTemplate beatmap) =>
        [.. GetScores(beatmap.GetBeatmapType()).Select(known => known.GetValueOrDefault(beatmap))];

    public int[] GetTotals(BeatmapVariantType type) => [.. GetScores(type).Select(static known => known.Values.Sum())];

    public IEnumerable<Grade> GetGrades(int number) => Enum.GetValues<BeatmapVariantType>().SelectMany(type => GetGrades(number, type));

    public IEnumerable<Grade> GetGrades(int number, BeatmapVariantType type) => GetScores(type)[number]
        .Select(known => gradingSystem.CalculateGradeFromScore(
            BeatmapScoreExtensions.CreateFromAbsoluteScore(known.Value, known.Key, gameConfig), known.Key))
        .OfType<Grade>();

    /// <summary>
    /// Returns each rival's scores. All rivals learn easy charts first, so that beginners have rivals in their songs. Charts of the same
    /// difficulty are learnt in a different order by each rival.
    /// </summary>
    Dictionary<BeatmapTemplate, int>[] GetScores(BeatmapVariantType type)
    {
        if (scores.TryGetValue(type, out var known)) return known;
        var beatmaps = Array.FindAll(songConfig.Beatmaps, beatmap => beatmap.GetBeatmapType() == type
            && beatmap.availability is BeatmapAvailability.InCampaign or BeatmapAvailability.OutsideCampaign);
        return scores[type] = [.. Enumerable.Range(0, Count).Select(number => beatmaps
            .OrderBy(static beatmap => beatmap.GetDifficulty()?.difficulty)
            // The order of the seeds matters: if they were swapped, hardly any rival would have played some of the charts.
            .ThenBy(beatmap => new MorvicRandom(number + 1, (int)beatmap.id).GetNext())
            .Take(CanPlay(number, type) ? (beatmaps.Length * (number + 1) + Count - 1) / Count : 0)
            .ToDictionary(static beatmap => beatmap, beatmap => GetScore(number, beatmap)))];
    }

    /// <summary>
    /// Whether a rival can play charts of this type. Deluxe charts are unlocked on the star road, for rivals as for the player.
    /// </summary>
    bool CanPlay(int number, BeatmapVariantType type) => type == BeatmapVariantType.Regular
        || GetGrades(number, BeatmapVariantType.Regular).Sum(static grade => grade.starsForAchievingGrade)
            >= (gameConfig.DeluxeModeSettings.FeatureUnlocksAtStarMilestone?.starsRequired ?? 0);

    /// <summary>Returns a rival's score in a chart, taken from the curve that says how often players reach each score.</summary>
    int GetScore(int number, BeatmapTemplate beatmap)
    {
        var difficulty = beatmap.GetDifficulty();
        var skill = GetSkill(number);
        var mood = Math.Min(Moodiness, Math.Min(skill, 1 - skill));
        MorvicRandom random = new(number + 1, (int)beatmap.id);
        // Skips the first random number. It decides how early the rival learns the chart, and mustn't affect the score, too.
        random.GetNext();
        var quantile = skill + random.Range(-mood, mood);
        var reached = difficulty.GetGameDifficultyTemplate()?.botScoreCurve is { } curve
            ? curveWeights.Get(curve).EvaluateArea(quantile) : quantile;
        return (int)(reached * GradingSystem.GetAbsoluteMaxScoreForDifficulty(gameConfig, difficulty));
    }

    /// <summary>Returns the share of players who are worse than this rival, from 0 to 1.</summary>
    static float GetSkill(int number)
    {
        var practice = (number + 0.5f) / Count;
        var talent = (number + 1) * GoldenSection % 1;
        return talent + (1 - talent) * practice * practice;
    }
}
