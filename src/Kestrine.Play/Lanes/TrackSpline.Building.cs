/*
 * Fills the spline with points and holds its curve mathematics. AddPoints takes positions as they
 * are, while AddCatmulRomPoints samples a curve through Evaluate; both append to the points
 * already there. Both finish with UpdatePoints, which measures the whole spline again, since added
 * length changes the progress of the earlier points too.
 */
namespace Kestrine.Play.Lanes;

public sealed partial class TrackSpline
{
    public TrackSpline AddPoints(IReadOnlyList<Vector3>? points)
    {
        if (points == null) return this;
        // A lone point can extend a spline but not start one, because UpdatePoints needs two
        // points to find a direction.
        if (points.Count < 2 && splinePoints.Count == 0)
        {
            EngineLog.Error("Add Points Error: Too few points");
            return this;
        }

        for (var i = 0; i < points.Count; i++)
        {
            // The tangent leads to the next new point, and the last point reuses the step before
            // it. A lone new point takes its tangent from the spline's current last point.
            var direction =
                i < points.Count - 1 ? points[i + 1] - points[i]
                : i > 0 ? points[i] - points[i - 1]
                : points[i] - splinePoints[^1].position;
            var tangent = Normalise(direction);
            splinePoints.Add(new(points[i], tangent, NormalFromTangent(tangent)));
        }
        UpdatePoints();
        return this;
    }

    /// <summary>Samples a smooth curve through the control points.</summary>
    public TrackSpline AddCatmulRomPoints(IReadOnlyList<Vector3>? controlPoints, int resolution)
    {
        if (controlPoints is not { Count: >= 3 } || resolution < 2)
        {
            EngineLog.Error("Catmull Rom Error: Too few control points or resolution too small");
            return this;
        }

        var last = controlPoints.Count - 1;
        for (var segment = 0; segment < last; segment++)
        {
            var start = controlPoints[segment];
            var end = controlPoints[segment + 1];
            // At the first and last control points one neighbour is missing, so the clamped index
            // uses the end point itself. Elsewhere a segment's end tangent equals the next
            // segment's start tangent, which keeps the joint free of kinks.
            var startTangent = (end - controlPoints[Math.Max(segment - 1, 0)]) * 0.5f;
            var endTangent = (controlPoints[Math.Min(segment + 2, last)] - start) * 0.5f;
            // Only the last segment includes its end point. The other segments' end points are the next segments' start points.
            float steps = segment == last - 1 ? resolution - 1 : resolution;
            for (var i = 0; i < resolution; i++) splinePoints.Add(Evaluate(start, end, startTangent, endTangent, i / steps));
        }
        UpdatePoints();
        return this;
    }

    /// <summary>
    /// Lengths come first because progress is a share of the total: gaps of 3 and 1 give lengths 0,
    /// 3, 4 and progress 0, 0.75, 1.
    /// </summary>
    void UpdatePoints()
    {
        lengthAtPoints.Clear();
        totalLength = 0;
        lengthAtPoints.Add(0);
        for (var i = 1; i < splinePoints.Count; i++)
        {
            totalLength += Vector3.Distance(splinePoints[i].position, splinePoints[i - 1].position);
            lengthAtPoints.Add(totalLength);
        }

        for (var i = 0; i < splinePoints.Count; i++)
        {
            var point = splinePoints[i];
            // The last point has no successor, so it gets the direction of the stretch before it.
            var from = Math.Min(i, splinePoints.Count - 2);
            point.direction = Normalise(splinePoints[from + 1].position - splinePoints[from].position);
            point.side = Normalise(Vector3.Cross(point.direction, point.normal));
            point.progress = GetLengthAtPointIndex(i) / totalLength;
            splinePoints[i] = point;
        }
    }

    /// <summary>
    /// Turns the tangent by a quarter in the y-z plane and ignores x: (0, 0, -1) gives (0, 0.5, 0).
    /// </summary>
    public static Vector3 NormalFromTangent(Vector3 tangent) => Normalise(new(0, -tangent.Z, tangent.Y)) * 0.5f;

    /// <summary>
    /// Projects the point onto the endless line, so the result can lie outside the two given ends.
    /// </summary>
    public static Vector3 FindNearestPointOnLine(Vector3 lineStart, Vector3 lineEnd, Vector3 point)
    {
        var direction = Normalise(lineEnd - lineStart);
        return lineStart + direction * Vector3.Dot(point - lineStart, direction);
    }

    public static TrackSplinePoint Evaluate(Vector3 start, Vector3 end, Vector3 tanPoint1, Vector3 tanPoint2, float t)
    {
        var tangent = CalculateTangent(start, end, tanPoint1, tanPoint2, t);
        return new(CalculatePosition(start, end, tanPoint1, tanPoint2, t), tangent, NormalFromTangent(tangent));
    }

    /// <summary>
    /// Cubic Hermite blend: t = 0 gives the start and t = 1 the end. At t = 0.5 the weights are 0.5
    /// for both ends, 0.125 for the first tangent and -0.125 for the second.
    /// </summary>
    public static Vector3 CalculatePosition(Vector3 start, Vector3 end, Vector3 tanPoint1, Vector3 tanPoint2, float t)
    {
        float t2 = t * t, t3 = t2 * t;
        return start * (2 * t3 - 3 * t2 + 1) + tanPoint1 * (t3 - 2 * t2 + t) + end * (3 * t2 - 2 * t3) + tanPoint2 * (t3 - t2);
    }

    /// <summary>
    /// The derivative of CalculatePosition by t, reduced to its direction.
    /// </summary>
    public static Vector3 CalculateTangent(Vector3 start, Vector3 end, Vector3 tanPoint1, Vector3 tanPoint2, float t)
    {
        var t2 = t * t;
        return Normalise(
            start * (6 * t2 - 6 * t) + tanPoint1 * (3 * t2 - 4 * t + 1) + end * (6 * t - 6 * t2) + tanPoint2 * (3 * t2 - 2 * t));
    }

    /// <summary>
    /// Returns a vector with the same direction and length 1, or zero if the vector is too short to have a reliable direction.
    /// </summary>
    internal static Vector3 Normalise(Vector3 vector)
    {
        var length = vector.Length();
        return length > 0.00001f ? vector / length : default;
    }
}
