using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Elements;

/// <summary>Which score brings which medal.</summary>
public sealed class ScoreToMedalsBreakdownInfoDialog : UIDialog
{
    [Inject] readonly GradingSystem gradingSystem = null!;

    [Authored] SongDifficultyElement? difficultyUi = null;
    /// <summary>That of a perfect score first, then the best.</summary>
    [Authored] GradeElement[] gradePtElements = [];
    /// <summary>The same without the medals, for each difficulty but the normal one. Who means a song sees only what that asks for.</summary>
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
            Show(column.GetInChildren<SongDifficultyElement>(includeInactive: true), [.. column.GetAllInChildren<GradeElement>(includeInactive: true)],
                BeatmapVariantType.Regular, other);
        }
    }

    /// <summary>The next who asks may mean no song in particular.</summary>
    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        difficulty = null;
    }
}
