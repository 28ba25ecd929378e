namespace Kestrine.Play.Tests;

/// <summary>Finds the touched point of a straight track, by projecting the touch onto the track's plane.</summary>
sealed class FlatTrack(TrackSplineData track, Camera camera) : ITrackTouchCaster
{
    public TrackTouchResults GetTouchOnTrack(Vector3 screenPosition)
    {
        var point = track.Spline.Points[0];
        var ray = camera.ScreenToRay(new(screenPosition.X, screenPosition.Y));
        var along = Vector3.Dot(ray.Direction, point.normal);
        var distance = Vector3.Dot(point.position - ray.Origin, point.normal) / along;
        if (along == 0 || distance < 0) return default;
        var world = ray.At(distance);
        var progress = track.Spline.GetClosestProgressToPosition(world);
        var near = track.CalculatePositionAndOrientOnSpline(progress);
        return new(screenPosition, world, point.normal, true, progress, near, Vector3.Dot(world - near.position, near.side));
    }
}
