namespace Kestrine.Screens.Results;

/// <summary>A word on the play. After a poor one it comforts, and says the one thing that would help most.</summary>
public sealed class ResultsVerdictElement : UIElement
{
    /// <summary>So many of all tiles.</summary>
    const float ManyMisses = 0.25f, ManyLooseHits = 0.3f;

    [Authored] TamberText verdict = null!, comfort = null!, hint = null!;

    public void Setup(GameResultPlayerData result, Grade? grade, bool isPerfect)
    {
        var rank = grade?.rank ?? 0;
        // Nobody starts on a song that they have played better before.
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
