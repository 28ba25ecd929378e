using System.Globalization;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Play.Flow;

/// <summary>Reports when a play begins and ends, so that the game's performance can be recorded for each play.</summary>
public sealed class RhythmGamePerformanceTracker : IDiDestroyedHandler
{
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject] readonly KestrinePerformanceAnalytics performanceAnalytics = null!;
    [Inject] readonly KestrinePerformanceTesting performanceTesting = null!;
    [Inject] readonly IMorvicPlayerData playerData = null!;
    /// <summary>Null if there is no server.</summary>
    [Inject(Optional = true)] readonly KestrineSessionAnalytics? sessionAnalytics = null;

    /// <summary>Null until the song begins.</summary>
    Dictionary<string, string>? customEventData;
    /// <summary>Whether recording has ended. It isn't started again if the play continues after a fail.</summary>
    bool endedRecording;

    [Inject]
    void Listen()
    {
        eventBus.AddListener<GameControllerStateChangedEvent>(OnGameControllerStateChangedEvent);
        // The processor's frequency is recorded from now until the song's intro.
        performanceAnalytics.StartRecordingCpuFreq();
    }

    public void OnDiDestroyed()
    {
        EndRecording();
        eventBus.RemoveListener<GameControllerStateChangedEvent>(OnGameControllerStateChangedEvent);
    }

    void OnGameControllerStateChangedEvent(GameControllerStateChangedEvent changed)
    {
        switch (changed.NewState)
        {
            case GameControllerState.TutorialPopups when customEventData != null:
                // Another try counts as a new play.
                EndRecording();
                customEventData = null;
                endedRecording = false;
                break;
            case GameControllerState.SongIntro:
                performanceAnalytics.StopRecordingCpuFreq();
                break;
            case GameControllerState.Playing when customEventData == null:
                performanceAnalytics.StartRecordingGame(gameSetup);
                sessionAnalytics?.FlushAnalytics();
                performanceTesting.StartRecordingGame(gameSetup, customEventData = []);
                break;
            case GameControllerState.Results or GameControllerState.Failed when customEventData != null:
                EndRecording();
                break;
        }
    }

    void EndRecording()
    {
        performanceAnalytics.StopRecordingCpuFreq();
        if (endedRecording || customEventData == null) return;
        endedRecording = true;
        customEventData[Stutter_Fps_Total] = Text(performanceAnalytics.FpsStutterCountSinceRhythmGameStart);
        customEventData[Stutter_Audio_Total] = Text(performanceAnalytics.AudioStutterCountSinceRhythmGameStart);
        customEventData[Cpu_Mhz_Capability] = Text(performanceAnalytics.HighestMaxMhz);
        customEventData[Cpu_Mhz_Usage] = Text(performanceAnalytics.HighestMhz);
        customEventData["clide"] = playerData.Clide;
        performanceAnalytics.EndRecordingGame();
        performanceTesting.EndRecordingGame(customEventData);
    }

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);
}
