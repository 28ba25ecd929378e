namespace Kestrine.Play.Track;

/// <summary>The play needs a track, laid out by this creator.</summary>
public readonly record struct GenerateTrack_Event(ITrackCreator TrackCreator, BeatmapInstance BeatmapInstance);

/// <summary>Lays out the play's track with the beatmap's lanes on it, and notifies everything that is placed on it.</summary>
public sealed class GenerateTrack_Command : SignalCommand<GenerateTrack_Event>
{
    [Inject] readonly TrackSplineData trackSplineData = null!;
    [Inject] readonly TrackSplineBeatmapData trackSplineBeatmapData = null!;
    [Inject] readonly Signal<RhythmGameDataChange_Event> dataChange = null!;

    public override void Execute(GenerateTrack_Event evt)
    {
        evt.TrackCreator.PopulateTrackSplineData(trackSplineData);
        trackSplineBeatmapData.PopulateTrackSplineBeatmapData(trackSplineData, evt.BeatmapInstance);
        dataChange.Dispatch(new(trackSplineData, trackSplineBeatmapData, evt.BeatmapInstance));
    }
}
