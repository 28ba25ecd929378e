namespace Kestrine.Screens.Results;

/// <summary>Shows how many tiles got each judgement, and the longest streak.</summary>
public sealed class ResultsScoreTypeCountersElement : UIElement
{
    public sealed class ScoreTypeAndText
    {
        [Authored] public ScoreType ScoreType;
        [Authored] public TamberText? ScoreTitle = null;
        [Authored] public TamberText? ScoreDisplay = null;
        /// <summary>Whether the label shows the judgement's name for late hits instead of the name for early hits.</summary>
        [Authored] public bool UseLateName;
        [Authored] public bool ShowBonus;
        [Authored] public SceneObject? Bonus = null;
    }

    [Inject] readonly CacheScoreTypeNames scoreTypeNames = null!;
    [Inject] readonly RhythmGameColours colours = null!;

    [Authored] List<ScoreTypeAndText> elements = [];
    [Authored] TamberText? BestStreakTxt = null;

    public void Setup(GameResultPlayerData result, GradingSystem.GradeData grades)
    {
        foreach (var element in elements)
        {
            // The counts don't distinguish between early and late hits, so the general names are used.
            var name = scoreTypeNames.GetScoreTypeName(element.ScoreType, accurate: false);
            GameObjectUtils.SetActiveIfExists(element.Bonus, element.ShowBonus);
            UIUtils.TrySetLoc(element.ScoreDisplay, result.GameResult.ScoreTypeCounts.GetValueOrDefault(element.ScoreType));
            if (!element.ScoreTitle) continue;
            element.ScoreTitle.SetLoc(element.UseLateName ? name?.lateNameLoc : name?.earlyNameLoc);
            element.ScoreTitle.Color = colours.GetFeedbackTextColourForScore(element.ScoreType);
        }
        if (BestStreakTxt)
            BestStreakTxt.SetLoc(TamberLang.GetTranslator(GetStreakText(result.GameResult.ScoreTypeCounts, grades))
                .Bind("streak", result.GameResult.MaxStreak));
    }

    /// <summary>
    /// Returns the id of the text for the longest streak. The text may also explain what misses or GOOD hits do to a streak.
    /// </summary>
    static string GetStreakText(ScoreTypeDictionary<int> counts, GradingSystem.GradeData grades)
    {
        if (counts.GetValueOrDefault(ScoreType.Miss) > 0)
            return grades is { CurrentGrade: not null, NextGrade: not null } ? "results-best-streak-with-misses" : "results-best-streak";
        return counts.GetValueOrDefault(ScoreType.C) > 0 ? "results-best-streak-without-miss" : "results-best-streak";
    }
}
