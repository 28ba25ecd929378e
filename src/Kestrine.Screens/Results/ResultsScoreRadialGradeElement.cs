using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Results;

/// <summary>Shows a grade next to the ring. The grade is dim until the ring's fill reaches it.</summary>
public sealed class ResultsScoreRadialGradeElement : UIElement, iResultsScoreRadialProgressElement
{
    public enum GradeAchievedType { PreviouslyAchieved, New }

    [Authored] GradeElement? gradeElement = null;
    [Authored] CanvasGroup? group = null;
    [Authored] float newAlpha = 0.4f, previouslyAchievedAlpha = 0.75f;
    /// <summary>
    /// Played when the ring's fill reaches the grade: the first animation for a new grade, the second for a grade that the player already
    /// had.
    /// </summary>
    [Authored] FlowMotion? gradeAchievedAnim = null, gradeReachedAgainAnim = null;
    /// <summary>
    /// An additional animation, played if reaching this grade has just made the song's deluxe version available in boxes.
    /// </summary>
    [Authored] FlowMotion? deluxeGradeAchievedAnim = null;
    [Authored] SceneObject[] deluxeUnlockElements = [];
    /// <summary>The song's cover, which is one of the <see cref="deluxeUnlockElements"/>.</summary>
    [Authored] SongArtworkElement? songArtwork = null;
    /// <summary>The step of the screen's animation that hides the <see cref="deluxeUnlockElements"/> again.</summary>
    [Authored] BaseChainStep? hideDeluxeMedalAnimation = null;

    Action<ResultsScoreRadialGradeElement>? targetReachedCallback;
    GradeAchievedType gradeAchievedType;
    bool isDeluxe;

    public Grade Grade { get; private set; } = null!;
    public bool IsNew => gradeAchievedType == GradeAchievedType.New;
    public BaseChainStep? HideDeluxeMedalAnimation => hideDeluxeMedalAnimation;

    /// <param name="targetReachedCallback">Called when the ring's fill reaches the grade, if the grade is new.</param>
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

/// <summary>Marks a grade on the ring until the ring is filled up to it.</summary>
public sealed class ResultsScoreRadialNotchElement : UIElement, iResultsScoreRadialProgressElement
{
    public void ProgressHit() => Object.Active = false;

    void iResultsScoreRadialProgressElement.Destroy() => Object.Destroy();
}
