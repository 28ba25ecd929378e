using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Alone;
using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Screens.Shell;

/// <summary>Ends the session with everything on show, and begins another. What belongs to the device stays.</summary>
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
        // The opening leads to a new session by itself, and may wait for the player's consent.
        if (!GameStart.IsUnderWay) ForceRestart();
    }

    /// <summary>At any time: also in the middle of a play, or of a session that is just beginning.</summary>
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
        // A login that never became a session ends, too: its connection mustn't report anything more.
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
        // Loading another scene destroys the objects that belong to no context.
        var blank = Scenes.Load("blank");
        yield return null;
        yield return blank;
        // Stops again what was started while the scene loaded.
        StopSession();
        interactionLocker.Reset();
        downloads.ResetForRestart();
        musicPlayer.StartMusicSystem();
        startupSession.Dispatch(default);
    }
}

/// <summary>Begins sessions, which a restart can then stop.</summary>
public sealed class SessionStartupCoroutineRunner : BaseCoroutineRunner;
