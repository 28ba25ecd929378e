using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Tutorials;

/// <summary>Shows all grades with the scores that they require. After a play, grades that weren't reached are faint.</summary>
public sealed class FtueMedalDescriptionElement : UIElement
{
    const float Faint = 0.25f;

    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GradingSystem gradingSystem = null!;

    [Authored] GradeElement gradeTemplate = null!;
    /// <summary>Whether the element shows the grades by itself, without referring to a song.</summary>
    [Authored] bool autoPopulateGeneric = false;

    readonly List<GradeElement> gradeElements = [];

    protected override void OnStarted()
    {
        if (autoPopulateGeneric) Setup();
    }

    public void Setup(BeatmapTemplate? beatmap = null, BeatmapScore? score = null)
    {
        foreach (var old in gradeElements) old.Object.Destroy();
        gradeElements.Clear();
        Grade[] grades = [.. gradingSystem.GetSortedGradesAscending(BeatmapVariantType.Regular)];
        var reached = beatmap == null || score == null ? grades.Length
            : Array.IndexOf(grades, gradingSystem.CalculateGradeFromScore(score, beatmap));
        gradeTemplate.Object.Active = true;
        for (var i = 0; i < grades.Length; i++)
        {
            var element = vantorFactory.InstantiateFromPrefab(gradeTemplate, gradeTemplate.Object.Parent)!;
            element.Setup(grades[i], beatmap.GetDifficulty());
            element.Object.AddMissingComponent<CanvasGroup>().Alpha = i > reached ? Faint : 1;
            gradeElements.Add(element);
        }
        gradeTemplate.Object.Active = false;
    }
}
