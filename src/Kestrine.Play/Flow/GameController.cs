using System.Collections;
using Kestrine.Play.Flow.Tutorials;

namespace Kestrine.Play.Flow;

/// <summary>
/// The state machine of one play, from the intro to the result: which state follows which, and why. What happens within a state is up to
/// the classes that this one calls.
/// </summary>
public sealed partial class GameController : Component
{
    const double TIME_AFTER_LAST_INTERACTION_FOR_SONG_OUTRO = 1;
    const float TimeBeforeSongWithoutIntro = 3, LongestWaitForMusic = 10, LongestAutoCompletedSong = 20;
    /// <summary>After a frame that takes at least this many seconds, the song pauses, since the player can't follow it any more.</summary>
    const float StalledFrame = 1;
    /// <summary>If no tick completes within this many seconds, the play counts as stuck.</summary>
    const float LongestTick = 2;

    [Inject] readonly PlayProgress progress = null!;
    [Inject] readonly TrackMotion motion = null!;
    [Inject] readonly IntroNotes intro = null!;
    [Inject] readonly WaitingNotes waitingNotes = null!;
    [Inject] readonly WaitingSong waitingSong = null!;
    [Inject] readonly InterruptedSong interruptedSong = null!;
    [Inject] readonly FailedSong failedSong = null!;
    [Inject] readonly SongRewind rewind = null!;
    [Inject] readonly PlayReset reset = null!;
    [Inject] readonly NoteTouches touches = null!;
    [Inject] readonly NoteOutcomes outcomes = null!;
    [Inject] readonly Misses misses = null!;
    [Inject] readonly GameInteractionController notes = null!;
    [Inject] readonly GameInteractionData gameInteractionData = null!;
    [Inject] readonly GameScoring gameScoring = null!;
    [Inject] readonly GameBehaviourController gameBehaviourController = null!;
    [Inject] readonly BeatmapPlayer beatmapPlayer = null!;
    [Inject] readonly MusicPlayer musicPlayer = null!;
    [Inject] readonly RhythmGameHUD hud = null!;
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly KestrineFeatureScaling featureScaling = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popup = null!;
    /// <summary>
    /// Creates the listener. Only called when the listener is first used: by then, the play's context contains all of its dependencies.
    /// </summary>
    [Inject] readonly Func<IRhythmGameFlowListener> getFlowListener = null!;

    SongResultType songResultType;
    float timeInState, timeSinceTick, minimumFrameTime;
    double lastTickTime;
    bool isReadyToTick, hasSongStarted, isResuming;
    /// <summary>Whether the window is minimised or has lost the focus. The song mustn't continue without its player.</summary>
    bool isAway;

    public GameControllerState CurrentState => progress.State;
    public double SongTime => progress.SongTime;
    public SongTemplate? CurrentSongTemplate => beatmapPlayer.SongTemplate;
    /// <summary>The notes at which the song waits until a finger rests on each.</summary>
    public IReadOnlyList<Interaction> InteractionsRequiringInput => waitingNotes.Notes;
    public Interaction? LastFailedInteraction => misses.LastFailedInteraction;
    /// <summary>
    /// Whether the play is stuck because of an error in every frame: the music plays on, but the notes stand still, and the song never
    /// ends.
    /// </summary>
    public bool IsStuck => isReadyToTick && Time.Unscaled - lastTickTime > LongestTick;
    /// <summary>
    /// Whether the song may end. While its chart is being written, it never ends, since the author wants to go on listening.
    /// </summary>
    public bool CanCompleteSong => !gameSetup.IsBeingWritten && !deviceSettings.Developer.DebugSettings_BeatmappingMode.Value;
    public double SongCompleteTime => notes.LatestTimeReleventToInteractions + TIME_AFTER_LAST_INTERACTION_FOR_SONG_OUTRO;

    /// <summary>
    /// Whether a pause was requested and the player hasn't resumed the song since then. A request that comes while the song is about to
    /// resume also counts.
    /// </summary>
    public bool IsPauseWanted { get; private set; }

    bool MustPause => isAway || IsPauseWanted;
    AudioTemplate Audio => gameConfig.Audio;
    IRhythmGameFlowListener FlowListener => field ??= getFlowListener();

    /// <summary>Creates the tutorials, and starts the touch input. Called when the parts of the track exist.</summary>
    public void Initialise()
    {
        gameBehaviourController.SetupGameBehaviours();
        touches.InitialiseInputListener();
        minimumFrameTime = featureScaling.MinimumFrameTime;
        _ = FlowListener;
    }

    public void StartGame()
    {
        SetState(GameControllerState.TutorialPopups);
        isReadyToTick = true;
    }

    protected override void OnDestroyed() => touches.Stop();

    public void SetState(GameControllerState newState)
    {
        var previous = CurrentState;
        progress.State = newState;
        Logger.LogCh("Game", "GameController::SetState " + newState);
        if (newState != previous) timeInState = 0;

        switch (newState)
        {
            case GameControllerState.TutorialPopups: StartStateTutorialPopups(); break;
            case GameControllerState.SongIntro: intro.AskForThumbs(); break;
            case GameControllerState.WaitingForStart: StartStateWaitingForStart(); break;
            case GameControllerState.Playing: StartStatePlaying(previous); break;
            case GameControllerState.Paused: StartStatePaused(); break;
            case GameControllerState.Failed: StartRoutine(EnterFailState()); break;
            case GameControllerState.RewindForMiss: StartRoutine(EnterRewindForMissState()); break;
            case GameControllerState.SongCompleteWaitingForResults: StartStateSongComplete(); break;
            case GameControllerState.Results: StartStateResults(); break;
        }

        eventBus.Fire(new GameControllerStateChangedEvent(newState, previous));
    }

    // Updates in each frame

    protected override void OnUpdate()
    {
        if (!isReadyToTick || !interruptedSong.IsLoaded)
        {
            lastTickTime = Time.Unscaled;
            return;
        }
        if (Time.UnscaledDelta > StalledFrame && !gameSetup.IsBeingWritten) PauseSong("a frame took too long");
        timeSinceTick += Time.Delta;
        if (timeSinceTick < minimumFrameTime) return;
        var passed = timeSinceTick;
        timeSinceTick = 0;
        TickGameController(passed);
    }

    void TickGameController(float deltaTime)
    {
        timeInState += deltaTime;
        progress.Tick();
        var songTime = SongTime;
        motion.Tick(songTime);
        TickState(songTime);
        gameBehaviourController.Tick(new(CurrentState == GameControllerState.Playing ? deltaTime : 0, songTime));
        lastTickTime = Time.Unscaled;
    }

    void TickState(double songTime)
    {
        switch (CurrentState)
        {
            case GameControllerState.TutorialPopups when !intro.ShowIntro:
                SetState(GameControllerState.SongIntro);
                break;
            case GameControllerState.SongIntro when intro.ShowIntro:
                if (intro.ShowThumbs()) EndIntroWithInteractionsPressed();
                break;
            case GameControllerState.SongIntro when timeInState > TimeBeforeSongWithoutIntro:
                intro.ShowPerfectZone();
                EndIntroAndStartGamePlay();
                if (progress.IsAutoCompleting) OverrideInteractionGradingType(InteractionGradingType.AllFlawless);
                break;
            case GameControllerState.WaitingForStart when timeInState > LongestWaitForMusic:
                LeaveSilentSong();
                break;
            case GameControllerState.Playing:
                TickPlaying(songTime);
                break;
            case GameControllerState.WaitingForInputOnInteractions:
                if (!waitingSong.TryPlayOn()) break;
                SetState(GameControllerState.Playing);
                waitingSong.TouchNotes();
                break;
            case GameControllerState.SongCompleteWaitingForResults when timeInState > LongestWaitForMusic:
                Logger.WarnCh("Game", "Too much time passed when waiting for results so moving on manually");
                EndSong(SongResultType.TotallyComplete);
                break;
        }
    }

    void TickPlaying(double songTime)
    {
        if (waitingSong.TryStop(songTime)) SetState(GameControllerState.WaitingForInputOnInteractions);
        else if (misses.ShouldEnterRewindForMissState) SetState(GameControllerState.RewindForMiss);
        else if (misses.ShouldCommunicateInteractionIncomplete) misses.LetSwipeAgain(songTime);
        else if (misses.ShouldEnterFailState) SetState(GameControllerState.Failed);
        else
        {
            misses.LetPass(songTime);
            if (CanCompleteSong && (outcomes.AllInteractionsComplete || songTime >= SongCompleteTime))
                SetState(GameControllerState.SongCompleteWaitingForResults);
        }
    }

    // Before the song

    void StartStateTutorialPopups()
    {
        FlowListener.HandleGameIntro();
        if (!intro.ShowIntro) return;
        intro.PutNotesOnTrack();
        StartRoutine(IntroduceSong());
    }

    IEnumerator IntroduceSong()
    {
        yield return intro.RunTutorialAndShowNotes();
        if (CurrentState == GameControllerState.TutorialPopups) SetState(GameControllerState.SongIntro);
    }

    public void EndIntroWithInteractionsPressed()
    {
        intro.PressNotes();
        EndIntroAndStartGamePlay();
    }

    public void EndIntroAndStartGamePlay()
    {
        Post(Audio.GameplayIntroInteractionComplete);
        intro.LeaveScreen();
        SetState(GameControllerState.WaitingForStart);
    }

    public void DisableBeingAbleToStartGamePlay()
    {
        intro.DisableBeingAbleToStartGamePlay();
        SetState(GameControllerState.Paused);
    }

    void StartStateWaitingForStart()
    {
        FlowListener.HandleGameStart();
        IsPauseWanted = false;
        musicPlayer.ListenForMusicPlayerStateChange(eMusicState.Game, eStateListenerType.OneOff, _ =>
        {
            if (!this || CurrentState != GameControllerState.WaitingForStart) return;
            SetState(GameControllerState.Playing);
            if (MustPause) SetState(GameControllerState.Paused);
        });
    }

    void LeaveSilentSong()
    {
        Logger.WarnCh("Game", "The music didn't start: leaving the play");
        FlowListener.QuitGameImmediately();
        popup.Dispatch(ShowPopupWithButtonsEvent.Apology("play-failed-music"));
        isReadyToTick = false;
    }

    // The song, and what can stop it

    void StartStatePlaying(GameControllerState previous)
    {
        hasSongStarted = true;
        beatmapPlayer.SetPlaying(true);
        hud.ShowCentralHUD = true;
        hud.ShowPauseButton = true;
        if (previous == GameControllerState.WaitingForStart) hud.Show();
        hud.HudState = RhythmGameHUD.StateType.Playing;
        hud.EnableRestartButton = true;
        if (progress.IsAutoCompleting) StartRoutine(ForceSongToEnd());
    }

    /// <summary>Ends a song that takes too long, so that a tool that runs through all songs isn't stuck.</summary>
    IEnumerator ForceSongToEnd()
    {
        yield return new WaitSeconds(LongestAutoCompletedSong);
        if (CurrentState != GameControllerState.Playing) yield break;
        Logger.WarnCh("BeatMap", "Beatmap Failed To End: ", gameSetup.BeatMap?.idLabel);
        SetState(GameControllerState.Results);
    }

    public void HandlePause()
    {
        IsPauseWanted = true;
        PauseSong("asked to");
    }

    /// <param name="reason">Written to the log, since players may wonder why a song has paused by itself.</param>
    void PauseSong(string reason)
    {
        if (CurrentState != GameControllerState.Playing) return;
        Logger.LogCh("Game", "The song pauses:", reason);
        SetState(GameControllerState.Paused);
    }

    protected override void OnPaused(bool paused) => SetAway(paused);
    protected override void OnFocusChanged(bool focused) => SetAway(!focused);

    /// <summary>
    /// Stores whether the player is away from the window, and pauses the song if so. Chart authors are an exception: they listen to the
    /// song from another window.
    /// </summary>
    void SetAway(bool away)
    {
        isAway = away && !gameSetup.IsBeingWritten;
        if (isAway) PauseSong("the window is away");
    }

    void StartStatePaused()
    {
        isResuming = false;
        interruptedSong.Stop();
        hud.ShowPauseButton = false;
        hud.HudState = RhythmGameHUD.StateType.Paused;
    }

    public void OnResumeButtonPressed()
    {
        if (CurrentState != GameControllerState.Paused || isResuming || !interruptedSong.IsLoaded) return;
        isResuming = true;
        // The player has pressed a button, so they are back at the window.
        isAway = false;
        StartRoutine(ResumeFromPause());
    }

    IEnumerator ResumeFromPause()
    {
        hud.HudState = RhythmGameHUD.StateType.Playing;
        return RewindAndResumeAtTime(interruptedSong.PrepareToGoOn());
    }

    [Inject]
    void Listen(Signal<ManualCalibrationRestartSongEvent> calibrationEnded) =>
        calibrationEnded.Add(PostCalibrationRestartSong, this);

    void PostCalibrationRestartSong(ManualCalibrationRestartSongEvent _) => StartRoutine(interruptedSong.Reload(LeaveSilentSong));

    IEnumerator EnterFailState()
    {
        Logger.LogCh("Game", "StartStateFailed, songTime:", SongTime);
        failedSong.HandleEnteringFailState();
        yield return failedSong.ShowWhatWasMissed();
        if (CurrentState == GameControllerState.Failed) FlowListener.ShowGameFailed(ResumeAfterFail, EndAfterFail, gameScoring.StageCount);
    }

    void ResumeAfterFail()
    {
        if (CurrentState == GameControllerState.Failed) StartRoutine(RewindAndResumeAtTime(failedSong.PrepareAnotherTry()));
    }

    void EndAfterFail()
    {
        if (CurrentState != GameControllerState.Failed) return;
        Post(Audio.GameplayQuitSong);
        EndSong(SongResultType.Fail);
    }

    IEnumerator RewindAndResumeAtTime(float songTime)
    {
        IsPauseWanted = false;
        yield return rewind.Rewind(songTime, rewind.UsualDuration);
        if (!MustPause)
        {
            yield return rewind.PlayOn(songTime);
            SetState(GameControllerState.Playing);
        }
        if (MustPause) SetState(GameControllerState.Paused);
    }

    IEnumerator EnterRewindForMissState()
    {
        failedSong.HandleEnteringFailState();
        yield return waitingSong.GoBackToMissedNotes();
        SetState(GameControllerState.WaitingForInputOnInteractions);
    }

    // After the song

    void StartStateSongComplete()
    {
        hud.ShowPauseButton = false;
        if (progress.IsAutoCompleting)
        {
            EndSong(SongResultType.TotallyComplete);
            return;
        }
        musicPlayer.ListenForMusicPlayerStateChange(eMusicState.Results, eStateListenerType.OneOff, _ =>
        {
            if (this && CurrentState == GameControllerState.SongCompleteWaitingForResults) EndSong(SongResultType.TotallyComplete);
        });
    }

    /// <summary>Ends the song early, for a player who doesn't want to hear the rest of it.</summary>
    public void GoStraightToResults()
    {
        if (hud.HudState == RhythmGameHUD.StateType.Paused) hud.HudState = RhythmGameHUD.StateType.Playing;
        Post(Audio.GameplayUnpause);
        Post(Audio.GameplayQuitSong);
        EndSong(SongResultType.Fail);
    }

    /// <summary>A finished song counts even if the window is closed before its results are shown.</summary>
    protected override void OnQuit()
    {
        if (CurrentState == GameControllerState.SongCompleteWaitingForResults) EndSong(SongResultType.TotallyComplete);
    }

    void EndSong(SongResultType result)
    {
        songResultType = result;
        SetState(GameControllerState.Results);
    }

    void StartStateResults()
    {
        beatmapPlayer.SetPlaying(false);
        misses.ResetMissedInteractions();
        FlowListener.HandleGameOver(GetResult(), Retry, () => SetState(GameControllerState.CompleteTimeToQuit),
            () => SetState(GameControllerState.Retrying));
    }

    public RhythmGameResult GetResult() => new()
    {
        GameSetup = gameSetup,
        Beatmap = gameSetup.BeatMap,
        ResultType = songResultType,
        ScoreForInteractions = gameScoring.InteractionScore,
        ScoreForStages = gameScoring.StageScore,
        AbsoluteMaxScoreForStages = gameScoring.AbsoluteMaxScoreForStages,
        CheckpointReached = gameScoring.StageCount,
        CheckpointsEarned = gameScoring.EarnedStageCount,
        ScoreTypeCounts = gameScoring.ScoreTypeCounts,
        InteractionTypeCounts = gameScoring.InteractionTypeCounts,
        // This streak starts from 0 after a miss or an inexact hit. The streak that determines the multiplier only falls back to a lower
        // milestone.
        MaxStreak = gameScoring.MaxUnblemishedScoringStreak,
        MaxStreakMultiplier = gameScoring.MaxStreakMultiplier,
    };

    public IEnumerator Retry() => PerformRetry(showSongIntro: true);

    public IEnumerator PerformRetry(bool showSongIntro)
    {
        hasSongStarted = false;
        yield return reset.Restart(showSongIntro);
        if (!this) yield break;
        gameBehaviourController.SetupGameBehaviours();
        SetState(GameControllerState.TutorialPopups);
    }

    /// <summary>Whether quitting costs the player nothing: the song hasn't begun, or it is too late to finish it for its event.</summary>
    public bool HasNothingToLose => !hasSongStarted || hud.HasGonePastExpiryTime;

    /// <summary>Leaves the play without a result.</summary>
    public void Quit()
    {
        // Returning to the menus takes a moment. Without this, fingers on the two intro notes could still start the song.
        isReadyToTick = false;
        eventBus.Fire(new GameControllerAboutToQuitBeforeEnd(CurrentState));
        FlowListener.QuitGameImmediately();
    }

    void Post(AudioTrigger? trigger) => eventBus.Fire(new PostAudioTrigger(trigger));
}
