using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Results;

/// <summary>A grade beside the ring, dim until the fill has reached it.</summary>
public sealed class ResultsScoreRadialGradeElement : UIElement, iResultsScoreRadialProgressElement
{
    public enum GradeAchievedType { PreviouslyAchieved, New }

    [Authored] GradeElement gradeElement = null!;
    [Authored] CanvasGroup group = null!;
    [Authored] float newAlpha = 0.4f, previouslyAchievedAlpha = 0.75f;
    [Authored] FlowMotion gradeAchievedAnim = null!;
    /// <summary>For the grade that has just brought the song's deluxe version into the boxes.</summary>
    [Authored] FlowMotion? deluxeGradeAchievedAnim = null;
    [Authored] SceneObject[] deluxeUnlockElements = [];

    Action<ResultsScoreRadialGradeElement>? targetReachedCallback;
    GradeAchievedType gradeAchievedType;
    bool isDeluxe;

    public Grade Grade => gradeElement.Grade!;
    public bool IsNew => gradeAchievedType == GradeAchievedType.New;

    /// <param name="targetReachedCallback">Hears when a grade is reached that never was before.</param>
    public void Setup(GradeAchievedType type, Grade grade, SongDifficulty? difficulty, bool isPerfectScore,
        Action<ResultsScoreRadialGradeElement> targetReachedCallback, bool isDeluxe = false)
    {
        (gradeAchievedType, this.targetReachedCallback, this.isDeluxe) = (type, targetReachedCallback, isDeluxe);
        foreach (var element in deluxeUnlockElements) element.Active = isDeluxe;
        gradeElement.Setup(grade, difficulty, isPerfectScore);
        group.Alpha = type == GradeAchievedType.New ? newAlpha : previouslyAchievedAlpha;
    }

    public void ProgressHit()
    {
        group.Alpha = 1;
        gradeAchievedAnim.PlayFromStart();
        if (isDeluxe && deluxeGradeAchievedAnim) deluxeGradeAchievedAnim.PlayFromStart();
        if (IsNew) targetReachedCallback?.Invoke(this);
    }

    void iResultsScoreRadialProgressElement.Destroy() => Object.Destroy();
}

/// <summary>Marks a grade on the ring that the player has yet to reach.</summary>
public sealed class ResultsScoreRadialNotchElement : UIElement, iResultsScoreRadialProgressElement
{
    public void ProgressHit() => Object.Active = false;

    void iResultsScoreRadialProgressElement.Destroy() => Object.Destroy();
}
