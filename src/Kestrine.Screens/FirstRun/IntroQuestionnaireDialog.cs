using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Loading;
using Kestrine.Game.Widgets.Pictures;
using Kestrine.Screens.Elements;

namespace Kestrine.Screens.FirstRun;

/// <summary>
/// Asks what music the player likes. New players can't leave without answering, since the answers decide which songs they get first.
/// </summary>
public sealed class IntroQuestionnaireDialog : QuestionnaireDialog, IBackButtonHandler
{
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly LoadingScreenController loadingScreenController = null!;
    [Inject] readonly UserCampaignSongsProfile userCampaignSongsProfile = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly TesselAssetLoader assetLoader = null!;

    /// <summary>An introduction before the first question.</summary>
    [Authored] FlowChain? intoSeq = null;
    /// <summary>The intro's background, if it has to be hidden when there is no intro.</summary>
    [Authored] SceneObject? introRoot = null;
    /// <summary>Lets players who have played on another device sign in instead of answering.</summary>
    [Authored] HYIDButton? hyidButton = null;
    /// <summary>Closes the dialog without a change. Hidden for new players, who have no songs yet.</summary>
    [Authored] UIButton? leaveButton = null;

    AnswerQuestionnaire_MorvicAudit? questionnaireInProgress;
    Action? giveBackPictures;

    [Inject]
    void Listen(Signal<HYIDLoginChangedEvent> loginChanged)
    {
        AddExits(leaveButton);
        loginChanged.Add(change =>
        {
            if (change.LoggedIn && hyidButton) hyidButton.Object.Active = false;
        }, this);
    }

    public override void Setup(QuestionnaireTemplate questionnaire, Action? onComplete)
    {
        questionnaireInProgress = new(questionnaire.Root) { questionnaire = questionnaire };
        base.Setup(questionnaire, onComplete);
        if (leaveButton) leaveButton.Object.Active = userBeatmaps.Songs.Count > 0;
        // Loads the first answers' pictures during the intro. Otherwise the answers would appear without them.
        foreach (var answer in questionnaire.firstQuestion?.answers ?? [])
            if (answer.artwork is { } artwork) giveBackPictures += assetLoader.Borrow<Sprite>(artwork, static _ => { });
    }

    protected override void OnDestroyed()
    {
        giveBackPictures?.Invoke();
        base.OnDestroyed();
    }

    protected override IEnumerator TransitionIn()
    {
        if (hyidButton) hyidButton.Object.Active = featureFlags.IntroQuestionnaireHYIDLoginEnabled;
        if (userCampaignSongsProfile.HasAnyWeightingScores) GameObjectUtils.SetActiveIfExists(introRoot, false);
        else if (intoSeq) yield return intoSeq.PlayCoroutine();
        yield return base.TransitionIn();
    }

    protected override void HandleAnswerSelected(QuestionnaireAnswerTemplate answer, int stackedCount)
    {
        base.HandleAnswerSelected(answer, stackedCount);
        // Answers during the transition are ignored, and the player has to answer again.
        if (State != ScreenState.Active) return;
        if (questionnaireInProgress is not { } audit || ActiveQuestion is not { } question) return;
        var index = Array.IndexOf(question.answers, answer);
        // If the player skips the question, no answer is recorded.
        if (index < 0) return;
        var given = audit.answers.Find(known => known.question == question);
        if (given == null)
        {
            given = new(audit.Root) { question = question };
            audit.answers.Add(given);
        }
        given.answerIndexes.AddRange(Enumerable.Repeat(index, Math.Max(1, stackedCount)));
    }

    protected override void OnAllQuestionsAnswered()
    {
        if (questionnaireInProgress is not { } audit) return;
        questionnaireInProgress = null;
        var isNewPlayer = userBeatmaps.Songs.Count == 0;
        var hadTaste = userCampaignSongsProfile.HasAnyWeightingScores;
        morvicClient.Execute(audit.WithRequiredAnswers());
        coroutineRunner.StartCoroutine(Leave(isNewPlayer, hadTaste));
    }

    IEnumerator Leave(bool isNewPlayer, bool hadTaste)
    {
        using (eventBus.LockInteraction(LockName))
        {
            yield return TakeQuestionAway();
            // New players choose among their first songs next. If there is only one such song, it begins by itself, and takes over the
            // loading screen.
            var hasChoice = isNewPlayer && userBeatmaps.Songs.Count(static owned => owned.template.IsTutorial()) != 1;
            if (!hasChoice) yield return loadingScreenController.ShowCoroutine(LoadingScreenType.IntroQuestionnaire, vantorFactory);
            if (!hasChoice && (hadTaste || !isNewPlayer)) yield return ShowSearch();
        }
        base.OnAllQuestionsAnswered();
    }

    /// <summary>Moves the loading screen's progress for some seconds, to show the player that other songs are chosen for them.</summary>
    IEnumerator ShowSearch()
    {
        yield return MoveProgress(0, 0.2f, 1.2f);
        yield return Pause();
        yield return MoveProgress(0.2f, 0.8f, 1.2f);
        yield return Pause();
        yield return MoveProgress(0.8f, 1, 0.7f);
        yield return loadingScreenController.HideCoroutine();
    }

    static WaitSeconds Pause() => new(0.5 + 0.4 * Random.Shared.NextDouble());

    IEnumerator MoveProgress(float from, float to, float duration)
    {
        for (float time = 0; time < duration; time += Time.Delta)
        {
            var left = 1 - time / duration;
            loadingScreenController.SetProgress(float.Lerp(from, to, 1 - left * left));
            yield return null;
        }
        loadingScreenController.SetProgress(to);
    }

    public bool OnBackButton()
    {
        // A player who has songs already can leave without answering.
        if (userBeatmaps.Songs.Count == 0) BackButton?.QuitScreen();
        else TryClose();
        return State != ScreenState.TransitioningOut;
    }
}
