using System.Collections;
using Kestrine.Game.Start;

namespace Kestrine.Workshop.ChartLink;

/// <summary>Follows the play of a chart that is being written: it comes to no result, and leads back to the list of songs.</summary>
public sealed class BeatmappingGameFlowListener(Signal<GotoMainMenu_Event> gotoMainMenu) : IRhythmGameFlowListener
{
    public void HandleGameIntro() { }
    public void HandleGameStart() { }
    public void HandleGameOver(RhythmGameResult results, Func<IEnumerator> onRetry, Action onEnd, Action onAboutToRetry) =>
        QuitGameImmediately();
    public void ShowGameFailed(Action onResumeGame, Action onEndGame, int numStars) => onResumeGame();
    public void QuitGameImmediately() => gotoMainMenu.Dispatch(default);
}
