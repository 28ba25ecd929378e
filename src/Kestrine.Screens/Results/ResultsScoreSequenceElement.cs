using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Game.UI.Animation.Custom;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.Results;

/// <summary>The score's moment: number and ring rise together, then the grade comes down like a stamp.</summary>
public sealed class ResultsScoreSequenceElement : UIElement
{
    /// <summary>How many tiles were hit how well; or else what the medals take.</summary>
    const string SCORE_BREAKDOWN_KEY = "ScoreBreakdown";

    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly UserBasicInfo userBasicInfo = null!;
    [Inject(Optional = true)] readonly Kestrine.Rules.Conditions.HardGates? hardGates = null;
    [Inject(Optional = true)] readonly FlyingCurrencies? flyingCurrencies = null;

    [Authored] ResultsScoreRadialElement radialScore = null!;
    [Authored] InterpolateNumberCustomAction scoreInterpolateAction = null!;
    [Authored] GradeElement gradeAchievedElement = null!;
    [Authored] FlowMotion gradeStamp = null!;
    [Authored] SceneObject newBestElement = null!;
    [Authored] ResultsScoreTypeCountersElement scoreTypes = null!;
    [Authored] ResultsVerdictElement verdict = null!;
    [Authored] TamberText playerName = null!;
    /// <summary>Only for who has a name.</summary>
    [Authored] SceneObject? playerBanner = null;
    [Authored] FtueMedalDescriptionElement ftueMedalDescription = null!;
    /// <summary>
    /// "ScoreBreakdown", and what the player can do next: "HardGated", "AllowPlayNext", "CanRetry", "HardGateRetry".
    /// </summary>
    [Authored] FlowMultiToggle state = null!;
    [Authored] UIButton[] scoreBreakdownToggleButtons = [], scoreBreakdownOpenButtons = [], scoreBreakdownCloseButtons = [];
    // Where the screen's chain waits for this element.
    [Authored] CoroutineChainStep waitForGradesStep = null!;
    [Authored] CoroutineChainStep waitForStarsStep = null!;
    [Authored] CoroutineChainStep gradeAchievedStep = null!;

    bool isNewBest, isPerfect;

    protected override void OnCreated()
    {
        waitForGradesStep.ActionCall = radialScore.WaitForGradesCoroutine;
        waitForStarsStep.ActionCall = radialScore.WaitForStarsCoroutine;
        gradeAchievedStep.ActionCall = ShowGrade;
        scoreBreakdownToggleButtons.TryAddListener(() => ScoreBreakdownVisible = !ScoreBreakdownVisible);
        scoreBreakdownOpenButtons.TryAddListener(() => ScoreBreakdownVisible = true);
        scoreBreakdownCloseButtons.TryAddListener(() => ScoreBreakdownVisible = false);
    }

    public bool ScoreBreakdownVisible
    {
        get => state[SCORE_BREAKDOWN_KEY];
        private set => state[SCORE_BREAKDOWN_KEY] = value;
    }

    public SceneObject GetNewBestElement() => newBestElement;

    public void Setup(GameResultPlayerData result)
    {
        var score = result.Score;
        var grade = gradingSystem.GetGradeData(score, result.GameResult.Beatmap).CurrentGrade;
        // A first play beats nothing. Its stars are worth a cheer, without one it is just a first result.
        isNewBest = result.IsNewHighScore() && (result.PreviousScore is { absoluteScore: > 0 } || grade?.starsForAchievingGrade > 0);
        isPerfect = score.normalizedScore >= 1;
        radialScore.Setup(result);
        scoreInterpolateAction.Setup(0, score.absoluteScore);
        gradeAchievedElement.Setup(grade, isPerfectScore: isPerfect);
        gradeAchievedElement.Object.Active = false;
        newBestElement.Active = false;
        verdict.Setup(result, grade, isPerfect);
        scoreTypes.Setup(result);
        playerName.SetLocalisedText(userBasicInfo.Name);
        GameObjectUtils.SetActiveIfExists(playerBanner, !string.IsNullOrEmpty(userBasicInfo.Name));
        if (result.GameResult.Beatmap is { } beatmap) ftueMedalDescription.Setup(beatmap, score);
        var (isHardGated, hasRetry) = (hardGates?.IsUserHardGated() == true, result.Setup.CanRetry);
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
        if (gradeAchievedElement.Grade is { } grade)
        {
            if (grade.flyingCurrenciesToHolder is { } flight && radialScore.FindNewGrade(grade) is { } from) yield return Fly(flight, from);
            var ofPerfect = isPerfect ? gameConfig.FrontEndConfig.perfectGradeRewardAudio : null;
            eventBus.Fire(new PostAudioEvent(ofPerfect ?? grade.rewardedAudioEvent));
            yield return gradeStamp.PlayCoroutine(SequenceEventActions.PlayFromStart);
        }
        newBestElement.Active = isNewBest;
        verdict.Object.Active = true;
    }

    /// <summary>A new medal comes from where the ring has reached it.</summary>
    IEnumerator Fly(FlyingCurrencyDefinition medal, UIRect from)
    {
        var isFlying = flyingCurrencies is not null;
        flyingCurrencies?.AnimateCurrency(new()
        {
            FlyingCurrencyDefinition = medal, Source = from, Destination = gradeAchievedElement.Rect, OnComplete = () => isFlying = false,
        });
        while (isFlying) yield return null;
    }
}
