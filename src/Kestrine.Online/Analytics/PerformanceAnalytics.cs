using System.Diagnostics;

namespace Kestrine.Online.Analytics;

/// <summary>Provides the duration of a frame.</summary>
public interface IDeltaTimeProvider
{
    float GetUnscaledDeltaTime();
}

/// <summary>Provides the last frame's duration, but at least the screen's refresh interval, and at most a third of a second.</summary>
public sealed class DefaultDeltaTimeProvider : IDeltaTimeProvider
{
    const float UsualRefreshRate = 60, LongestFrame = 1 / 3f;

    /// <summary>The screen's refresh rate, or the usual one if it is unknown.</summary>
    static float RefreshRate => Engine.Platform.RefreshRate is > 0 and var rate ? rate : UsualRefreshRate;

    public float GetUnscaledDeltaTime() => Math.Clamp(Time.UnscaledDelta, 1 / RefreshRate, LongestFrame);
}

/// <summary>
/// Measures and reports the game's performance on a device: the startup time, the duration of scene transitions, and the frame rate of a
/// session. The derived class decides when to measure, and adds parameters of its own.
/// </summary>
public abstract class PerformanceAnalytics(IAnalytics analytics)
{
    /// <summary>The number of transitions that count towards the average. The first one is reported separately.</summary>
    const int NumTranstionSamples = 2;

    protected sealed class SceneTransitionSample(string name)
    {
        public string Name => name;
        /// <summary>In seconds.</summary>
        public float FirstDuration;
        /// <summary>The highest memory use before and after the transition, in megabytes.</summary>
        public long StartingMemory, EndingMemory;
        public int SamplesCount;
        public float TotalDuration;
        public bool HaveReportedFirstTime, HaveReportedAverage;
    }

    readonly AnalyticRecordingBucket frameRateRecording = new([10, 15, 20, 22, 24, 26, 28, 30, 32, 35, 40, 50, 58], "", "fps");
    /// <summary>The measured transitions, in the order in which they first happened.</summary>
    readonly List<SceneTransitionSample> sceneTransitionSamples = [];
    readonly Stopwatch sceneTransition = new();
    IDeltaTimeProvider deltaTimeProvider = new DefaultDeltaTimeProvider();
    string currentSessionName = "";
    float appStartupTime;
    bool haveReportedStartupTime;
    long sceneTransitionStartMemory, initialMemory;
    /// <summary>In percent and degrees; 0 if unknown.</summary>
    float initialBatteryLevel, initialTemperature;

    /// <summary>In megabytes.</summary>
    static long ReservedMemory => Environment.WorkingSet / (1 << 20);

    public void SetDeltaTimeProvider(IDeltaTimeProvider provider) => deltaTimeProvider = provider;

    /// <summary>Records the startup time. To be called as soon as the player can do something.</summary>
    public void AppStartupComplete() => appStartupTime = (float)(DateTime.Now - Process.GetCurrentProcess().StartTime).TotalSeconds;

    /// <summary>Reports the startup time. Only the first call has an effect.</summary>
    public void SendAppStartupEvent()
    {
        if (haveReportedStartupTime) return;
        haveReportedStartupTime = true;
        var report = CreateEvent("performance.startup");
        AddCommonParameters(report);
        analytics.TrackEvent(report.Add("startup_duration", appStartupTime));
    }

    /// <summary>Starts timing a scene transition. Only one is timed at a time.</summary>
    public void StartSceneTransition()
    {
        sceneTransition.Restart();
        sceneTransitionStartMemory = ReservedMemory;
    }

    public void CompleteSceneTransition(string transitionId)
    {
        var sample = sceneTransitionSamples.Find(known => known.Name == transitionId);
        if (sample == null)
        {
            sample = new(transitionId);
            sceneTransitionSamples.Add(sample);
        }
        if (sample.SamplesCount == NumTranstionSamples) return;

        sample.StartingMemory = Math.Max(sample.StartingMemory, sceneTransitionStartMemory);
        sample.EndingMemory = Math.Max(sample.EndingMemory, ReservedMemory);

        var duration = (float)sceneTransition.Elapsed.TotalSeconds;
        if (sample.FirstDuration == 0) sample.FirstDuration = duration;
        else
        {
            sample.SamplesCount++;
            sample.TotalDuration += duration;
        }
    }

    /// <summary>Begins a session, and clears earlier measurements.</summary>
    public virtual void StartSession(string sessionName)
    {
        currentSessionName = sessionName;
        frameRateRecording.Reset();
        sceneTransitionSamples.Clear();
        initialMemory = ReservedMemory;
        GetDeviceSensorReadings(out initialBatteryLevel, out initialTemperature);
    }

    /// <summary>Records the frame rate. To be called once in each frame that is measured.</summary>
    public void Tick() => frameRateRecording.Record(1 / deltaTimeProvider.GetUnscaledDeltaTime());

    public float GetCurrentAvgFps() => frameRateRecording.GetCurrentAverage();

    public void EndSessionAndReport()
    {
        ReportTransitions();
        SendGamePlayPerformance();
    }

    /// <summary>Reports the transitions that haven't been reported yet.</summary>
    public void ReportTransitions() => sceneTransitionSamples.ForEach(SendLoadingPerformance);

    protected virtual void SendLoadingPerformance(SceneTransitionSample sample)
    {
        if (!sample.HaveReportedFirstTime)
        {
            sample.HaveReportedFirstTime = true;
            Send("loading_transition_first_duration", sample.FirstDuration);
        }
        if (sample.SamplesCount > 1 && !sample.HaveReportedAverage)
        {
            sample.HaveReportedAverage = true;
            Send("loading_transition_average_duration", sample.TotalDuration / sample.SamplesCount);
        }

        void Send(string name, float duration)
        {
            var report = CreateEvent("performance.loading").Add("loading_transition_id", sample.Name).Add(name, duration)
                .Add("min_memory_usage", sample.StartingMemory).Add("max_memory_usage", sample.EndingMemory);
            AddGameSpecificLoadingPerformanceParameters(report);
            AddCommonParameters(report);
            analytics.TrackEvent(report);
        }
    }

    protected virtual void SendGamePlayPerformance()
    {
        var report = CreateEvent("performance.gameplay");
        if (currentSessionName.Length > 0) report.Add("performance_sample_id", currentSessionName);
        frameRateRecording.AddAnalyticParameters(report);
        GetDeviceSensorReadings(out var battery, out var temperature);
        if (initialBatteryLevel > 0 && battery > 0) report.Add("initial_battery", initialBatteryLevel).Add("final_battery", battery);
        if (initialTemperature > 0 && temperature > 0)
            report.Add("initial_temperature", initialTemperature).Add("final_temperature", temperature);
        report.Add("min_memory_usage", (float)initialMemory).Add("max_memory_usage", ReservedMemory);
        AddGameSpecificGamePlayPerformanceParameters(report);
        AddCommonParameters(report);
        analytics.TrackEvent(report);
    }

    protected virtual void AddGameSpecificLoadingPerformanceParameters(AnalyticsEventDynamicTO report) { }
    protected virtual void AddGameSpecificGamePlayPerformanceParameters(AnalyticsEventDynamicTO report) { }
    protected abstract void AddCommonParameters(AnalyticsEventDynamicTO report);

    /// <summary>In percent and degrees; 0 if unknown, and on systems other than Android.</summary>
    public static void GetDeviceSensorReadings(out float batteryLevel, out float temperature) =>
        (batteryLevel, temperature) = AndroidBattery.Read();

    AnalyticsEventDynamicTO CreateEvent(string name) => analytics.GetPooledEvent<AnalyticsEventDynamicTO>(name);
}
