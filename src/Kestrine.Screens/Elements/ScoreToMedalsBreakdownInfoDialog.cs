using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Elements;

/// <summary>Shows the scores that are needed for each medal.</summary>
public sealed class ScoreToMedalsBreakdownInfoDialog : UIDialog
{
    [Inject] readonly GradingSystem gradingSystem = null!;

    [Authored] SongDifficultyElement? difficultyUi = null;
    /// <summary>The medal of a perfect score, then all medals from the best down.</summary>
    [Authored] GradeElement[] gradePtElements = [];
    /// <summary>Columns with the scores for all difficulties but the normal one. Hidden if the dialog is about a certain song.</summary>
    [Authored] SceneObject[] otherDifficulties = [];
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
        Show(difficultyUi, gradePtElements, type, difficulty);
        foreach (var column in otherDifficulties) column.Active = false;
    }

    void Show(SongDifficultyElement? name, GradeElement[] scores, BeatmapVariantType type, SongDifficulty? difficulty)
    {
        if (name) name.Setup(difficulty);
        var grades = gradingSystem.GetSortedGradesDescending(type);
        if (scores.Length > 0) scores[0].SetupPerfect(grades.FirstOrDefault(), difficulty);
        foreach (var (element, grade) in scores.Skip(1).Zip(grades)) element.Setup(grade, difficulty);
    }

    public override void Enter(Action? onTransitionComplete = null)
    {
        if (difficulty == null) ShowAll();
        base.Enter(onTransitionComplete);
    }

    void ShowAll()
    {
        var normal = gameConfig!.CommonDefines.NormalDifficulty;
        Setup(BeatmapVariantType.Regular, normal);
        var others = gameConfig.SongDifficulty.Select(static look => look.difficultyTag).Where(tag => tag != normal);
        foreach (var (column, other) in otherDifficulties.Zip(others))
        {
            column.Active = true;
            Show(column.GetInChildren<SongDifficultyElement>(includeInactive: true),
                [.. column.GetAllInChildren<GradeElement>(includeInactive: true)], BeatmapVariantType.Regular, other);
        }
    }

    /// <summary>Resets the difficulty, since the next caller may want to show all difficulties.</summary>
    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        difficulty = null;
    }
}
