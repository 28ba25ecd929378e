/*
 * Turns the workstation's play, stop and scrub signals into calls on the game controller, and
 * holds a new song back while the workstation is connected. ReaperGameStartDispatch sends these
 * signals when it handles an instruction, and ReaperGameLink sends two of them from the console.
 * The external pause flag of the playback time is shared with the music player, so it is cleared
 * again on destruction.
 */
using Kestrine.Game.Sound;

namespace Kestrine.Workshop.ChartLink;

/// <summary>Makes the song follow the workstation: it plays, stops and jumps with it.</summary>
public sealed class ReaperGameController : IDiDestroyedHandler
{
    [Inject] readonly GameController gameController = null!;
    [Inject] readonly IReaperConnection reaperConnection = null!;
    [Inject] readonly MusicPlayerPlaybackTime musicPlayerPlaybackTime = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly ReaperConnectionStateChangedSignal connectionStateChanged = null!;
    [Inject] readonly ReaperPlaySignal play = null!;
    [Inject] readonly ReaperStopSignal stop = null!;
    [Inject] readonly ReaperScrubSignal scrub = null!;

    public bool ReaperConnected { get; private set; }

    [Inject]
    void OnInject()
    {
        // The signal only reports changes, so a connection made before this song began has to be
        // read once here.
        OnReaperConnectionStateChangedSignal(reaperConnection.GetReaperConnectionState());
        connectionStateChanged.Add(OnReaperConnectionStateChangedSignal);
        play.Add(OnReaperPlaySignal);
        stop.Add(OnReaperStopSignal);
        scrub.Add(OnReaperScrubSignal);
        eventBus.AddListener<GameControllerStateChangedEvent>(OnGameStateChanged);
    }

    void OnReaperConnectionStateChangedSignal(ReaperConnectionState connectionState) =>
        ReaperConnected = connectionState.State == ReaperServiceState.StateType.Connected;

    /// <summary>Pauses a song as soon as it begins, until the workstation starts it.</summary>
    void OnGameStateChanged(GameControllerStateChangedEvent change)
    {
        // Only the first step into Playing counts. A later return to Playing from another state
        // must not pause the song again.
        if (ReaperConnected && change is { PreviousState: GameControllerState.WaitingForStart, NewState: GameControllerState.Playing })
            gameController.PauseMusic();
    }

    /// <summary>
    /// An instruction's time is already finite and not negative: "pl:-2" arrives here as 0.
    /// </summary>
    void OnReaperPlaySignal(float time)
    {
        musicPlayerPlaybackTime.IsPausedExternally = false;
        if (!gameController) return;
        // Jumps before resuming, so that the song continues from the workstation's position and
        // not from where it was paused.
        gameController.SkipToTimeForBeatmapEditor(time);
        gameController.ResumeMusic();
    }

    void OnReaperStopSignal(float time)
    {
        // The flag is set even if there is no usable game controller; only the calls on the
        // controller are skipped then.
        musicPlayerPlaybackTime.IsPausedExternally = true;
        if (!gameController) return;
        gameController.SkipToTimeForBeatmapEditor(time);
        gameController.PauseMusic();
    }

    /// <summary>
    /// Receives both "pp" and "cp" instructions. Unlike play and stop, it leaves the external pause
    /// flag as it is.
    /// </summary>
    void OnReaperScrubSignal(float time)
    {
        if (gameController) gameController.SkipToTimeForBeatmapEditor(time);
    }

    public void OnDiDestroyed()
    {
        // Lets the next song play by itself.
        musicPlayerPlaybackTime.IsPausedExternally = false;
        connectionStateChanged.Remove(OnReaperConnectionStateChangedSignal);
        play.Remove(OnReaperPlaySignal);
        stop.Remove(OnReaperStopSignal);
        scrub.Remove(OnReaperScrubSignal);
        eventBus.RemoveListener<GameControllerStateChangedEvent>(OnGameStateChanged);
    }
}
