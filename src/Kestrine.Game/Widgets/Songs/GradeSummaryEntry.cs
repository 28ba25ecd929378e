namespace Kestrine.Game.Widgets.Songs;

/// <summary>A medal, and how often a player has it.</summary>
public sealed class GradeSummaryEntry : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] TamberText? countDisplay = null;
    [Authored] GradeElement? gradeDisplay = null;
    /// <summary>The id of a text with a place for [count]. If empty, only the number is shown.</summary>
    [Authored] string countLoc = "";

    public void Setup(Grade? grade, int count, bool isPerfectScore = false)
    {
        SetupCount(count);
        if (!gradeDisplay) return;
        gradeDisplay.Setup(grade, isPerfectScore: isPerfectScore);
        gradeDisplay.Object.Active = true;
    }

    public void SetupPerfectScoreGrade(BeatmapVariantType type, int count)
    {
        var looks = gameConfig.FrontEndConfig;
        Setup(type == BeatmapVariantType.Promode ? looks.perfectDeluxeGradeBase : looks.perfectGradeBase, count, isPerfectScore: true);
    }

    public void SetupCount(int count)
    {
        if (!countDisplay) return;
        if (countLoc == "") countDisplay.SetLoc(count);
        else countDisplay.SetLoc(TamberLang.GetTranslator(countLoc).Bind("count", count));
    }

    public Grade? GetGrade() => gradeDisplay ? gradeDisplay.Grade : null;

    public void Show(bool show) => Object.Active = show;
}
