using System.Collections;
using Kestrine.Game.Start;
using Kestrine.Rules.Play;

namespace Kestrine.Screens.Play;

/// <summary>For plays of the song list: nothing of them is recorded, and every way out leads back to the list.</summary>
public sealed class DebugRhythmGameFlowListener : IRhythmGameFlowListener
{
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly Signal<GotoMainMenu_Event> gotoMainMenu = null!;
    [Inject] readonly GradingSystem gradingSystem = null!;

    public void HandleGameIntro() { }
    public void HandleGameStart() { }

    public void HandleGameOver(RhythmGameResult results, Func<IEnumerator> onRetry, Action onEnd, Action onAboutToRetry)
    {
        BeatmapScore score = gradingSystem.CalculateBeatmapScore(
            results.ScoreForInteractions, results.ScoreForStages, results.AbsoluteMaxScoreForStages, results.Beatmap);
        Logger.Info($"Song over: {results.ResultType}, {score.absoluteScore} points, streak {results.MaxStreak}");
        coroutineRunner.StartCoroutine(Leave(onEnd));
    }

    IEnumerator Leave(Action onEnd)
    {
        yield return new WaitSeconds(2);
        onEnd();
        gotoMainMenu.Dispatch(new());
    }

    public void ShowGameFailed(Action onResumeGame, Action onEndGame, int numStars) => onEndGame();

    public void QuitGameImmediately() => gotoMainMenu.Dispatch(new());
}
