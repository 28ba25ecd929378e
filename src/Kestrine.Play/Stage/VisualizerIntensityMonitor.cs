using System.Globalization;
using Kestrine.Game.Developer;

namespace Kestrine.Play.Stage;

/// <summary>
/// Measures how much of the screen is covered by impacts, and reports songs that trigger too many at once. This helps chart authors.
/// </summary>
public sealed class VisualizerIntensityMonitor : ILateUpdatableBehaviour, IDiDestroyedHandler
{
    const int OrangeIntensity = 15, RedIntensity = 50;
    /// <summary>
    /// The largest area that is counted for a renderer, in square units. If a renderer is larger, the rest of its area lies outside the
    /// screen.
    /// </summary>
    const float LargestArea = 44.444447f;
    const float CostOfEachRenderer = 2;
    /// <summary>The highest measured intensity stays on the screen for this many seconds, so that it can be read.</summary>
    const double PeakShows = 1;

    readonly EventBus eventBus;
    readonly IDiLateUpdater lateUpdater;
    readonly MusicPlayerPlaybackTime musicPlayerPlaybackTime;
    readonly GameSetup gameSetup;
    readonly PerformanceMonitor performanceMonitor;
    readonly PlayerPrefKeyItem<bool> alwaysShow;
    readonly List<VisualizerAction> monitoringVisualizers = [];
    readonly List<Renderer> tempRenderers = new(16);
    float highestPeakIntensityMusicTime;
    int peakIntensity;
    double peakIntensityExpTime;

    public VisualizerIntensityMonitor(
        EventBus eventBus, IDiLateUpdater lateUpdater, IDiDestroyer destroyer, MusicPlayerPlaybackTime musicPlayerPlaybackTime,
        GameSetup gameSetup, PerformanceMonitor performanceMonitor, DeviceSettings deviceSettings)
    {
        this.eventBus = eventBus;
        this.lateUpdater = lateUpdater;
        this.musicPlayerPlaybackTime = musicPlayerPlaybackTime;
        this.gameSetup = gameSetup;
        this.performanceMonitor = performanceMonitor;
        alwaysShow = deviceSettings.Developer.DebugSettings_AlwaysShowDovuVediIntensity;
        lateUpdater.AddLateUpdatable(this);
        destroyer.AddDestroyable(this);
        eventBus.AddListener<GameControllerStateChangedEvent>(OnStateChanged);
    }

    public int HighestPeakIntensity { get; private set; }

    public void OnDiDestroyed()
    {
        lateUpdater.RemoveLateUpdatable(this);
        eventBus.RemoveListener<GameControllerStateChangedEvent>(OnStateChanged);
    }

    public void StartMonitoring(VisualizerAction action) => monitoringVisualizers.Add(action);
    public void StopMonitoring(VisualizerAction action) => monitoringVisualizers.Remove(action);

    public void LateUpdate()
    {
        tempRenderers.Clear();
        foreach (var action in monitoringVisualizers) action.Object.GetAllInChildren(tempRenderers);
        float sum = 0;
        foreach (var renderer in tempRenderers)
        {
            var size = renderer.WorldBounds.Size;
            sum += Math.Min(size.X * size.Y, LargestArea) + CostOfEachRenderer;
        }

        var intensity = (int)MathF.Round(sum / 100);
        if (intensity > HighestPeakIntensity)
        {
            HighestPeakIntensity = intensity;
            highestPeakIntensityMusicTime = musicPlayerPlaybackTime.MusicSystemPlaybackTimeSeconds;
        }

        if (intensity > peakIntensity)
        {
            peakIntensity = intensity;
            peakIntensityExpTime = Time.Now + PeakShows;
        }
        else if (Time.Now < peakIntensityExpTime) intensity = peakIntensity;
        else peakIntensity = 0;

        Show(intensity);
    }

    void Show(int intensity)
    {
        if (intensity < (alwaysShow.Value ? 1 : OrangeIntensity) || performanceMonitor.TryGetCustomTextWriter() is not { } line) return;
        if (line.Length > 0) line.Write(", ");
        var color = intensity switch { < OrangeIntensity => "green", < RedIntensity => "orange", _ => "red" };
        line.Write("<color=\"").Write(color).Write("\">intensity ").WriteRaw(intensity).Write("</color>");
    }

    void OnStateChanged(GameControllerStateChangedEvent change)
    {
        if (change.NewState != GameControllerState.Results || HighestPeakIntensity < RedIntensity) return;
        // This is logged as a warning, since an error would end the chart author's session.
        Logger.WarnWithCode(null, ErrorCodes.DovuvediIntensity, "Dovuvedi intensity report was", HighestPeakIntensity, "at music time",
            highestPeakIntensityMusicTime.ToString("0.0", CultureInfo.InvariantCulture), "seconds in",
            gameSetup.BeatMap?.idLabel + ". Recommended max intensity is", RedIntensity);
    }
}
