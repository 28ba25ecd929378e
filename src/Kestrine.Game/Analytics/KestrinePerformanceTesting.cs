using System.Globalization;
using Quillon.Hosting.Performance;
using Quillon.Hosting.Performance.Recorders;
using Quillon.Hosting.Performance.Writers;

namespace Kestrine.Game.Analytics;

/// <summary>Reports loading times, and the frame rate of plays, from the devices that the configuration selects.</summary>
public sealed class KestrinePerformanceTesting(AppContextFeatureFlags deviceInfo, DeviceSettings deviceSettings, Scaling scaling)
{
    Dictionary<string, string>? runnerData;
    IRunner? runner;
    string? recordingGameEvent;

    static Model.App.Config Settings => Config.GameConfig.Config;
    bool SendPerformanceTimings => deviceInfo.MatchesAnyFilter(Settings.sendLoadTimeTesting);
    bool SendGameplayPerformanceTesting => deviceInfo.MatchesAnyFilter(Settings.sendGameplayPerformanceTesting);

    public void StartLoad(string id)
    {
        if (SendPerformanceTimings) GetRunner().StartTimer(id);
    }

    public void EndLoad(string id)
    {
        if (SendPerformanceTimings) GetRunner().StopTimer(id);
    }

    public void FlushTimers()
    {
        if (SendPerformanceTimings) Write();
    }

    public void AppLoadComplete() => deviceSettings.Developer.Debug_AppLoadCount.Value++;

    /// <param name="customEventData">Further data for the report. More can be added until the recording ends.</param>
    public void StartRecordingGame(GameSetup setup, Dictionary<string, string> customEventData)
    {
        EndRecordingGame(customEventData);
        if (!SendGameplayPerformanceTesting || setup.BeatMap is not { } beatmap) return;
        recordingGameEvent = string.Create(CultureInfo.InvariantCulture, $"Song-{beatmap.id}_{beatmap.idLabel}");
        GetRunner().StartEvent(recordingGameEvent, customEventData);
    }

    public void EndRecordingGame(Dictionary<string, string> customEventData)
    {
        if (recordingGameEvent is not { } ended) return;
        GetRunner().StopEvent(ended, customEventData);
        recordingGameEvent = null;
        Write();
    }

    void Write()
    {
        if (runner == null) return;
        runnerData!["lod"] = scaling.ScalingLevelId;
        runner.WriteAsync();
    }

    IRunner GetRunner()
    {
        if (runner != null) return runner;
        runnerData = new()
        {
            ["version"] = AppConfig.AppVersion,
            ["build"] = AppConfig.AppVersion[(AppConfig.AppVersion.LastIndexOf('.') + 1)..],
            ["buildName"] = "Lumora",
            ["game"] = "kestrine",
            ["deviceMemory"] = Text(Engine.Platform.Facts.MemoryMegabytes),
            ["environment"] = AppConfig.EndPointName,
            ["debug"] = DeveloperRun.IsOn.ToString(),
            ["fullRelease"] = (!DeveloperRun.IsOn).ToString(),
            ["targetFrameRate"] = Text(Time.TargetFrameRate),
            ["appLoadCount"] = Text(deviceSettings.Developer.Debug_AppLoadCount.Value),
        };
        runner = RunnerComponent.Create(runnerData, dontDestroyOnLoad: true);
        runner.Add(new FrameRateRecorder(), new FrameRateElasticWriter(null, -1, outputAllFrames: false));
        runner.AddTimer(new TimersElasticWriter(null, -1));
        runner.AddCounter(new CounterElasticWriter(null, -1));
        return runner;

        static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);
    }
}
