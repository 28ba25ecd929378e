using System.Collections;
using Kestrine.Game.Sound;

namespace Kestrine.Screens.Shell;

/// <summary>Ends the session with everything on show, and begins another. What belongs to the device stays.</summary>
public sealed class RestartApp_Command : SignalCommand<RestartEvent>
{
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject] readonly MusicPlayer musicPlayer = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly IBackButton backButton = null!;
    [Inject] readonly LocalisationSystem localisationSystem = null!;
    [Inject] readonly FontFallbackHandler fontFallbackHandler = null!;
    [Inject] readonly Signal<StartupSession_Event> startupSession = null!;

    public override void Execute(RestartEvent evt)
    {
        appStateMonitor.appState = AppStateType.Restarting;
        StopSession();
        coroutineRunner.StartCoroutine(StartupOnNextFrame());
    }

    void StopSession()
    {
        backButton.Clean();
        if (DiSceneContext.Current is { } scene && scene)
        {
            scene.Container.Resolve<Signal<ContextDisabledEvent>>()?.Dispatch(default);
            scene.Object.DestroyNow();
        }
        DiSceneContext.Current = null;
        if (SessionContext.Current is { } session && session) session.Object.DestroyNow();
        SessionContext.Current = null;
        musicPlayer.StopMusicSystem();
        musicPlayer.ClearAllListeners();
        gameCanvas.DestroyAllForRestart();
        localisationSystem.ResetForRestart();
        fontFallbackHandler.ResetForRestart();
    }

    IEnumerator StartupOnNextFrame()
    {
        yield return null;
        interactionLocker.Reset();
        musicPlayer.StartMusicSystem();
        startupSession.Dispatch(default);
    }
}
