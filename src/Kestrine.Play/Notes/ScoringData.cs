/*
 * Turns the config's tables of scores and time windows into a sorted list and a lookup by
 * judgement. Initialise has to run before the properties are read, since they are empty until
 * then. It can run again, and then replaces the earlier results with the config's current values.
 * The methods that return a single value search the config directly, so they don't depend on
 * Initialise.
 */
namespace Kestrine.Play.Notes;

/// <summary>
/// The time windows and the score of a judgement. The time windows are given as fractions of half the note's scoring window.
/// </summary>
public readonly record struct ScoreTypeData(
    ScoreType ScoreType, float DefaultMaximumFractionOfTargetArea, float FlickMaximumFractionOfTargetArea, int Score,
    int IntermediateBeatScore);

/// <summary>The judgements that are used in this play, sorted from the smallest time window to the largest.</summary>
public sealed class ScoringData(GameConfig gameConfig, [Inject(Optional = true)] UserPlayerCustomisations? player)
{
    readonly List<ScoreTypeData> scoreTypeDataItems = [];

    TopOfFunnelConfigTemplate Config => gameConfig.TopOfFunnelConfig;

    /// <summary>
    /// Keeps the config's order, while ScoreTypeDataItems holds the same judgements sorted by
    /// window.
    /// </summary>
    public IReadOnlyList<ScoreType> ScoreTypesToConsider { get; private set; } = [];
    public IReadOnlyList<ScoreTypeData> ScoreTypeDataItems => scoreTypeDataItems;
    public ScoreTypeDictionary<ScoreTypeData> ScoreTypeDataByScoreType { get; } = new();
    /// <summary>The judgements that are good enough for a note to count as hit exactly in time.</summary>
    public HashSet<ScoreType> ScoreTypesForSnapping { get; private set; } = [];

    public void Initialise()
    {
        ScoreTypesToConsider = [.. Config.DefaultScoreTypesForGame];
        scoreTypeDataItems.Clear();
        // Only the default fraction decides the order, not the one for flicks. Fractions of 0.5,
        // 0.2 and 1 come out as 0.2, 0.5 and 1, and equal ones keep the config's order. A
        // judgement without a default fraction gets 0 and so comes before those with a positive
        // one.
        scoreTypeDataItems.AddRange(ScoreTypesToConsider.Select(type => new ScoreTypeData(
            type, GetMaximumFractionOfTargetAreaForDefaultScoreType(type), GetMaximumFractionOfTargetAreaForFlickScoreType(type),
            GetScoreForScoreType(type), GetSwitchholdIntermediateScoreForScoreType(type)))
                .OrderBy(data => data.DefaultMaximumFractionOfTargetArea));
        ScoreTypeDataByScoreType.Clear();
        foreach (var data in scoreTypeDataItems) ScoreTypeDataByScoreType.Add(data.ScoreType, data);
        // Without a player object, the pattern doesn't match and the normal set is used.
        ScoreTypesForSnapping = new(
            player is { AccuracyModeEnabled: true } ? Config.ScoreTypesForPerfectSnapPerfectAlternative : Config.ScoreTypesForPerfectSnap,
            ScoreTypeDictionary<bool>.Comparer.Instance);
    }

    public int GetScoreForScoreType(ScoreType type) => Find(Config.ScoreForScores, type);

    public int GetSwitchholdIntermediateScoreForScoreType(ScoreType type) => Find(Config.ScoreForSwitchholdIntermediateScores, type);

    public float GetMaximumFractionOfTargetAreaForFlickScoreType(ScoreType type) => Find(Config.FlickTargetAreaFractionForScores, type);

    public float GetMaximumFractionOfTargetAreaForDefaultScoreType(ScoreType type) =>
        GetMaximumFractionOfTargetAreaForDefaultScoreType(type, gameConfig);

    public static float GetMaximumFractionOfTargetAreaForDefaultScoreType(ScoreType type, GameConfig gameConfig) =>
        Find(gameConfig.TopOfFunnelConfig.DefaultTargetAreaFractionForScores, type);

    /// <summary>
    /// The first matching entry wins. A missing one gives 0, which callers can't tell from a
    /// configured 0.
    /// </summary>
    static float Find(FloatForScoreType[] entries, ScoreType type)
    {
        foreach (var entry in entries)
            if (entry.ScoreType == type) return entry.Value;
        return 0;
    }

    static int Find(IntForScoreType[] entries, ScoreType type)
    {
        foreach (var entry in entries)
            if (entry.ScoreType == type) return entry.Value;
        return 0;
    }
}
