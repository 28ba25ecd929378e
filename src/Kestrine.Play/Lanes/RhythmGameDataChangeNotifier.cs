namespace Kestrine.Play.Lanes;

/// <summary>There is a new track, or another beatmap on it.</summary>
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

    /// <summary>A listener that comes before there is a track gets nulls.</summary>
    protected override void NotifyListener(IRhythmGameDataChangeListener listener, bool immediateNotification) =>
        listener.RhythmGameDataChanged(last.TrackSplineData, last.TrackSplineBeatmapData, last.BeatmapInstance);
}
