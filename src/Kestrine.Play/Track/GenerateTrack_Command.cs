namespace Kestrine.Play.Track;

/// <summary>Requests a new track, which is laid out by the given creator.</summary>
public readonly record struct GenerateTrack_Event(ITrackCreator TrackCreator, BeatmapInstance BeatmapInstance);

/// <summary>Creates the play's track with the lanes for the beatmap, and notifies everything that is placed on the track.</summary>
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
