using static Kestrine.Play.Notes.RhythmGameTweakables;

namespace Kestrine.Play.Track;

/// <summary>
/// A part of the track or its surroundings. It is laid out again for each new track. It can be hidden or stopped together with other parts
/// of the same groups.
/// </summary>
public abstract class TrackPart : Component, IRhythmGameDataChangeListener, IRhythmGameTweakablesChangeListener
{
    [Inject] readonly RhythmGameDataChangeNotifier rhythmGameDataChangeNotifier = null!;
    [Inject] readonly RhythmGameTweakables rhythmGameTweakables = null!;

    /// <summary>The object that is shown or hidden. The part's own object stays active, so that it still receives changes.</summary>
    [Authored] SceneObject? visualRoot = null;

    /// <summary>The groups to which this part belongs. If one of these groups is switched off, this part is hidden or stopped.</summary>
    protected virtual Tweakable[] Groups { get; } = [Tweakable.Track];
    /// <summary>Whether the device is fast enough for this part. Otherwise, the part is always hidden and stopped.</summary>
    protected virtual bool IsAffordable => true;
    protected bool ProcessingEnabled { get; set; } = true;
    protected TrackSplineData? TrackSplineData { get; private set; }
    protected TrackSplineBeatmapData? TrackSplineBeatmapData { get; private set; }
    protected BeatmapInstance? BeatmapInstance { get; private set; }

    public bool TrackDataSet => TrackSplineData != null && TrackSplineBeatmapData != null;
    public bool BeatmapInstanceSet => BeatmapInstance != null;

    /// <summary>Lays out the part. Called for the first track and for every new one.</summary>
    protected abstract void Build(TrackSplineData track, TrackSplineBeatmapData lanes, BeatmapInstance beatmap);

    protected override void OnCreated()
    {
        rhythmGameTweakables.AddListener(this, notifyImmediately: true);
        // The listener is notified at once, since the track may already exist.
        rhythmGameDataChangeNotifier.AddChangeListener(this, notifyImmediately: true);
    }

    protected override void OnDestroyed()
    {
        rhythmGameTweakables.RemoveListener(this);
        rhythmGameDataChangeNotifier.RemoveChangeListener(this);
    }

    public void RhythmGameDataChanged(
        TrackSplineData? trackSplineData, TrackSplineBeatmapData? trackSplineBeatmapData, BeatmapInstance? beatmapInstance)
    {
        TrackSplineData = trackSplineData;
        TrackSplineBeatmapData = trackSplineBeatmapData;
        BeatmapInstance = beatmapInstance;
        if (trackSplineData != null && trackSplineBeatmapData != null && beatmapInstance != null)
            Build(trackSplineData, trackSplineBeatmapData, beatmapInstance);
    }

    public virtual void RhythmGameTweakablesChanged(RhythmGameTweakables tweakables)
    {
        ProcessingEnabled = IsAffordable && Array.TrueForAll(Groups, tweakables.IsTweakableProcessingEnabled);
        SetVisualsEnabled(IsAffordable && Array.TrueForAll(Groups, tweakables.IsTweakableVisualsEnabled));
    }

    public void SetVisualsEnabled(bool on)
    {
        if (visualRoot) visualRoot.Active = on;
    }
}
