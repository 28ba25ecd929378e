using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;
using Vantor.Animation;

namespace Kestrine.Screens.Results;

/// <summary>The score's moment: number and ring rise together, then the grade comes down like a stamp. A tap brings it to its end.</summary>
public sealed class ResultsScoreSequenceElement : UIElement
{
    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly EventBus eventBus = null!;

    [Authored] ResultsScoreRadialElement radialScore = null!;
    [Authored] TamberText scoreText = null!;
    [Authored] GradeElement gradeAchievedElement = null!;
    [Authored] FlowMotion gradeStamp = null!;
    [Authored] TamberText? toNextGradeDisplay = null;
    [Authored] SceneObject? newBestElement = null;
    [Authored] ResultsScoreTypeCountersElement? scoreTypes = null;
    /// <summary>Points that the number rises by in a second, within limits.</summary>
    [Authored] float scoreToDurationFactor = 50_000, scoreDurationMinTime = 0.6f, scoreDurationMaxTime = 1.8f;

    BeatmapScore score = null!;
    Grade? grade;
    bool isNewBest;

    public void Setup(GameResultPlayerData result)
    {
        score = result.Score;
        isNewBest = result.IsNewHighScore() && score.absoluteScore > 0;
        var grades = gradingSystem.GetGradeData(score, result.GameResult.Beatmap);
        grade = grades.CurrentGrade;
        radialScore.Setup(result);
        scoreText.SetLoc(0);
        gradeAchievedElement.Setup(grade, isPerfectScore: score.normalizedScore >= 1);
        gradeAchievedElement.Object.Active = false;
        if (newBestElement) newBestElement.Active = false;
        if (scoreTypes) scoreTypes.Setup(result);
        if (!toNextGradeDisplay) return;
        if (grades.NextGrade is { } next)
            toNextGradeDisplay.SetLoc(TamberLang.GetTranslator("results-next-grade").Bind("grade", next.nameLoc)
                .Bind("score", gradingSystem.GetRequiredScoreForGrade(next, grades.SongDifficulty).absoluteScore));
        else toNextGradeDisplay.ClearLoc();
    }

    public IEnumerator Play()
    {
        var duration = Math.Clamp(score.absoluteScore / scoreToDurationFactor, scoreDurationMinTime, scoreDurationMaxTime);
        for (var time = 0f; time < duration && !IsTapped(); time += Time.Delta)
        {
            Show(Ease.InOutQuad.Evaluate(time / duration));
            yield return null;
        }
        Show(1);
        while (radialScore.StarsAreFlying) yield return null;
        if (grade is not null)
        {
            eventBus.Fire(new PostAudioEvent(grade.rewardedAudioEvent));
            yield return gradeStamp.PlayCoroutine(SequenceEventActions.PlayFromStart);
        }
        if (newBestElement) newBestElement.Active = isNewBest;
    }

    void Show(float fraction)
    {
        scoreText.SetLoc((int)(score.absoluteScore * fraction));
        radialScore.Show((float)score.normalizedScore * fraction);
    }

    // Buttons are locked meanwhile, and a tap anywhere will do.
    static bool IsTapped()
    {
        foreach (var touch in Input.TouchEvents)
            if (touch.Phase == TouchPhase.Began) return true;
        return Input.WentDown(Key.Escape);
    }
}
