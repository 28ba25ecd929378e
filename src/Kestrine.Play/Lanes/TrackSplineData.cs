using static Kestrine.Play.Lanes.TrackSpline;

namespace Kestrine.Play.Lanes;

/// <summary>The shape of a play's track, and the positions on it where notes appear, are hit and disappear.</summary>
public sealed class TrackSplineData
{
    const float PIXELS_PER_TRACK_WIDTH = 768;

    public TrackSpline Spline { get; set; } = null!;
    public ITrackCreator TrackCreator { get; set; } = null!;
    /// <summary>The track's width at its near end, in world units.</summary>
    public float fullTrackWidth { get; private set; }
    public float PixelsPerUnit { get; private set; }
    public float SplineProgressOfVisibleStart { get; set; }
    public float SplineProgressOfPerfect { get; set; }
    public float SplineProgressOfVisibleEnd { get; set; }
    public float SplineProgressOfFadeStart { get; set; }
    public float SplineProgressOfFadeEnd { get; set; }
    public float SplineProgressOfBendStart { get; set; }
    public float SplineProgressOfBendEnd { get; set; }

    public float FullTrackWidth
    {
        get => fullTrackWidth;
        set
        {
            fullTrackWidth = value;
            PixelsPerUnit = PIXELS_PER_TRACK_WIDTH / value;
        }
    }

    public TrackSplinePoint CalculatePositionAndOrientOnSpline(float splineProgress) =>
        Spline.GetPointAtProgress(splineProgress).SplinePoint;

    public TrackSplinePoint PositionAndOrientTransformOnSpline(float splineProgress, SceneObject transform) =>
        PositionAndOrientTransformOnSpline(splineProgress, 0, 0, transform);

    /// <summary>Places an object on the track, facing the far end.</summary>
    public TrackSplinePoint PositionAndOrientTransformOnSpline(
        float splineProgress, float sideOffset, float upOffset, SceneObject transform)
    {
        var point = CalculatePositionAndOrientOnSpline(splineProgress);
        transform.Position = point.position + new Vector3(sideOffset, 0, 0) + point.normal * upOffset;
        transform.Rotation = Angles.Look(-point.direction, point.normal);
        return point;
    }

    /// <summary>Returns points along the track, which are closer together where the track bends down.</summary>
    public List<TrackSplinePoint> GetPointsBestToVisuallyRepresentTrack(int numPoints)
    {
        List<TrackSplinePoint> points = new(numPoints + 1);
        for (var i = 0; i <= numPoints; i++)
        {
            var progress = i / (float)numPoints;
            points.Add(CalculatePositionAndOrientOnSpline(progress * progress));
        }
        return points;
    }

    /// <summary>Returns points along a part of the track, which are closer together where the track bends down.</summary>
    public List<TrackSplinePoint> GetPointsBestToVisuallyRepresentTrack(int numPoints, float startFraction, float endFraction)
    {
        List<TrackSplinePoint> points = [];
        if (startFraction >= endFraction || startFraction < 0 || endFraction > numPoints - 1) return points;
        for (var i = 0; i <= numPoints; i++)
        {
            var root = startFraction + (endFraction - startFraction) * i / numPoints;
            var progress = root * root;
            if (progress > endFraction) break;
            if (progress >= startFraction) points.Add(CalculatePositionAndOrientOnSpline(progress));
        }
        return points;
    }
}
