using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.Tutorials;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.Continue;
using Kestrine.Screens.Results;

namespace Kestrine.Screens.Play;

/// <summary>For plays of the song list: only this device records them, and every way out leads back to the list.</summary>
public sealed class DebugRhythmGameFlowListener : IRhythmGameFlowListener
{
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly LoadingScreenController loadingScreenController = null!;
    [Inject] readonly Signal<GotoMainMenu_Event> gotoMainMenu = null!;
    [Inject] readonly SongListResults songListResults = null!;
    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? ftueTriggers = null;

    int failCount = 1;

    public void HandleGameIntro() { }
    public void HandleGameStart() { }

    public void HandleGameOver(RhythmGameResult results, Func<IEnumerator> onRetry, Action onEnd, Action onAboutToRetry)
    {
        var data = songListResults.Record(results);
        failCount = 1;
        if (gradingSystem.CalculateGradeFromScore(data.Score, results.Beatmap)?.rank > (data.PreviousGrade?.rank ?? 0))
            ftueTriggers?.Dispatch(new(FtueTriggerEventType.OnMedalGained));
        coroutineRunner.StartCoroutine(ShowResults(data, onRetry, onEnd, onAboutToRetry));
    }

    /// <summary>A tutorial may have something to say first.</summary>
    IEnumerator ShowResults(GameResultPlayerData data, Func<IEnumerator> onRetry, Action onEnd, Action onAboutToRetry)
    {
        FtueTriggerEvent trigger = new(FtueTriggerEventType.OnBeforeSongResultsShown, null, createResult: true);
        ftueTriggers?.Dispatch(trigger);
        if (trigger.ResultOutput?.ActionCoroutine is { } lesson) yield return lesson;
        screenManager.RequestScreen<SongResultsScreen>(screen =>
        {
            if (!screen)
            {
                Leave();
                return;
            }
            screen.Setup(data, Leave, () => coroutineRunner.StartCoroutine(Retry(onRetry, onAboutToRetry)));
            screen.Enter();
        });

        void Leave()
        {
            onEnd();
            gotoMainMenu.Dispatch(new());
        }
    }

    IEnumerator Retry(Func<IEnumerator> onRetry, Action onAboutToRetry)
    {
        onAboutToRetry();
        yield return loadingScreenController.ShowCoroutine(LoadingScreenType.Default);
        yield return onRetry();
        yield return loadingScreenController.HideCoroutine();
    }

    public void ShowGameFailed(Action onResumeGame, Action onEndGame, int numStars) => screenManager.RequestScreen<RhythmGameContinueScreen>(screen =>
    {
        if (!screen)
        {
            onEndGame();
            return;
        }
        screen.Setup(answer =>
        {
            if (answer.Result == RhythmGameContinueScreenResult.ResultType.Continue) onResumeGame();
            else onEndGame();
        }, numStars, failCount++);
        screen.Enter();
    });

    public void QuitGameImmediately() => gotoMainMenu.Dispatch(new());
}
