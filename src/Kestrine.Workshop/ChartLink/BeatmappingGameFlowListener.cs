using System.Collections;
using Kestrine.Game.Start;

namespace Kestrine.Workshop.ChartLink;

/// <summary>
/// Controls the play of a chart that is being written. Such a play has no results, and leads back to the list of songs. The screen stays
/// on, since the author works in another program.
/// </summary>
public sealed class BeatmappingGameFlowListener : IRhythmGameFlowListener, IDiDestroyedHandler
{
    readonly Signal<GotoMainMenu_Event> gotoMainMenu;
    readonly DeviceSettings deviceSettings;

    public BeatmappingGameFlowListener(Signal<GotoMainMenu_Event> gotoMainMenu, DeviceSettings deviceSettings, IDiDestroyer destroyer)
    {
        this.gotoMainMenu = gotoMainMenu;
        this.deviceSettings = deviceSettings;
        destroyer.AddDestroyable(this);
    }

    public void HandleGameIntro() { }
    public void HandleGameStart() => Engine.Platform.KeepScreenAwake(true);
    public void HandleGameOver(RhythmGameResult results, Func<IEnumerator> onRetry, Action onEnd, Action onAboutToRetry) =>
        QuitGameImmediately();
    public void ShowGameFailed(Action onResumeGame, Action onEndGame, int numStars) => onResumeGame();
    public void QuitGameImmediately() => gotoMainMenu.Dispatch(default);

    public void OnDiDestroyed() => Engine.Platform.KeepScreenAwake(deviceSettings.Developer.DebugLogging_KeepScreenAwake.Value);
}
