/*
 * Lays out the track from what a camera sees. The layout turns screen positions into a top and a
 * bottom corner, which become a spline with two points, with progress 0 at the top and 1 at the
 * bottom. The results are written into the TrackSplineData that the caller passes, and
 * GenerateTrack_Command then passes it on to the lanes and the listeners.
 */
namespace Kestrine.Play.Track;

/// <summary>Creates the track that all plays have. It is flat and straight, but a shader bends its far end down.</summary>
public sealed class BendyTrackCreator(RhythmGameAsset rhythmGameAsset) : ITrackCreator
{
    /// <summary>
    /// Progress falls towards the far end, so the fade and the bend start at the higher value and
    /// end at the lower one.
    /// </summary>
    public const float FadeStartProgress = 0.196f;
    public const float FadeEndProgress = 0.027f;
    public const float BendStartProgress = 0.25f;
    public const float BendEndProgress = 0;
    const float PerfectFraction = 0.28f;

    static readonly TrackScreenLayout layout = new(
        ScreenHeightPercentageAtStart: 0.83f, ScreenWidthPercentageAtStart: 0.7f, ScreenHeightPercentageOfEndPoint: 0.106f,
        ScreenWidthPercentageOfEndPoint: 0.95f);

    public float InteractionVisualAreaHeightToWidthRatio => 1.2f;
    public TrackGenerationTimingType TimingType => TrackGenerationTimingType.TimeForTravel;
    public float TimeForInteractionToTravelFromVisibleToPerfect => 2;
    public float NumberOfBeatsBetweenVisibleAndPerfect => 0;
    public float SpeedOfMovement => 0;

    public void PopulateTrackSplineData(TrackSplineData trackSplineData) => PopulateTrackSplineData(trackSplineData, null);

    /// <param name="camera">The camera that shows the track. If it is null, the play's own camera is used.</param>
    public void PopulateTrackSplineData(TrackSplineData trackSplineData, Camera? camera)
    {
        var corners = layout.Unproject(camera ? camera : rhythmGameAsset.InteractionCamera);
        trackSplineData.Spline = new TrackSpline().AddPoints([corners.Top, corners.Bottom]);
        var length = new Vector2(corners.Top.Y - corners.Bottom.Y, corners.Top.Z - corners.Bottom.Z).Length();
        // The perfect bar lies 28% of the corners' distance before the spline's near end. If the
        // spline is as long as that distance, the progress is 1 - 0.28 = 0.72.
        trackSplineData.SplineProgressOfPerfect = 1 - length * PerfectFraction / trackSplineData.Spline.TotalLength;
        trackSplineData.SplineProgressOfVisibleStart = 0;
        trackSplineData.SplineProgressOfVisibleEnd = 1;
        trackSplineData.FullTrackWidth = corners.Width;
        trackSplineData.SplineProgressOfFadeStart = FadeStartProgress;
        trackSplineData.SplineProgressOfFadeEnd = FadeEndProgress;
        trackSplineData.SplineProgressOfBendStart = BendStartProgress;
        trackSplineData.SplineProgressOfBendEnd = BendEndProgress;
        trackSplineData.TrackCreator = this;
    }
}
