namespace Kestrine.Play.Lanes;

/// <summary>Where a point of the screen lies on the track.</summary>
public readonly record struct TrackTouchResults(
    Vector3 ScreenPosition, Vector3 WorldPosition, Vector3 Normal, bool OnTrack, float SplineProgress,
    TrackSpline.TrackSplinePoint SplinePoint,
    float DistanceFromSpline);

/// <summary>Projects touches onto the track. Implemented by the track's view.</summary>
public interface ITrackTouchCaster
{
    TrackTouchResults GetTouchOnTrack(Vector3 screenPosition);
}
