namespace Kestrine.Screens.Results;

/// <summary>Shows a comment on the play, and a hint on what to improve. After a poor result, the comment comforts the player.</summary>
public sealed class ResultsVerdictElement : UIElement
{
    /// <summary>If more than this share of all tiles was missed, the hint is about misses.</summary>
    const float ManyMisses = 0.25f;
    /// <summary>If more than this share of all tiles was hit inexactly, the hint is about timing.</summary>
    const float ManyLooseHits = 0.3f;

    [Authored] TamberText verdict = null!, comfort = null!, hint = null!;

    public void Setup(GameResultPlayerData result, Grade? grade, bool isPerfect)
    {
        var rank = grade?.rank ?? 0;
        // The text for the first grade praises a good start. That doesn't fit if the player has already had a better grade in this song.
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
