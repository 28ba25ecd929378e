using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Results;

/// <summary>A grade beside the ring, dim until the fill has reached it.</summary>
public sealed class ResultsScoreRadialGradeElement : UIElement, iResultsScoreRadialProgressElement
{
    public enum GradeAchievedType { PreviouslyAchieved, New }

    [Authored] GradeElement? gradeElement = null;
    [Authored] CanvasGroup? group = null;
    [Authored] float newAlpha = 0.4f, previouslyAchievedAlpha = 0.75f;
    /// <summary>Played when the fill reaches a new grade, and one that was won before.</summary>
    [Authored] FlowMotion? gradeAchievedAnim = null, gradeReachedAgainAnim = null;
    /// <summary>Also played for the grade that has just put the song's deluxe version into the boxes.</summary>
    [Authored] FlowMotion? deluxeGradeAchievedAnim = null;
    [Authored] SceneObject[] deluxeUnlockElements = [];
    /// <summary>Shows the song's cover among the <see cref="deluxeUnlockElements"/>.</summary>
    [Authored] SongArtworkElement? songArtwork = null;
    /// <summary>Hides the <see cref="deluxeUnlockElements"/> again, at a step of the screen's chain.</summary>
    [Authored] BaseChainStep? hideDeluxeMedalAnimation = null;

    Action<ResultsScoreRadialGradeElement>? targetReachedCallback;
    GradeAchievedType gradeAchievedType;
    bool isDeluxe;

    public Grade Grade { get; private set; } = null!;
    public bool IsNew => gradeAchievedType == GradeAchievedType.New;
    public BaseChainStep? HideDeluxeMedalAnimation => hideDeluxeMedalAnimation;

    /// <param name="targetReachedCallback">Called when the fill reaches a new grade.</param>
    public void Setup(BeatmapTemplate? beatmap, GradeAchievedType type, Grade grade, SongDifficulty? difficulty, bool isPerfectScore,
        Action<ResultsScoreRadialGradeElement> targetReachedCallback, bool isDeluxe = false)
    {
        Grade = grade;
        gradeAchievedType = type;
        this.targetReachedCallback = targetReachedCallback;
        this.isDeluxe = isDeluxe;
        foreach (var element in deluxeUnlockElements) element.Active = isDeluxe;
        if (songArtwork) songArtwork.Setup(beatmap?.Song);
        if (gradeElement) gradeElement.Setup(grade, difficulty, isPerfectScore);
        if (group) group.Alpha = type == GradeAchievedType.New ? newAlpha : previouslyAchievedAlpha;
    }

    public void ProgressHit()
    {
        if (group) group.Alpha = 1;
        var motion = IsNew ? gradeAchievedAnim : gradeReachedAgainAnim;
        if (motion) motion.PlayFromStart();
        if (isDeluxe && deluxeGradeAchievedAnim) deluxeGradeAchievedAnim.PlayFromStart();
        if (IsNew) targetReachedCallback?.Invoke(this);
    }

    void iResultsScoreRadialProgressElement.Destroy() => Object.Destroy();
}

/// <summary>Marks a grade on the ring until the fill has reached it.</summary>
public sealed class ResultsScoreRadialNotchElement : UIElement, iResultsScoreRadialProgressElement
{
    public void ProgressHit() => Object.Active = false;

    void iResultsScoreRadialProgressElement.Destroy() => Object.Destroy();
}
