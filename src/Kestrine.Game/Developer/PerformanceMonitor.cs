namespace Kestrine.Game.Developer;

/// <summary>
/// Shows the frame rate on request. For developers, it also appears when the game runs slowly, or a class has written a message to it.
/// </summary>
public sealed class PerformanceMonitor : IUpdatableBehaviour
{
    const float LowFps = 25;
    /// <summary>The monitor doesn't appear by itself in the first seconds, while the game is still starting.</summary>
    const double ShowAfter = 2;
    /// <summary>Seconds for which the monitor stays visible after a stutter, and after a low frame rate.</summary>
    const double StutterShows = 2, LowFpsShows = 1;
    /// <summary>In kHz. A processor with at least this clock rate never counts as throttled.</summary>
    const int SlowProcessor = 1_800_000;
    /// <summary>A processor counts as throttled, mostly by heat, below this share of its highest clock rate.</summary>
    const float HeldBack = 0.4f;

    readonly VantorFactory factory;
    readonly GameCanvas gameCanvas;
    readonly IDiUpdater updater;
    readonly BasicFpsRecorder fpsRecorder;
    readonly CpuFrequencyReader cpuFrequency;
    readonly CharArray customTextQueue = new();
    PerformanceMonitorUI? monitorUi;
    double autoShowTillTime;
    bool created;

    public PerformanceMonitor(VantorFactory factory, GameCanvas gameCanvas, IDiUpdater updater, BasicFpsRecorder fpsRecorder,
        CpuFrequencyReader cpuFrequency, DeviceSettings deviceSettings)
    {
        this.factory = factory;
        this.gameCanvas = gameCanvas;
        this.updater = updater;
        this.fpsRecorder = fpsRecorder;
        this.cpuFrequency = cpuFrequency;
        var settings = deviceSettings.Developer;
        EnableAutoShow(settings.DebugSettings_AlwaysShowDovuVediIntensity.Value
            || DeveloperRun.IsOn && settings.AutoShowFpsEnabled.Value && !settings.DebugSettings_BeatmapDeviceRecord.Value);
    }

    public bool Showing { get; private set; }
    public bool AutoShowEnabled { get; private set; }
    public bool ShowProcessorFreq { get; private set; }

    /// <summary>Sets whether the monitor appears and disappears by itself.</summary>
    public void EnableAutoShow(bool enable)
    {
        if (enable == AutoShowEnabled) return;
        AutoShowEnabled = enable;
        if (enable) updater.AddUpdatable(this);
        else updater.RemoveUpdatable(this);
    }

    /// <summary>
    /// Returns a buffer to which callers append messages. Each is shown for one frame. Null if the monitor doesn't appear by itself.
    /// </summary>
    public CharArray? TryGetCustomTextWriter() => AutoShowEnabled ? customTextQueue : null;

    public void Show()
    {
        EnableAutoShow(false);
        ShowInternal();
    }

    public void Hide()
    {
        EnableAutoShow(false);
        HideInternal();
    }

    public void Toggle()
    {
        if (Showing) Hide();
        else Show();
    }

    public void EnableShowProcessorFreq(bool enable)
    {
        ShowProcessorFreq = enable;
        if (monitorUi) monitorUi.ShowProcessorFreq(enable);
    }

    public void Update()
    {
        var now = Time.Unscaled;
        WriteProcessor();
        var shows = true;
        if (fpsRecorder.LastStutteredTime > now - StutterShows) autoShowTillTime = fpsRecorder.LastStutteredTime + StutterShows;
        else if (fpsRecorder.Fps is > 0 and < LowFps) autoShowTillTime = now + LowFpsShows;
        else shows = false;
        if (monitorUi)
        {
            monitorUi.UpdateCustomText(customTextQueue);
            shows |= customTextQueue.Length > 0;
        }
        customTextQueue.Length = 0;
        if (shows && now > ShowAfter) ShowInternal();
        else if (Showing && now > autoShowTillTime) HideInternal();
    }

    void WriteProcessor()
    {
        var current = cpuFrequency.ReadWithSecondCache();
        if (current is < 1 or >= SlowProcessor) return;
        var most = cpuFrequency.GetMaxHzWithSecondCache();
        if (most > 0 && current / (float)most < HeldBack)
            customTextQueue.Write("CPU ").WriteRaw(current / 1024).Write('/').WriteRaw(most / 1024).Write("Mhz");
    }

    void ShowInternal()
    {
        if (Showing) return;
        Showing = true;
        if (monitorUi) monitorUi.Show(true);
        if (created) return;
        created = true;
        factory.InstantiateUIScreen<PerformanceMonitorUI>(Config.GameConfig.UIConfig.Screens.PerfMon, gameCanvas.TutorialLayer, arrived =>
        {
            monitorUi = arrived;
            if (!arrived) return;
            arrived.Show(Showing);
            arrived.ShowProcessorFreq(ShowProcessorFreq);
        });
    }

    public void HideInternal()
    {
        if (!Showing) return;
        Showing = false;
        if (!monitorUi) return;
        customTextQueue.Length = 0;
        monitorUi.UpdateCustomText(customTextQueue);
        monitorUi.Show(false);
    }
}
