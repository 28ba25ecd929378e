namespace Kestrine.Play.Lanes;

/// <summary>
/// The middle of a track's top and bottom edges in the world, with the width of the bottom edge. A depth is a distance from the camera.
/// </summary>
readonly record struct TrackCorners(Vector3 Top, Vector3 Bottom, float Width, float TopDepth, float BottomDepth);

/// <summary>
/// The position and width of a track's two ends on the screen, as fractions of the screen's size. The widths determine the ends' distances
/// from the camera.
/// </summary>
readonly record struct TrackScreenLayout(
    float ScreenHeightPercentageAtStart, float ScreenWidthPercentageAtStart, float ScreenHeightPercentageOfEndPoint,
    float ScreenWidthPercentageOfEndPoint)
{
    /// <summary>
    /// The distance between the camera and an edge of the track that is as wide as the screen. Narrower edges are further away.
    /// </summary>
    const float SCREEN_DISTANCE_FROM_CAMERA = 10;

    public TrackCorners Unproject(Camera camera)
    {
        var screen = camera.PixelRect;
        float topY = screen.Height * RhythmGameHUDUtils.AdjustScreenYPositionBasedOnSafeRegions(ScreenHeightPercentageAtStart),
            topWidth = screen.Width * ScreenWidthPercentageAtStart;
        float endY = screen.Height * ScreenHeightPercentageOfEndPoint, endWidth = screen.Width * ScreenWidthPercentageOfEndPoint;
        var bottomWidth = endWidth + endY * (endWidth - topWidth) / (topY - endY);
        var bottomDepth = SCREEN_DISTANCE_FROM_CAMERA * screen.Width / bottomWidth;
        var topDepth = SCREEN_DISTANCE_FROM_CAMERA * screen.Width / topWidth;

        Vector3 At(float x, float y, float depth) => camera.ScreenToWorld(new(screen.X + x, screen.Y + y, depth));
        var middle = screen.Width / 2;
        Vector3 left = At(middle - bottomWidth / 2, 0, bottomDepth), right = At(middle + bottomWidth / 2, 0, bottomDepth);
        return new(At(middle, topY, topDepth), At(middle, 0, bottomDepth), Vector3.Distance(left, right), topDepth, bottomDepth);
    }
}
