using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Elements;

/// <summary>Which score brings which medal.</summary>
public sealed class ScoreToMedalsBreakdownInfoDialog : UIDialog
{
    [Inject] readonly GradingSystem gradingSystem = null!;

    [Authored] SongDifficultyElement? difficultyUi = null;
    /// <summary>The best first.</summary>
    [Authored] GradeElement[] gradePtElements = [];
    [Authored] UIButton[] closeBtns = [];

    SongDifficulty? difficulty;

    [Inject]
    void Listen()
    {
        AddExits(closeBtns);
    }

    public void Setup(BeatmapVariantType type, SongDifficulty? difficulty)
    {
        this.difficulty = difficulty;
        if (difficultyUi) difficultyUi.Setup(difficulty);
        foreach (var (element, grade) in gradePtElements.Zip(gradingSystem.GetSortedGradesDescending(type)))
            element.Setup(grade, difficulty);
    }

    public override void Enter(Action? onTransitionComplete = null)
    {
        if (difficulty == null) Setup(BeatmapVariantType.Regular, gameConfig!.CommonDefines.NormalDifficulty);
        base.Enter(onTransitionComplete);
    }

    /// <summary>The next who asks may mean no song in particular.</summary>
    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        difficulty = null;
    }
}
