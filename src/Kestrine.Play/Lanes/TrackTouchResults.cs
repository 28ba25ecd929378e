namespace Kestrine.Play.Lanes;

/// <summary>The point of the track that lies under a point of the screen.</summary>
public readonly record struct TrackTouchResults(
    Vector3 ScreenPosition, Vector3 WorldPosition, Vector3 Normal, bool OnTrack, float SplineProgress,
    TrackSpline.TrackSplinePoint SplinePoint,
    float DistanceFromSpline);

/// <summary>Finds the point of the track that was touched. Implemented by the track's view.</summary>
public interface ITrackTouchCaster
{
    TrackTouchResults GetTouchOnTrack(Vector3 screenPosition);
}
