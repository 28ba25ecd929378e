using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Results;

/// <summary>A grade beside the ring, dim until the fill has reached it.</summary>
public sealed class ResultsScoreRadialGradeElement : UIElement
{
    [Authored] GradeElement gradeElement = null!;
    [Authored] CanvasGroup group = null!;
    [Authored] float dimmed = 0.4f;
    [Authored] FlowMotion gradeAchievedAnim = null!;

    public Grade Grade => gradeElement.Grade!;
    public bool IsPassed { get; private set; }

    /// <param name="isReached">By an earlier play.</param>
    public void Setup(Grade grade, bool isReached)
    {
        gradeElement.Setup(grade);
        group.Alpha = isReached ? 0.75f : dimmed;
        IsPassed = false;
    }

    public void Pass()
    {
        IsPassed = true;
        group.Alpha = 1;
        gradeAchievedAnim.PlayFromStart();
    }
}
