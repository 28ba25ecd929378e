using System.Collections;

namespace Kestrine.Play.Flow;

/// <summary>Opens another beatmap on the track of the current play.</summary>
public readonly record struct ChangeBeatmap_Event(BeatmapTemplate BeatmapTemplate, BeatmapOverrideTemplate? BeatmapOverrideTemplate = null);

/// <summary>
/// Replaces the chart and the song of the current play. The new notes are created when the game controller next rebuilds them.
/// </summary>
public sealed class ChangeBeatmap_Command : SignalCommand<ChangeBeatmap_Event>
{
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly BeatmapInstance beatmapInstance = null!;
    [Inject] readonly BeatmapPlayer beatmapPlayer = null!;
    [Inject] readonly MusicPlayer musicPlayer = null!;
    [Inject] readonly TrackSplineData trackSplineData = null!;
    [Inject] readonly TrackSplineBeatmapData trackSplineBeatmapData = null!;
    [Inject] readonly Signal<RhythmGameDataChange_Event> dataChange = null!;

    public override void Execute(ChangeBeatmap_Event evt) => coroutineRunner.StartCoroutine(ChangeBeatmap(evt));

    IEnumerator ChangeBeatmap(ChangeBeatmap_Event evt)
    {
        yield return RhythmGameShared.LoadAndSetupBeatmap(
            beatmapInstance, beatmapPlayer, evt.BeatmapTemplate, evt.BeatmapOverrideTemplate, musicPlayer, beatmapInstanceSetup: null);
        trackSplineBeatmapData.PopulateTrackSplineBeatmapData(trackSplineData, beatmapInstance);
        dataChange.Dispatch(new(trackSplineData, trackSplineBeatmapData, beatmapInstance));
    }
}
