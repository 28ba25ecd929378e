/*
 * Keeps two lookup tables copied from the game config and picks one by the accurate flag. Lookups
 * don't go back to the config, so RebuildScoreTypeNames must run again after its name lists
 * change.
 */
namespace Kestrine.Rules.Play;

/// <summary>The names of judgements. In accuracy mode, early and late hits have names of their own.</summary>
public sealed class CacheScoreTypeNames
{
    readonly ScoreTypeDictionary<ScoreTypeName> scoreTypeNamesByScoreType = new(), accuracyScoreTypeNamesByScoreType = new();

    public CacheScoreTypeNames(GameConfig gameConfig) => RebuildScoreTypeNames(gameConfig);

    public void RebuildScoreTypeNames(GameConfig gameConfig)
    {
        accuracyScoreTypeNamesByScoreType.Clear();
        foreach (var name in gameConfig.TopOfFunnelConfig.AccuracyModeScoreTypeNames)
            accuracyScoreTypeNamesByScoreType.Add(name.scoreType, name);
        scoreTypeNamesByScoreType.Clear();
        foreach (var name in gameConfig.TopOfFunnelConfig.ScoreTypeNames)
        {
            // The accuracy names are already in the table, so this fills only the gaps: a
            // judgement without an accuracy name falls back to its usual one.
            accuracyScoreTypeNamesByScoreType.TryAdd(name.scoreType, name);
            scoreTypeNamesByScoreType.Add(name.scoreType, name);
        }
    }

    public ScoreTypeName? GetScoreTypeName(ScoreType scoreType, bool accurate) => GetScoreTypeNames(accurate).GetValueOrDefault(scoreType);

    /// <summary>
    /// Hands out the table itself, which a rebuild clears and refills in place.
    /// </summary>
    public ScoreTypeDictionary<ScoreTypeName> GetScoreTypeNames(bool accurate) =>
        accurate ? accuracyScoreTypeNamesByScoreType : scoreTypeNamesByScoreType;
}
