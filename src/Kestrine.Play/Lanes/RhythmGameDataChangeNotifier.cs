namespace Kestrine.Play.Lanes;

/// <summary>Reports that a new track or another beatmap is used.</summary>
public readonly record struct RhythmGameDataChange_Event(
    TrackSplineData TrackSplineData, TrackSplineBeatmapData TrackSplineBeatmapData, BeatmapInstance BeatmapInstance);

public interface IRhythmGameDataChangeListener
{
    void RhythmGameDataChanged(
        TrackSplineData? trackSplineData, TrackSplineBeatmapData? trackSplineBeatmapData, BeatmapInstance? beatmapInstance);
}

public sealed class RhythmGameDataChangeNotifier : ChangeNotifier<IRhythmGameDataChangeListener, RhythmGameDataChange_Event>
{
    RhythmGameDataChange_Event last;

    protected override void OnChangedEvent(RhythmGameDataChange_Event evt)
    {
        last = evt;
        NotifyAllListeners();
    }

    /// <summary>Calls the listener with the latest data. All values are null until the track exists.</summary>
    protected override void NotifyListener(IRhythmGameDataChangeListener listener, bool immediateNotification) =>
        listener.RhythmGameDataChanged(last.TrackSplineData, last.TrackSplineBeatmapData, last.BeatmapInstance);
}
