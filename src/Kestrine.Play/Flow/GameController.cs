using System.Collections;
using Kestrine.Game.Tutorials;
using Kestrine.Game.UI.Loading;
using Kestrine.Play.Flow.Tutorials;
using Vantor.Sound;

namespace Kestrine.Play.Flow;

/// <summary>
/// The story of one play, from the first sight of its track to its result: which state follows which, and what each frame does in it.
/// Touches, notes, misses and the streak have classes of their own.
/// </summary>
public sealed partial class GameController : Component, iPlayerPrefChangedListener<SoftFailOverride>
{
    const double TIME_AFTER_LAST_INTERACTION_FOR_SONG_OUTRO = 1;
    const float LongestWaitForMusic = 10, LongestAutoCompletedSong = 20;
    /// <summary>In seconds. After a frame this long the player has lost the song, and it pauses.</summary>
    const float StalledFrame = 1;
    /// <summary>Seconds without a whole tick, after which there won't be another.</summary>
    const float LongestTick = 2;

    [Inject] readonly PlayProgress progress = null!;
    [Inject] readonly IntroNotes intro = null!;
    [Inject] readonly NoteTouches touches = null!;
    [Inject] readonly WaitingNotes waitingNotes = null!;
    [Inject] readonly WaitingSong waitingSong = null!;
    [Inject] readonly NoteOutcomes outcomes = null!;
    [Inject] readonly Misses misses = null!;
    [Inject] readonly FailedSong failedSong = null!;
    [Inject] readonly StreakAnnouncer streak = null!;
    [Inject] readonly GameInteractionController notes = null!;
    [Inject] readonly VisibleInteractions visibleInteractions = null!;
    [Inject] readonly GameScoring gameScoring = null!;
    [Inject] readonly BeatmapInstance beatmapInstance = null!;
    [Inject] readonly BeatmapInstanceSetupCreator beatmapInstanceSetupCreator = null!;
    [Inject] readonly BeatmapPlayer beatmapPlayer = null!;
    [Inject] readonly MusicPlayer musicPlayer = null!;
    [Inject] readonly SongRewind rewind = null!;
    [Inject] readonly PlayReset reset = null!;
    [Inject] readonly GameInteractionData gameInteractionData = null!;
    [Inject] readonly GameBehaviourOptions options = null!;
    [Inject] readonly GameBehaviourController gameBehaviourController = null!;
    [Inject] readonly RhythmGameAsset rhythmGameAsset = null!;
    [Inject] readonly TrackViewBendyRhythmGame trackView = null!;
    [Inject] readonly TrackBeatLineView beatLines = null!;
    [Inject] readonly TrackAccuracyTargetRhythmGame accuracyTarget = null!;
    [Inject] readonly RhythmGameHUD hud = null!;
    [Inject] readonly RhythmGameAccuracyFeedback accuracyFeedback = null!;
    [Inject] readonly RhythmGamePauseConfirmationScreen pauseConfirmation = null!;
    [Inject] readonly LoadingScreenController loadingScreens = null!;
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly KestrineFeatureScaling featureScaling = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popup = null!;
    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? tutorialTriggers = null;
    /// <summary>Made by the play's own context, which this is part of.</summary>
    [Inject] readonly Func<IRhythmGameFlowListener> getFlowListener = null!;

    SongResultType songResultType;
    float timeInState, timeSinceTick, minimumFrameTime;
    double lastTickTime;
    bool isReadyToTick, hasSongStarted;

    public GameControllerState CurrentState => progress.State;
    public double SongTime => progress.SongTime;
    public SongTemplate? CurrentSongTemplate => beatmapInstance.SongTemplate;
    /// <summary>Something fails in every frame: the music plays on, the notes stand still, and the song will never be over.</summary>
    public bool IsStuck => isReadyToTick && Time.Unscaled - lastTickTime > LongestTick;
    public bool CanSkipSong => CurrentState == GameControllerState.Playing;
    /// <summary>Not while a chart is being written: its author wants to go on listening.</summary>
    public bool CanCompleteSong => !IsBeatmapping;
    public double SongCompleteTime => notes.LatestTimeReleventToInteractions + TIME_AFTER_LAST_INTERACTION_FOR_SONG_OUTRO;

    AudioTemplate Audio => gameConfig.Audio;
    bool IsBeatmapping => deviceSettings.DebugSettings_BeatmappingMode.Value;
    IRhythmGameFlowListener FlowListener => field ??= getFlowListener();

    // Life

    /// <summary>Once the track's parts are there.</summary>
    public void Initialise()
    {
        deviceSettings.DebugSettings_SoftFailOverride.AddListener(this, fireImmediately: false);
        SetupGameBehaviours();
        SetupInterface();
        InteractionUtils.VerboseInputLogging = deviceSettings.DebugSettings_VerboseInputLogging.Value;
        touches.Start();
        minimumFrameTime = featureScaling.MinimumFrameTime;
        _ = FlowListener;
    }

    public void StartGame()
    {
        SetState(GameControllerState.TutorialPopups);
        isReadyToTick = true;
    }

    protected override void OnDestroyed()
    {
        deviceSettings.DebugSettings_SoftFailOverride.RemoveListener(this);
        touches.Stop();
        // They lie on the game's canvas, which stays.
        foreach (var part in (Component[])[hud, accuracyFeedback, pauseConfirmation])
            if (part) part.Object.Destroy();
    }

    void SetupInterface()
    {
        hud.Setup();
        hud.OnPauseButtonPressed += OnPauseButtonPressed;
        hud.OnResumeButtonPressed += OnResumeButtonPressed;
        hud.OnRestartGame += OnRestartButtonPressed;
        hud.OnEndGame += OnEndNowButtonPressed;
        hud.OnExpired += DisableBeingAbleToStartGamePlay;
        hud.SongSecondsLeft = () => SongCompleteTime - SongTime;
        intro.OnQuit(() => OnEndNowButtonPressed(static () => { }));
        // It enters behind the loading screen, and is complete when that opens.
        if (intro.IsShown) intro.EnterScreen();
        failedSong.Setup();
        accuracyFeedback.Enter();
        accuracyFeedback.Setup();
    }

    void SetupGameBehaviours()
    {
        if (IsBeatmapping)
        {
            options.Set(new());
            return;
        }
        options.Set(new() { FailOnMiss = true, FailOnWrongTap = true });
        // No tutorials in tools that play songs by themselves.
        if (AppConfig.AppStartup == AppConfig.AppStartupType.Default) gameBehaviourController.SetupGameBehaviours();
    }

    public void PlayerPrefChanged(PlayerPrefKeyItem<SoftFailOverride> item) => SetupGameBehaviours();

    // States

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
            case GameControllerState.Failed: EnterFailState(); break;
            case GameControllerState.RewindForMiss: EnterRewindForMissState(); break;
            case GameControllerState.SongCompleteWaitingForResults: StartStateSongComplete(); break;
            case GameControllerState.Results: StartStateResults(); break;
        }
        eventBus.Fire(new GameControllerStateChangedEvent(newState, previous));
    }

    void StartStatePlaying(GameControllerState previous)
    {
        hasSongStarted = true;
        beatmapPlayer.SetPlaying(true);
        hud.ShowPauseButton = hud.ShowCentralHUD = true;
        if (previous == GameControllerState.WaitingForStart) hud.Show();
        hud.HudState = RhythmGameHUD.StateType.Playing;
        hud.EnableRestartButton = true;
        if (progress.IsAutoCompleting) coroutineRunner.StartCoroutine(ForceSongToEnd());
    }

    /// <summary>A tool that runs through songs mustn't get stuck in one.</summary>
    IEnumerator ForceSongToEnd()
    {
        yield return new WaitSeconds(LongestAutoCompletedSong);
        if (!this || CurrentState != GameControllerState.Playing) yield break;
        Logger.WarnCh("BeatMap", "Beatmap Failed To End: ", gameSetup.BeatMap?.idLabel);
        SetState(GameControllerState.Results);
    }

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

    void EndSong(SongResultType result)
    {
        songResultType = result;
        SetState(GameControllerState.Results);
    }

    void StartStateResults()
    {
        beatmapPlayer.SetPlaying(false);
        misses.HideMarkers();
        FlowListener.HandleGameOver(
            GetResult(), Retry, () => SetState(GameControllerState.CompleteTimeToQuit), () => SetState(GameControllerState.Retrying));
    }

    /// <summary>For whoever has covered all of it, and leaves: the finished song mustn't flash up again.</summary>
    public void HideStage()
    {
        rhythmGameAsset.IsStageVisible = false;
        hud.Hide();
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
        ScoreTypeCounts = gameScoring.ScoreTypeCounts,
        InteractionTypeCounts = gameScoring.InteractionTypeCounts,
        MaxStreak = gameScoring.MaxScoringStreak,
        MaxStreakMultiplier = gameScoring.MaxStreakMultiplier,
    };

    // Frames

    protected override void OnUpdate()
    {
        if (!isReadyToTick || !HasSong)
        {
            lastTickTime = Time.Unscaled;
            return;
        }
        if (Time.UnscaledDelta > StalledFrame) HandlePause();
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
        streak.Tick();
        var songTime = SongTime;
        beatLines.Tick(songTime);
        TickState(songTime);
        gameBehaviourController.Tick(new(CurrentState == GameControllerState.Playing ? deltaTime : 0, songTime));
        lastTickTime = Time.Unscaled;
    }

    void TickState(double songTime)
    {
        switch (CurrentState)
        {
            case GameControllerState.TutorialPopups or GameControllerState.SongIntro:
                TickIntro(songTime);
                break;
            case GameControllerState.WaitingForStart:
                trackView.Tick(songTime);
                intro.TickNotes(songTime);
                if (timeInState > LongestWaitForMusic) LeaveSilentSong();
                break;
            case GameControllerState.Playing:
                TickPlaying(songTime);
                break;
            case GameControllerState.Paused:
                notes.TickVisuals(songTime);
                break;
            case GameControllerState.WaitingForInputOnInteractions:
                TickTrack(songTime);
                if (!waitingSong.TryPlayOn()) break;
                SetState(GameControllerState.Playing);
                waitingSong.TouchNotes();
                break;
            case GameControllerState.Failed or GameControllerState.RewindForMiss:
                TickTrack(songTime);
                break;
            case GameControllerState.SongCompleteWaitingForResults:
                TickTrack(songTime);
                if (timeInState <= LongestWaitForMusic) break;
                Logger.WarnCh("Game", "Too much time passed when waiting for results so moving on manually");
                EndSong(SongResultType.TotallyComplete);
                break;
        }
    }

    void TickTrack(double songTime)
    {
        trackView.Tick(songTime);
        misses.TickMarkers(songTime);
        notes.TickVisuals(songTime);
    }

    void LeaveSilentSong()
    {
        Logger.WarnCh("Game", "The music didn't start: leaving the play");
        FlowListener.QuitGameImmediately();
        popup.Dispatch(ShowPopupWithButtonsEvent.Apology("play-failed-music"));
        isReadyToTick = false;
    }

    void TickPlaying(double songTime)
    {
        waitingSong.LookAhead(songTime);
        trackView.Tick(songTime);
        misses.TickMarkers(songTime);
        accuracyTarget.Tick(songTime);
        notes.TickLogic(songTime);
        notes.TickVisuals(songTime);
        intro.TickNotes(songTime);

        if (waitingSong.TryStop(songTime))
        {
            SetState(GameControllerState.WaitingForInputOnInteractions);
            return;
        }
        if (options.RewindOnMiss && misses.LeftScreen.Count > 0)
        {
            SetState(GameControllerState.RewindForMiss);
            return;
        }
        if (misses.AsksForAnotherSwipe)
        {
            accuracyFeedback.ShowMissedFeedback();
            foreach (var note in misses.ForIncompleteMovement) note.Reset();
            misses.Clear();
            return;
        }
        if (misses.EndsSong)
        {
            SetState(GameControllerState.Failed);
            return;
        }
        foreach (var note in misses.LeftScreen) note.InteractionHasSoftFailed(songTime);
        foreach (var note in misses.ForIncompleteMovement) note.InteractionHasSoftFailed(songTime);
        misses.Clear();
        if (CanCompleteSong && (outcomes.AreAllNotesComplete || songTime >= SongCompleteTime))
            SetState(GameControllerState.SongCompleteWaitingForResults);
    }

    void Post(AudioTrigger? trigger) => eventBus.Fire(new PostAudioTrigger(trigger));
}
