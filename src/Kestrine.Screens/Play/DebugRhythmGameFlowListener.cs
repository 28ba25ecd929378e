using System.Collections;
using Kestrine.Game.Start;
using Kestrine.Screens.Continue;

namespace Kestrine.Screens.Play;

/// <summary>For plays that don't count: of songs that the player doesn't own, and while charts are made.</summary>
public sealed class DebugRhythmGameFlowListener(
    ScreenManager screenManager, GradingSystem gradingSystem, PlayEnding ending, Signal<GotoMainMenu_Event> gotoMainMenu)
    : IRhythmGameFlowListener
{
    public void HandleGameIntro() { }
    public void HandleGameStart() { }

    public void HandleGameOver(RhythmGameResult results, Func<IEnumerator> onRetry, Action onEnd, Action onAboutToRetry)
    {
        var score = gradingSystem.CalculateBeatmapScore(
            results.ScoreForInteractions, results.ScoreForStages, results.AbsoluteMaxScoreForStages, results.Beatmap);
        ending.Show(new(results) { Score = score }, onRetry, onAboutToRetry, () =>
        {
            onEnd();
            QuitGameImmediately();
        });
    }

    public void ShowGameFailed(Action onResumeGame, Action onEndGame, int numStars) =>
        screenManager.RequestScreen<RhythmGameContinueScreen>(screen =>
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
        }, numStars, finishCount: 1);
        screen.Enter();
    });

    public void QuitGameImmediately() => gotoMainMenu.Dispatch(new());
}
