/*
 * Checks the geometry under the notes: how a spline turns progress into points and back, how the
 * track is sampled and sits on the screen, and how loaded notes get lanes and tile sizes. The
 * spline tests build their own points, while the lane and tile tests must load a chart first.
 */
namespace Kestrine.Play.Tests.Lanes;

public sealed class TrackTests : PlayTest
{
    static readonly TrackSpline straight = new TrackSpline().AddPoints([default, new(0, 0, 10)]);

    /// <summary>
    /// Progress outside 0 to 1 is extended along the line, not clamped: 1.2 gives z = 12 on a track
    /// of length 10. The exact index is -1 unless the progress falls on a point.
    /// </summary>
    [Theory]
    [InlineData(0.5f, 5, 0, -1)]
    [InlineData(0, 0, 0, 0)]
    [InlineData(1, 10, 1, 1)]
    [InlineData(-0.1f, -1, 0, -1)]
    [InlineData(1.2f, 12, 1, -1)]
    public void A_fraction_of_the_tracks_length_is_converted_to_a_point_on_the_track(float progress, float z, int index, int exactIndex)
    {
        var result = straight.GetPointAtProgress(progress);
        Assert.Equal((z, progress), (result.SplinePoint.position.Z, result.SplinePoint.progress));
        Assert.Equal((index, exactIndex), (result.CurrentSplinePointIndex, result.ExactSplinePointIndex));
        Assert.Equal((new Vector3(0, -0.5f, 0), new Vector3(1, 0, 0)), (result.SplinePoint.normal, result.SplinePoint.side));
    }

    [Fact]
    public void The_point_on_the_track_that_is_nearest_to_a_position_is_found()
    {
        // Two legs of 10 make a length of 20, so 5 along the second leg is 15 / 20 = 0.75.
        var bent = new TrackSpline().AddPoints([default, new(0, 0, 10), new(0, 10, 10)]);
        Assert.Equal(0.25f, bent.GetClosestProgressToPosition(new(3, 0, 5)), 4);
        Assert.Equal(0.75f, bent.GetClosestProgressToPosition(new(3, 5, 11)), 4);
        Assert.Equal(15, new TrackSpline().AddCatmulRomPoints([default, new(0, 0, 1), new(0, 0, 2), new(0, 0, 3)], 5).Points.Count);
    }

    [Fact]
    public void The_track_fits_the_screen()
    {
        Assert.Equal(0.72f, Track.SplineProgressOfPerfect, 3);
        var camera = Get<RhythmGameAsset>().InteractionCamera;
        var far = camera.WorldToViewport(Track.CalculatePositionAndOrientOnSpline(0).position);
        Assert.Equal((0.5f, 0.83f), (MathF.Round(far.X, 3), MathF.Round(far.Y, 3)));
        // The expected values are (i / 4) squared, so points lie closer together near the far end,
        // at progress 0.
        Assert.Equal(
            [0, 1 / 16f, 0.25f, 9 / 16f, 1],
            Track.GetPointsBestToVisuallyRepresentTrack(4).Select(point => MathF.Round(point.progress, 5)));
        Assert.Equal(6, Track.GetPointsBestToVisuallyRepresentTrack(10, 0.2f, 0.8f).Count);
    }

    /// <summary>
    /// Lanes are a third of the width, so the middle one ends at 1/6, just before 0.17. An offset
    /// of -0.6 is beyond the edge and still gives lane 0.
    /// </summary>
    [Theory]
    [InlineData(-0.6f, 0)]
    [InlineData(0.1f, 1)]
    [InlineData(0.17f, 2)]
    public void A_touch_counts_for_the_nearest_lane(float partOfWidth, int lane)
    {
        Load(Chart(Tap(4)));
        Assert.Equal(lane, Get<TrackSplineBeatmapData>().GetLaneIndexFromOffset(partOfWidth * Track.FullTrackWidth));
    }

    [Fact]
    public void A_tile_ends_where_the_next_tile_on_its_lane_begins()
    {
        // With no spacing, the end of one tile and the start of the next must be the same time.
        Config.TopOfFunnelConfig.InteractionSpacingLaneWidthFraction = 0;
        Load(Chart(Tap(4), Tap(4, 3), Tap(4.2f), Tap(10)));
        InteractionInfo[] notes = [.. Notes.Interactions.Select(note => note.Info)];
        Assert.Equal(notes[0].VisualSizeInformation.VisualEndTimeInSeconds, notes[2].VisualSizeInformation.VisualStartTimeInSeconds, 5);
        // The tiles of a chord have the same size, even if only one of them has a neighbour.
        Assert.Equal(notes[0].VisualSizeInformation.VisualLengthInSeconds, notes[1].VisualSizeInformation.VisualLengthInSeconds, 5);
        Assert.Equal((1, 0, -1), (notes[0].AdjacentInteractionId, notes[1].AdjacentInteractionId, notes[2].AdjacentInteractionId));
        Assert.Equal(notes[3].VisualSizeInformation.TimeForDefaultHeight, notes[3].VisualSizeInformation.VisualLengthInSeconds, 5);
    }
}
