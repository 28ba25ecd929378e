namespace Kestrine.Game.Widgets.Songs;

/// <summary>A medal, and how many of it somebody has.</summary>
public sealed class GradeSummaryEntry : UIElement
{
    [Authored] TamberText? countDisplay = null;
    [Authored] GradeElement? gradeDisplay = null;

    public void Setup(Grade? grade, int count, bool isPerfectScore = false)
    {
        if (countDisplay) countDisplay.SetLoc(count);
        if (gradeDisplay) gradeDisplay.Setup(grade, isPerfectScore: isPerfectScore);
    }

    public void Show(bool show) => Object.Active = show;
}
