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
    /// <summary>Steps of this part of a whole never come close to each other.</summary>
    const float GoldenSection = 0.618034f;

    readonly Dictionary<uint, int[]> scores = [];
    readonly Dictionary<BeatmapVariantType, int[]> totals = [];
    /// <summary>Looked for once: a session begins with the totals of all rivals.</summary>
    readonly Dictionary<BeatmapVariantType, BeatmapTemplate[]> charts = [];
    bool[]? haveDeluxe;

    /// <summary>In all charts of a kind that the rival knows, added up.</summary>
    public int[] GetTotals(BeatmapVariantType type)
    {
        if (totals.TryGetValue(type, out var known)) return known;
        return totals[type] = [.. Enumerable.Range(0, Count).Select(number =>
        {
            var all = Shuffle(number, type);
            return all.Take((all.Length * (number + 1) + Count - 1) / Count).Sum(chart => GetScores(chart)[number]);
        })];
    }

    public IEnumerable<Grade> GetGrades(int number) => Enum.GetValues<BeatmapVariantType>().SelectMany(type => GetGrades(number, type));

    /// <summary>
    /// Players compare a total with its medals, and count these as the easy songs that they know themselves. So there are as many, the easiest
    /// first, as the total needs.
    /// </summary>
    public IEnumerable<Grade> GetGrades(int number, BeatmapVariantType type)
    {
        var left = GetTotals(type)[number];
        foreach (var chart in Shuffle(number, type).OrderBy(static chart => chart.GetDifficulty()?.difficulty))
        {
            if (left <= 0) break;
            var score = BeatmapScoreExtensions.CreateFromAbsoluteScore(GetScores(chart)[number], chart, gameConfig);
            left -= score.absoluteScore;
            if (gradingSystem.CalculateGradeFromScore(score, chart) is { } grade) yield return grade;
        }
    }

    /// <summary>Each rival gets to know the charts in an order of their own.</summary>
    BeatmapTemplate[] Shuffle(int number, BeatmapVariantType type)
    {
        if (!charts.TryGetValue(type, out var all))
            charts[type] = all = Array.FindAll(songConfig.Beatmaps, chart => chart.GetBeatmapType() == type
                && chart.availability is BeatmapAvailability.InCampaign or BeatmapAvailability.OutsideCampaign);
        return [.. all.OrderBy(chart => new MorvicRandom((int)chart.id, number + 1).GetNext())];
    }

    /// <summary>Deluxe charts open on the star road, for rivals as for the player.</summary>
    bool CanPlay(int number, BeatmapVariantType type) => type == BeatmapVariantType.Regular || (haveDeluxe ??= FindWhoHasDeluxe())[number];

    bool[] FindWhoHasDeluxe()
    {
        var starsRequired = gameConfig.DeluxeModeSettings.FeatureUnlocksAtStarMilestone?.starsRequired ?? 0;
        return [.. Enumerable.Range(0, Count).Select(number =>
            GetGrades(number, BeatmapVariantType.Regular).Sum(static grade => grade.starsForAchievingGrade) >= starsRequired)];
    }

    /// <summary>
    /// In one chart, also of those who needn't know it, if they can play it. From the curve that says how often players reach which score.
    /// </summary>
    public int[] GetScores(BeatmapTemplate chart)
    {
        if (scores.TryGetValue(chart.id, out var known)) return known;
        var difficulty = chart.GetDifficulty();
        var best = GradingSystem.GetAbsoluteMaxScoreForDifficulty(gameConfig, difficulty);
        var weights = difficulty.GetGameDifficultyTemplate()?.botScoreCurve is { } curve ? curveWeights.Get(curve) : null;
        return scores[chart.id] = [.. Enumerable.Range(0, Count).Select(number =>
        {
            if (!CanPlay(number, chart.GetBeatmapType())) return 0;
            var skill = GetSkill(number);
            var mood = Math.Min(Moodiness, Math.Min(skill, 1 - skill));
            var quantile = skill + new MorvicRandom(number + 1, (int)chart.id).Range(-mood, mood);
            return (int)((weights?.EvaluateArea(quantile) ?? quantile) * best);
        })];
    }

    /// <summary>What part of all players is worse.</summary>
    static float GetSkill(int number)
    {
        var (practice, talent) = ((number + 0.5f) / Count, (number + 1) * GoldenSection % 1);
        return talent + (1 - talent) * practice * practice;
    }
}
