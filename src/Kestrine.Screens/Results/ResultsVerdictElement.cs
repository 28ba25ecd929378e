namespace Kestrine.Screens.Results;

/// <summary>Comments on the play. After a poor one it comforts the player, and gives the one hint that would help most.</summary>
public sealed class ResultsVerdictElement : UIElement
{
    /// <summary>Share of all tiles above which the hint is about misses, or about loose hits.</summary>
    const float ManyMisses = 0.25f, ManyLooseHits = 0.3f;

    [Authored] TamberText verdict = null!, comfort = null!, hint = null!;

    public void Setup(GameResultPlayerData result, Grade? grade, bool isPerfect)
    {
        var rank = grade?.rank ?? 0;
        // The first grade's text praises a good start, which doesn't fit if the player has played the song better before.
        if (rank == 1 && result.PreviousGrade?.rank > rank) rank = 0;
        foreach (var words in new[] { verdict, comfort }) words.SetLoc($"results-verdict-{(isPerfect ? 6 : Math.Clamp(rank, 0, 5))}");
        verdict.Object.Active = grade != null;
        comfort.Object.Active = grade == null;
        hint.SetLoc(GetHint(result.GameResult.ScoreTypeCounts));
        Object.Active = false;
    }

    static string GetHint(ScoreTypeDictionary<int> counts)
    {
        var all = counts.Values.Sum();
        return counts.GetValueOrDefault(ScoreType.Miss) > all * ManyMisses ? "results-hint-misses"
            : counts.GetValueOrDefault(ScoreType.C) > all * ManyLooseHits ? "results-hint-timing" : "results-hint-streak";
    }
}
