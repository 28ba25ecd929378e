/*
 * Finds points on the spline by progress, by length or by nearness to a position. The lists of
 * points and lengths run in parallel and are rebuilt together whenever points are added, which has
 * to happen before a point is looked up. GetPointAtProgress sends values outside 0 to 1 to Beyond
 * and the rest to At, which returns a stored point on an exact hit and otherwise lets Between
 * interpolate. ApplyFadeValues writes into the stored points, so points added afterwards are
 * opaque until it runs again.
 */
namespace Kestrine.Play.Lanes;

/// <summary>
/// The track's centre line: a list of points from its far end (progress 0) to its near end (progress 1), with interpolation between them.
/// </summary>
public sealed partial class TrackSpline
{
    /// <summary>
    /// A point of the track. The length of its normal is 0.5, not 1: to find a point above the track, multiply the normal by twice the
    /// height.
    /// </summary>
    public record struct TrackSplinePoint(Vector3 position, Vector3 tangent, Vector3 normal)
    {
        /// <summary>
        /// Filled by UpdatePoints, not by the constructor. The direction follows the straight
        /// stretch to the next point, whereas the tangent comes from the curve or the added
        /// positions.
        /// </summary>
        public Vector3 direction, side;
        public float alpha = 1, progress;
    }

    /// <summary>
    /// ExactSplinePointIndex is -1 unless the result is a stored point. PercentToNextSplinePoint is
    /// a fraction from 0 to 1, not a percentage.
    /// </summary>
    public readonly record struct PointAtProgressResult(
        TrackSplinePoint SplinePoint, float DistanceToNextPoint, float DistanceFromPreviousPoint, int ExactSplinePointIndex,
        int CurrentSplinePointIndex, float PercentToNextSplinePoint);

    /// <summary>
    /// The distance along the spline from the first point to each point: it starts at 0, never
    /// decreases and ends at totalLength.
    /// </summary>
    readonly List<float> lengthAtPoints = [];
    readonly List<TrackSplinePoint> splinePoints = [];
    float totalLength;

    public float TotalLength => totalLength;
    /// <summary>
    /// Equals the total length because progress covers the whole spline from 0 to 1. Multiply a
    /// difference in progress by it to get world units.
    /// </summary>
    public float LengthPerSplineProgress => totalLength;
    public IReadOnlyList<TrackSplinePoint> Points => splinePoints;
    public IReadOnlyList<float> LengthAtPoints => lengthAtPoints;

    /// <summary>
    /// Extends the track in a straight line past its ends. A single point has no line to extend, so
    /// progress is clamped there instead.
    /// </summary>
    public PointAtProgressResult GetPointAtProgress(float progress)
    {
        var last = splinePoints.Count - 1;
        if (last >= 1 && progress < 0) return Beyond(0, 1, -progress, progress);
        if (last >= 1 && progress > 1) return Beyond(last, last - 1, progress - 1, progress);
        return At((last < 1 ? Math.Clamp(progress, 0, 1) : progress) * totalLength);
    }

    /// <summary>
    /// Stops at the ends, whereas GetPointAtProgress goes on past them.
    /// </summary>
    public TrackSplinePoint GetPointAtLength(float length) => At(Math.Clamp(length, 0, totalLength)).SplinePoint;

    public float GetLengthAtPointIndex(int pointIndex) => lengthAtPoints[Math.Clamp(pointIndex, 0, lengthAtPoints.Count - 1)];

    /// <summary>Returns the progress of the point that is closest to the position. It can lie beyond the track's ends.</summary>
    public float GetClosestProgressToPosition(Vector3 position)
    {
        if (splinePoints.Count == 0) return 0;
        int nearest = 0, last = splinePoints.Count - 1;
        // The comparison includes equality, so of two equally near points the later one wins.
        for (var i = 1; i <= last; i++)
            if (DistanceSquared(i) <= DistanceSquared(nearest)) nearest = i;

        // The end points have just one neighbour. Any other point takes the nearer neighbour, or
        // the previous one if both are equally near.
        var towardsNext = nearest == 0 || nearest != last && DistanceSquared(nearest - 1) > DistanceSquared(nearest + 1);
        var from = splinePoints[nearest].position;
        var distance = Vector3.Distance(
            FindNearestPointOnLine(from, splinePoints[nearest + (towardsNext ? 1 : -1)].position, position), from);
        return (lengthAtPoints[nearest] + (towardsNext ? distance : -distance)) / totalLength;

        float DistanceSquared(int index) => Vector3.DistanceSquared(splinePoints[index].position, position);
    }

    /// <summary>
    /// Fades the track: points before <paramref name="fadeStartProgress"/> are opaque, and points after
    /// <paramref name="fadeEndProgress"/> are transparent.
    /// </summary>
    public void ApplyFadeValues(float fadeStartProgress, float fadeEndProgress)
    {
        for (var i = 0; i < splinePoints.Count; i++)
        {
            // The limits also work in descending order, which makes the far end transparent: with
            // a start of 0.2 and an end of 0.1, progress 0.15 gives alpha 0.5 and progress 0 gives
            // 0.
            var fade = (lengthAtPoints[i] / totalLength - fadeStartProgress) / (fadeEndProgress - fadeStartProgress);
            splinePoints[i] = splinePoints[i] with { alpha = Math.Clamp(1 - fade, 0, 1) };
        }
    }

    /// <summary>
    /// Moves a copy of the end point outwards, away from its inner neighbour. On a track 20 units
    /// long, progress 1.1 lies 2 units past the last point. Normal, side and alpha stay those of
    /// the end point.
    /// </summary>
    PointAtProgressResult Beyond(int end, int inner, float excess, float progress)
    {
        var point = splinePoints[end];
        point.position += Normalise(point.position - splinePoints[inner].position) * (excess * LengthPerSplineProgress);
        point.progress = progress;
        return new(point, Vector3.Distance(splinePoints[end].position, splinePoints[inner].position), 0, -1, end, 0);
    }

    PointAtProgressResult At(float length)
    {
        var last = splinePoints.Count - 1;
        for (var i = 0; i <= last; i++)
        {
            if (length == lengthAtPoints[i])
            {
                var toNext = i < last ? lengthAtPoints[i + 1] - length : 0;
                var fromPrevious = i > 0 ? length - lengthAtPoints[i - 1] : 0;
                return new(splinePoints[i], toNext, fromPrevious, i, i, 0);
            }
            // The first stored length is 0 and callers pass no negative length, so i is at least 1
            // here.
            if (length < lengthAtPoints[i]) return Between(i - 1, length);
        }
        return new(splinePoints[last], 0, last > 0 ? lengthAtPoints[last] - lengthAtPoints[last - 1] : 0, last, last, 0);
    }

    /// <summary>
    /// The length lies strictly between two stored lengths, so the stretch is never zero. With
    /// lengths 4 and 10, a length of 7 gives the fraction 0.5. Tangent, normal, direction and side
    /// are not blended but kept from the earlier point.
    /// </summary>
    PointAtProgressResult Between(int index, float length)
    {
        var from = splinePoints[index];
        var to = splinePoints[index + 1];
        var stretch = lengthAtPoints[index + 1] - lengthAtPoints[index];
        var fraction = (length - lengthAtPoints[index]) / stretch;
        from.position += (to.position - from.position) * fraction;
        from.alpha += (to.alpha - from.alpha) * fraction;
        from.progress += (to.progress - from.progress) * fraction;
        return new(from, (1 - fraction) * stretch, fraction * stretch, -1, index, fraction);
    }
}
