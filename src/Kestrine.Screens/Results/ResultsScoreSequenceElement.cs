using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.Results;

/// <summary>Shows the score. Its number and the ring's fill grow together, and then the grade appears like a stamp.</summary>
public sealed class ResultsScoreSequenceElement : UIElement
{
    /// <summary>
    /// The state in which the number of hits is shown for each judgement. Otherwise, the requirements for medals are shown.
    /// </summary>
    const string SCORE_BREAKDOWN_KEY = "ScoreBreakdown";

    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly UserBasicInfo userBasicInfo = null!;
    [Inject(Optional = true)] readonly Kestrine.Rules.Boxes.HardGates? hardGates = null;
    [Inject(Optional = true)] readonly FlyingCurrencies? flyingCurrencies = null;

    [Authored] ResultsScoreRadialElement? radialScore = null;
    [Authored] InterpolateNumberCustomAction? scoreInterpolateAction = null;
    [Authored] GradeElement? gradeAchievedElement = null;
    [Authored] FlowMotion? gradeStamp = null;
    [Authored] SceneObject? newBestElement = null;
    /// <summary>
    /// The step of the screen's animation that shows a new best score. If null, the new best appears together with the grade.
    /// </summary>
    [Authored] ProxyChainStep? newBestScoreProxyChainStep = null;
    [Authored] BaseChainStep? newBestScoreChainStep = null;
    [Authored] ResultsScoreTypeCountersElement? scoreTypes = null;
    [Authored] ResultsVerdictElement? verdict = null;
    [Authored] TamberText? playerName = null;
    /// <summary>Visible only if the player has a name.</summary>
    [Authored] SceneObject? playerBanner = null;
    [Authored] FtueMedalDescriptionElement? ftueMedalDescription = null;
    /// <summary>
    /// Has the state "ScoreBreakdown", and states for what the player can do next: "HardGated", "AllowPlayNext", "CanRetry",
    /// "HardGateRetry".
    /// </summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] UIButton[] scoreBreakdownToggleButtons = [], scoreBreakdownOpenButtons = [], scoreBreakdownCloseButtons = [];
    // Steps at which the screen's animation waits for this element.
    [Authored] CoroutineChainStep? waitForGradesStep = null;
    [Authored] CoroutineChainStep? waitForStarsStep = null;
    /// <summary>The step of the screen's animation in which the grade appears. If null, the grade is visible from the start.</summary>
    [Authored] CoroutineChainStep? gradeAchievedStep = null;

    Grade? grade;
    bool isNewBest, isPerfect;

    protected override void OnCreated()
    {
        if (waitForGradesStep && radialScore) waitForGradesStep.ActionCall = radialScore.WaitForGradesCoroutine;
        if (waitForStarsStep && radialScore) waitForStarsStep.ActionCall = radialScore.WaitForStarsCoroutine;
        if (gradeAchievedStep) gradeAchievedStep.ActionCall = ShowGrade;
        scoreBreakdownToggleButtons.TryAddListener(OnScoreBreakdownTogglePressed);
        scoreBreakdownOpenButtons.TryAddListener(OnScoreBreakdownOpenPressed);
        scoreBreakdownCloseButtons.TryAddListener(OnScoreBreakdownClosePressed);
    }

    public bool ScoreBreakdownVisible
    {
        get => state && state[SCORE_BREAKDOWN_KEY];
        private set
        {
            if (state) state[SCORE_BREAKDOWN_KEY] = value;
        }
    }

    public void OnScoreBreakdownTogglePressed() => ScoreBreakdownVisible = !ScoreBreakdownVisible;
    public void OnScoreBreakdownOpenPressed() => ScoreBreakdownVisible = true;
    public void OnScoreBreakdownClosePressed() => ScoreBreakdownVisible = false;

    public SceneObject? GetNewBestElement() => newBestElement;

    public void Setup(GameResultPlayerData result)
    {
        var score = result.Score;
        var grades = gradingSystem.GetGradeData(score, result.GameResult.Beatmap);
        grade = grades.CurrentGrade;
        // The first play of a song counts as a new best if it has brought any points.
        isNewBest = result.IsNewHighScore() && score.absoluteScore > 0;
        isPerfect = score.normalizedScore >= 1;

        if (radialScore) radialScore.Setup(result);
        if (scoreInterpolateAction) scoreInterpolateAction.Setup(scoreInterpolateAction.From, score.absoluteScore);
        if (gradeAchievedElement) gradeAchievedElement.Setup(grade, isPerfectScore: isPerfect);
        GameObjectUtils.SetActiveIfExists(gradeAchievedElement, grade != null && !gradeAchievedStep);
        if (newBestElement) newBestElement.Active = isNewBest && newBestScoreProxyChainStep;
        if (newBestScoreProxyChainStep) newBestScoreProxyChainStep.ProxyStep = isNewBest ? newBestScoreChainStep : null;
        if (verdict) verdict.Setup(result, grade, isPerfect);

        if (!gradeAchievedStep)
        {
            PlayGradeSound();
            ShowPraise();
        }
        if (scoreTypes) scoreTypes.Setup(result, grades);
        if (playerName) playerName.SetLocalisedText(userBasicInfo.Name);
        GameObjectUtils.SetActiveIfExists(playerBanner, !string.IsNullOrEmpty(userBasicInfo.Name));
        if (ftueMedalDescription && result.GameResult.Beatmap is { } beatmap) ftueMedalDescription.Setup(beatmap, score);

        if (!state) return;
        var isHardGated = hardGates?.IsUserHardGated() == true;
        var hasRetry = result.Setup.CanRetry;
        state.Setup();
        state["HasStars"] = true;
        state["IsShowdown"] = false;
        state["HardGated"] = isHardGated;
        state["AllowPlayNext"] = !isHardGated;
        state["CanRetry"] = hasRetry && !isHardGated;
        state["HardGateRetry"] = hasRetry && isHardGated;
    }

    IEnumerator ShowGrade()
    {
        if (grade != null)
        {
            if (gradeAchievedElement && radialScore && grade.flyingCurrenciesToHolder is { } flight
                && radialScore.FindNewGrade(grade) is { } from)
                yield return Fly(flight, from, gradeAchievedElement.Rect);
            PlayGradeSound();
            if (gradeStamp) yield return gradeStamp.PlayCoroutine(SequenceEventActions.PlayFromStart);
            else GameObjectUtils.SetActiveIfExists(gradeAchievedElement, true);
        }
        ShowPraise();
    }

    void PlayGradeSound()
    {
        var ofPerfect = isPerfect ? gameConfig.FrontEndConfig.perfectGradeRewardAudio : null;
        if ((ofPerfect ?? grade?.rewardedAudioEvent) is { } sound) eventBus.Fire(new PostAudioEvent(sound));
    }

    void ShowPraise()
    {
        if (newBestElement && !newBestScoreProxyChainStep) newBestElement.Active = isNewBest;
        if (verdict) verdict.Object.Active = true;
    }

    /// <summary>Shows a new medal flying from the ring to the element for the play's grade.</summary>
    IEnumerator Fly(FlyingCurrencyDefinition medal, UIRect from, UIRect to)
    {
        var isFlying = flyingCurrencies is not null;
        flyingCurrencies?.AnimateCurrency(new()
        {
            FlyingCurrencyDefinition = medal, Source = from, Destination = to, OnComplete = () => isFlying = false,
        });
        while (isFlying) yield return null;
    }
}
