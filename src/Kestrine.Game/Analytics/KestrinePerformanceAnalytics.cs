using Kestrine.Game.Developer;
using Kestrine.Online.Analytics;
using Stage = Kestrine.Game.Events.Performance_AppStateChangedEvent.Stage;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Game.Analytics;

/// <summary>Reports how long players wait for each part of the game, and how well their songs run.</summary>
public sealed class KestrinePerformanceAnalytics(
    IAnalytics analytics, KestrineAppAnalytics appAnalytics, BasicFpsRecorder fpsRecorder, MusicPlayerPlaybackTime musicTime,
    CpuFrequencyReader cpuFrequencyReader) : PerformanceAnalytics(analytics), IUpdatableBehaviour
{
    GameSetup? gameSetup;
    /// <summary>The id of the play that is reported. Copied from the setup, which gets a new id when the song is restarted.</summary>
    string playId = "";
    bool isRecordingFps, isRecordingCpu, startedStateBefore;
    string? currentAppStateTransitionId;
    int fpsStutterCountAtGameStart, audioStutterCountAtGameStart;

    /// <summary>The processor's highest clock rate while a play was loading, in kHz despite the name. 0 if it wasn't recorded.</summary>
    public int HighestMhz { get; private set; }
    /// <summary>The highest clock rate that the processor supports, in kHz despite the name. 0 if it wasn't recorded.</summary>
    public int HighestMaxMhz { get; private set; }
    public int FpsStutterCountSinceRhythmGameStart => fpsRecorder.StutterCount - fpsStutterCountAtGameStart;
    public int AudioStutterCountSinceRhythmGameStart => musicTime.DesyncedCount - audioStutterCountAtGameStart;

    [Inject]
    void Listen(IDiUpdater updater, Signal<Performance_AppStateChangedEvent> appState)
    {
        appState.Add(OnAppStateChanged);
        updater.AddUpdatable(this);
    }

    /// <summary>Measures the transitions between menus and plays. Each ends when the next one begins.</summary>
    void OnAppStateChanged(Performance_AppStateChangedEvent changed)
    {
        if (!startedStateBefore) AppStartupComplete();
        startedStateBefore = true;

        if (currentAppStateTransitionId is { } ended)
        {
            CompleteSceneTransition(ended);
            SendAppStartupEvent();
        }

        currentAppStateTransitionId = changed.CurrentStage switch
        {
            Stage.LoadingIntoSession => "session",
            Stage.LoadingIntoMainMenu => "mainMenu",
            Stage.LoadingIntoRhythmGame => "rhythmgame",
            Stage.LoadingIntoFTUESongSelect => "ftueSongSelect",
            _ => null,
        };
        if (currentAppStateTransitionId != null) StartSceneTransition();
    }

    public void StartRecordingGame(GameSetup setup)
    {
        if (!setup.TrackPerformanceAnalytics || !appAnalytics.Enabled) return;
        // Reports only how long the last scene changes took. The previous play's frame rate has been reported already.
        ReportTransitions();
        gameSetup = setup;
        playId = setup.PlayId;
        StartSession("");
        isRecordingFps = true;
        fpsStutterCountAtGameStart = fpsRecorder.StutterCount;
        audioStutterCountAtGameStart = musicTime.DesyncedCount;
    }

    public void EndRecordingGame()
    {
        if (gameSetup == null) return;
        isRecordingFps = false;
        EndSessionAndReport();
        gameSetup = null;
    }

    public void StartRecordingCpuFreq()
    {
        if (!CpuFrequencyReader.Supported || isRecordingCpu) return;
        isRecordingCpu = true;
        HighestMhz = 0;
        HighestMaxMhz = 0;
        UpdateCpuFreqRecord();
    }

    public void StopRecordingCpuFreq()
    {
        if (!isRecordingCpu) return;
        isRecordingCpu = false;
        Logger.InfoCh("Performance", $"Stopped recording cpu usage. {HighestMhz:N0} / {HighestMaxMhz:N0} Mhz");
    }

    public void Update()
    {
        if (isRecordingFps) Tick();
        if (isRecordingCpu) UpdateCpuFreqRecord();
    }

    void UpdateCpuFreqRecord()
    {
        var current = cpuFrequencyReader.ReadWithSecondCache();
        var most = cpuFrequencyReader.GetMaxHzWithSecondCache();
        if (current < 1 || current >= most) return;
        HighestMhz = Math.Max(HighestMhz, current);
        HighestMaxMhz = Math.Max(HighestMaxMhz, most);
    }

    /// <summary>Adds which play the report is about, and how well it ran.</summary>
    protected override void AddCommonParameters(AnalyticsEventDynamicTO report)
    {
        if (gameSetup == null) return;
        report.Add(PlayId, playId).Add(BeatmapId, (long)(gameSetup.BeatMap?.id ?? 0))
            .Add(Stutter_Fps_Total, FpsStutterCountSinceRhythmGameStart)
            .Add(Stutter_Audio_Total, AudioStutterCountSinceRhythmGameStart);
        if (HighestMaxMhz > 0) report.Add(Cpu_Mhz_Capability, HighestMaxMhz);
        if (HighestMhz > 0) report.Add(Cpu_Mhz_Usage, HighestMhz);
    }
}
