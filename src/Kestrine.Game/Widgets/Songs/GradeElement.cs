using Kestrine.Game.UI.Images;
using Quillon.UI.Flow;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>A grade as a medal in its colours, with the score that it requires.</summary>
public sealed class GradeElement : UIElement
{
    [Inject(Optional = true)] readonly GameConfig? gameConfig = null;
    [Inject(Optional = true)] readonly GradingSystem? gradingSystem = null;

    [Authored] TamberFlowImage? gradeImage = null;
    [Authored] TamberText? gradeName = null;
    [Authored] TamberText? scoreRequired = null;
    /// <summary>The icon of the stars that grades give.</summary>
    [Authored] CurrencyElement? starsForGrade = null;
    [Authored] Graphic[] colorTints = [];
    [Authored] GradientExtension[] colorGradients = [];
    [Authored] bool useBorderOnlyIcon = false;
    /// <summary>Shown for a perfect score.</summary>
    [Authored] SceneObject? perfectRoot = null;

    public Grade? Grade { get; private set; }

    [Inject]
    void OnInject() => GameObjectUtils.SetActiveIfExists(scoreRequired, false);

    public void Setup(Grade? grade, SongDifficulty? difficulty = null, bool isPerfectScore = false)
    {
        Grade = grade;
        if (scoreRequired) scoreRequired.Object.Active = grade != null && difficulty != null;
        if (perfectRoot) perfectRoot.Active = grade != null && isPerfectScore;
        if (gradeImage) gradeImage.LoadImage(grade == null ? null : GetIcon(grade, isPerfectScore));
        if (grade == null) return;
        if (gradeName) gradeName.SetLoc(grade.nameLoc);
        if (starsForGrade) starsForGrade.Setup(gameConfig?.CommonCurrencies.StarsCurrency);
        if (scoreRequired && difficulty != null && gradingSystem != null)
            scoreRequired.SetLoc(gradingSystem.GetRequiredScoreForGrade(grade, difficulty).absoluteScore);
        Color top = GradientStringExtensions.GetColorFromHexString(grade.colorTop),
            bottom = GradientStringExtensions.GetColorFromHexString(grade.colorBottom);
        foreach (var gradient in colorGradients) gradient.SetColours(top, top, bottom, bottom);
        foreach (var graphic in colorTints) graphic.Color = Color.Lerp(top, bottom, 0.5f);
    }

    /// <summary>Shows the grade for a perfect score.</summary>
    public void SetupPerfect(Grade? grade, SongDifficulty? difficulty)
    {
        Setup(grade, difficulty, isPerfectScore: true);
        if (scoreRequired && gameConfig != null)
            scoreRequired.SetLoc(GradingSystem.GetAbsoluteMaxScoreForDifficulty(gameConfig, difficulty));
    }

    VantorAsset? GetIcon(Grade grade, bool isPerfectScore)
    {
        var isDeluxe = !grade.beatmapTypes.Contains(BeatmapVariantType.Regular);
        var icons = isPerfectScore ? gameConfig?.FrontEndConfig : null;
        var perfectIcon = isDeluxe ? icons?.perfectDeluxeGradeIcon : icons?.perfectGradeIcon;
        return perfectIcon ?? (useBorderOnlyIcon ? grade.iconBorderOnly : null) ?? grade.icon;
    }
}
