/*
 * Connects a play to the bendy track view. The base class calls Build for each complete set of
 * track data, which hands the skin, the deluxe mode and the song's glow colour to the view.
 * GetTouchOnTrack depends on the collider mesh that this fills: it casts a ray from the
 * interaction camera and turns the hit into a progress and a signed offset from the spline.
 */
namespace Kestrine.Play.Track;

/// <summary>The track of a play. It also finds the point of the track that a finger touches.</summary>
public sealed class TrackViewBendyRhythmGame : TrackPart, ITrackTouchCaster
{
    [Inject] readonly RhythmGameTrackSkinProvider trackSkinProvider = null!;
    [Inject] readonly RhythmGameAsset rhythmGameAsset = null!;
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject] readonly GameInteractionData gameInteractionData = null!;

    [Authored] TrackViewBendy bendySkin = null!;
    [Authored] StageLights? lights = null;

    public TrackControllerViewLanesFeedback? LanesFeedback => bendySkin.GetLanesFeedback();

    protected override void Build(TrackSplineData track, TrackSplineBeatmapData lanes, BeatmapInstance beatmap) =>
        bendySkin.Populate(new(trackSkinProvider.Skin, gameInteractionData.IsDeluxeMode, gameSetup.BeatMap?.Song.GetTrackGlowColor()
            ?? Color.White, track, lanes));

    public void Tick(double songTime)
    {
        if (!ProcessingEnabled) return;
        bendySkin.Tick(songTime);
        if (lights) lights.Tick(songTime);
    }

    public TrackTouchResults GetTouchOnTrack(Vector3 screenPosition)
    {
        var ray = rhythmGameAsset.InteractionCamera.ScreenToRay(new(screenPosition.X, screenPosition.Y));
        // Without a track or a hit, only the screen position is set in the result.
        if (TrackSplineData == null || !bendySkin.TrackCollider.IsHitBy(ray, out var distance, out var normal))
            return new() { ScreenPosition = screenPosition };
        var hit = ray.At(distance);
        var progress = TrackSplineData.Spline.GetClosestProgressToPosition(hit);
        var point = TrackSplineData.CalculatePositionAndOrientOnSpline(progress);
        var offset = (hit - point.position).Length();
        // The length has no sign, so world X decides the side: a hit at X -0.5 beside a point at X
        // 1, otherwise level, gives -1.5.
        return new(screenPosition, hit, normal, true, progress, point, hit.X < point.position.X ? -offset : offset);
    }
}
