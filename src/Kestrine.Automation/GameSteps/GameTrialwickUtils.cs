using Kestrine.Game.Widgets.Currencies;
using Kestrine.Workshop.Cheats;

namespace Kestrine.Automation.GameSteps;

/// <summary>Helpers shared by the game's steps. They throw if something can't be done, which fails the calling step.</summary>
public sealed class GameTrialwickUtils
{
    /// <summary>Stands for the grade of a perfect play.</summary>
    const int Perfect = -1;

    [Inject] readonly TrialwickLogger logger = null!;
    [Inject] readonly TrialwickResolver resolver = null!;

    public void Cheat(CheatType cheat, int value1, long longValue1 = 0) =>
        Cheat(runner => runner.Run(cheat, value1, longValue1: longValue1));

    public void Cheat(Action<CheatRunner> run)
    {
        var runner = resolver.Need<CheatRunner>();
        run(runner);
        if (runner.Refusal is { } refusal) throw new InvalidOperationException(refusal);
    }

    public void SetCurrency(CurrencyDefinition currency, int amount)
    {
        logger.Log($"Setting {currency.idLabel} to {amount}.");
        Cheat(CheatType.Currency, amount - (int)resolver.Need<UserCurrencies>().GetActualValue(currency), currency.id);
        ShowCurrencies(currency);
    }

    /// <summary>Updates the currency bar above the menus, since no currencies fly into it after a cheat.</summary>
    public void ShowCurrencies(params CurrencyDefinition[] currencies) => resolver.Need<ScreenManager>().RequestScreen<CurrencyHUD>(bar =>
    {
        if (!bar) return;
        foreach (var currency in currencies) bar.UpdateCurrencyToCurrent(currency);
    });

    public int GetRequiredScoreForGrade(GradeContext grade, BeatmapTemplate beatmap)
    {
        var scores = resolver.Need<SongScoreCheat>();
        var rank = GetRank(grade);
        var score = rank == Perfect ? scores.GetHighest(beatmap) : scores.FindRequired(rank, beatmap);
        if (score is > 0) return score.Value;
        throw new InvalidOperationException($"{beatmap.idLabel} has no score for {grade.GetText()}");
    }

    static int GetRank(GradeContext grade)
    {
        if (grade.DIAMONDPLUS() != null) return Perfect;
        if (grade.DIAMOND() != null) return 8;
        if (grade.PLATINUM() != null) return 7;
        if (grade.GOLD() != null) return 6;
        if (grade.FIVESTAR() != null) return 5;
        if (grade.FOURSTAR() != null) return 4;
        if (grade.THREESTAR() != null) return 3;
        return grade.TWOSTAR() != null ? 2 : 1;
    }

    public void SetSongScore(BeatmapTemplate beatmap, int score)
    {
        logger.Log($"Setting score on song {beatmap.idLabel} to {score}.");
        var scores = resolver.Need<SongScoreCheat>();
        Cheat(_ => scores.Set(beatmap, score));
    }

    /// <summary>Converts a position to pixels. The window's lower left corner is 0 0, its upper right corner 1 1.</summary>
    public static Vector2 ToScreen(Vector2 part) => part * new Vector2(Display.Width, Display.Height);

    public static bool ReadShowOrHide(Show_or_hideContext? context) => context?.SHOW() != null;
}
