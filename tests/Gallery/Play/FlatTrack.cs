/*
 * Intersects the camera's ray with the plane through the track's first point, then describes the
 * spot by its progress along the spline and its signed sideways distance from it.
 */
using Kestrine.Game.Play.Track;
using Kestrine.Game.Play.TrackView;

namespace Gallery.Play;

/// <summary>Casts touches onto the plane in which a straight track lies.</summary>
sealed class FlatTrack(TrackSplineData track, Camera camera) : ITrackTouchCaster
{
    public TrackTouchResults GetTouchOnTrack(Vector3 screenPosition)
    {
        TrackSpline.TrackSplinePoint point = track.Spline.Points[0];
        Ray ray = camera.ScreenToRay(new(screenPosition.X, screenPosition.Y));
        float along = Vector3.Dot(ray.Direction, point.normal);
        float distance = Vector3.Dot(point.position - ray.Origin, point.normal) / along;
        // For a ray parallel to the plane, the division above gives infinity or NaN but no
        // exception. A negative distance lies behind the ray's origin. Both return the default
        // result.
        if (along == 0 || distance < 0) return default;
        Vector3 world = ray.At(distance);
        float progress = track.Spline.GetClosestProgressToPosition(world);
        TrackSpline.TrackSplinePoint near = track.CalculatePositionAndOrientOnSpline(progress);
        return new(screenPosition, world, point.normal, true, progress, near, Vector3.Dot(world - near.position, near.side));
    }
}
