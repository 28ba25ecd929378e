using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Alone;
using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Screens.Shell;

/// <summary>Ends the session, closes all its screens, and starts a new session. Everything that belongs to the device is kept.</summary>
public sealed class RestartApp_Command : SignalCommand<RestartEvent>
{
    [Inject] readonly SessionStartupCoroutineRunner sessionStartupCoroutine = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject] readonly LocalServices services = null!;
    [Inject] readonly MusicPlayer musicPlayer = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly IBackButton backButton = null!;
    [Inject] readonly LocalisationSystem localisationSystem = null!;
    [Inject] readonly FontFallbackHandler fontFallbackHandler = null!;
    [Inject] readonly LoadingScreenLiveOpsController loadingScreenPictures = null!;
    [Inject] readonly AppAssetBundleQueue downloads = null!;
    [Inject] readonly Signal<StartupSession_Event> startupSession = null!;

    public override void Execute(RestartEvent evt)
    {
        Logger.Log("RestartApp_Command");
        // While the game is opening, no restart is needed, since the opening ends with a new session anyway. It may also be waiting for the
        // player to accept the privacy notice.
        if (!GameStart.IsUnderWay) ForceRestart();
    }

    /// <summary>Restarts the session at any time, even during a play or while another session is starting.</summary>
    public void ForceRestart()
    {
        appStateMonitor.Restarting();
        StopSession();
        sessionStartupCoroutine.StartCoroutine(StartupOnNextFrame());
    }

    void StopSession()
    {
        backButton.Clean();
        var session = SessionContext.Current;
        if (session)
        {
            session.Container.Resolve<ICoroutineRunner>()?.StopAllCoroutines();
            session.Container.Resolve<Signal<SessionFinished_Event>>()?.Dispatch(default);
            session.Container.Resolve<VideoAdController>()?.ResetForRestart();
        }

        if (DiSceneContext.Current is { } scene && scene)
        {
            scene.Container.Resolve<Signal<ContextDisabledEvent>>()?.Dispatch(default);
            gameCanvas.SetCameraBGOpaque(true);
            scene.Object.DestroyNow();
        }

        loadingScreenPictures.KestrineTime = null;
        sessionStartupCoroutine.StopAllCoroutines();
        if (session) session.Object.DestroyNow();
        // The end of a session also ends its connection. If the login didn't lead to a session, the connection is ended here, so that it
        // reports nothing more.
        else services.EndSession();

        DiSceneContext.Current = null;
        SessionContext.Current = null;
        musicPlayer.StopMusicSystem();
        gameCanvas.DestroyAllForRestart();
        localisationSystem.ResetForRestart();
        fontFallbackHandler.ResetForRestart();
        musicPlayer.ClearAllListeners();
    }

    IEnumerator StartupOnNextFrame()
    {
        // Loading another scene destroys all objects that don't belong to a context.
        var blank = Scenes.Load("blank");
        yield return null;
        yield return blank;
        // Something may have been started while the scene was loading, so it is stopped here.
        StopSession();
        interactionLocker.Reset();
        downloads.ResetForRestart();
        musicPlayer.StartMusicSystem();
        startupSession.Dispatch(default);
    }
}

/// <summary>Runs the routines that start a session, so that a restart can stop them.</summary>
public sealed class SessionStartupCoroutineRunner : BaseCoroutineRunner;
