/*
 * Turns the bare corner points of a path into the arcs that the two edges of its body follow.
 * Round works in two passes: the first gives each corner its directions, its outward normals and a
 * curve for each edge as if it had no neighbours, and the second shortens curves that overlap and
 * turns them into arcs. The second pass reads the neighbours' optimal values, so the first must be
 * finished by then. The first and the last corner get no arcs, since each lacks a neighbour on one
 * side.
 */
namespace Kestrine.Play.Notes.Ribbons;

/// <summary>Calculates how the corners of a path are rounded.</summary>
static class SwitchHoldCorners
{
    const float DefaultInnerCurveFraction = 0.5f;
    const float DefaultOuterCurveFraction = 0.5f;

    static readonly Vector2 along = new(0, 1);

    /// <summary>Rounds the corners. Their times and positions must be set; all other fields are calculated here.</summary>
    public static void Round(List<SwitchHoldSplinePoint> corners, float tileWidth)
    {
        for (var i = 0; i < corners.Count; i++)
        {
            var corner = corners[i];
            corner.SplineTangentBefore = i == 0 ? along : Direction(corners[i - 1].SplinePosition, corner.SplinePosition);
            corner.SplineTangentAfter = i == corners.Count - 1 ? along : Direction(corner.SplinePosition, corners[i + 1].SplinePosition);
            corners[i] = WithOptimalCurves(corner, tileWidth * 0.5f);
        }
        for (var i = 1; i < corners.Count - 1; i++) corners[i] = FitBetween(corners[i], corners[i - 1], corners[i + 1]);
    }

    /// <summary>
    /// Returns the point where the line through p0 along d0 meets the line through p1 along d1, or
    /// p0 if there is no usable one. For (0, 0) along (0, 1) and (2, 3) along (1, 0), turn is -1
    /// and d0 is scaled by 3, which gives (0, 3).
    /// </summary>
    public static Vector2 GetLineIntersection(Vector2 p0, Vector2 d0, Vector2 p1, Vector2 d1)
    {
        var between = p0 - p1;
        var turn = d0.X * d1.Y - d0.Y * d1.X;
        // Parallel lines have no intersection, and the intersection of nearly parallel lines is very far away.
        if (MathF.Abs(turn) < 0.0001f || between.LengthSquared() <= 8 * float.Epsilon) return p0;
        return p0 + d0 * ((d1.X * between.Y - d1.Y * between.X) / turn);
    }

    /// <summary>
    /// Points at nearly the same place give no direction, so the path then counts as running
    /// straight along the track.
    /// </summary>
    static Vector2 Direction(Vector2 from, Vector2 to) =>
        SplineMath.Normalise(to - from) is var direction && direction == default ? along : direction;

    static SwitchHoldSplinePoint WithOptimalCurves(SwitchHoldSplinePoint corner, float halfWidth)
    {
        var before = corner.SplineTangentBefore;
        var after = corner.SplineTangentAfter;
        // Both directions have length 1, so this is the sine of the turn, positive if clockwise.
        // From (0, 1) to (1, 0) it is 1, and the outward normal before the corner is (-1, 0).
        var turn = before.Y * after.X - before.X * after.Y;
        corner.CurvesAwayFromPerp = turn < 0;
        float side = turn < 0 ? -1 : 1;
        corner.CurveCorrectedPerpBefore = new Vector2(-before.Y, before.X) * side;
        corner.CurveCorrectedPerpAfter = new Vector2(-after.Y, after.X) * side;
        var reach = halfWidth * MathF.Abs(turn);
        (corner.InnerCurveOptimalStart, corner.InnerCurveOptimalEnd, corner.InnerCurveOptimalHalfLen) =
            GetOptimalCurve(corner, reach, -halfWidth, DefaultInnerCurveFraction);
        (corner.OuterCurveOptimalStart, corner.OuterCurveOptimalEnd, corner.OuterCurveOptimalHalfLen) =
            GetOptimalCurve(corner, reach, halfWidth, DefaultOuterCurveFraction);
        return corner;
    }

    /// <summary>
    /// Moves two points on one edge towards the place where the edge's lines meet. In a
    /// right-angled turn with half width h, the outer points are 2h away from it, so each moves by
    /// h and a quarter circle of radius h remains. The inner points coincide, so their half length
    /// is 0.
    /// </summary>
    static (Vector2 Start, Vector2 End, float HalfLength) GetOptimalCurve(
        in SwitchHoldSplinePoint corner, float reach, float outwards, float fraction)
    {
        var start = corner.SplinePosition - corner.SplineTangentBefore * reach + corner.CurveCorrectedPerpBefore * outwards;
        var end = corner.SplinePosition + corner.SplineTangentAfter * reach + corner.CurveCorrectedPerpAfter * outwards;
        var edgeCorner = GetLineIntersection(start, corner.SplineTangentBefore, end, -corner.SplineTangentAfter);
        var halfLength = Vector2.Distance(start, edgeCorner) * fraction;
        return (start + corner.SplineTangentBefore * halfLength, end - corner.SplineTangentAfter * halfLength, halfLength);
    }

    // This assumes that paths turn alternately to the left and to the right. So the inner edge of one corner continues as the outer edge of
    // the next.
    static SwitchHoldSplinePoint FitBetween(SwitchHoldSplinePoint corner, in SwitchHoldSplinePoint previous, in SwitchHoldSplinePoint next)
    {
        // An overlap is positive if the neighbour's curve reaches past the near end of this one.
        // With half lengths 2 here and 1 there, an overlap of 0.9 shortens this curve by 0.6. Both
        // ends move equally, so that one arc still touches both edges.
        var before = corner.SplineTangentBefore;
        var after = corner.SplineTangentAfter;
        var inner = GetShrink(corner.InnerCurveOptimalHalfLen,
            previous.OuterCurveOptimalHalfLen, Vector2.Dot(before, previous.OuterCurveOptimalEnd - corner.InnerCurveOptimalStart),
            next.OuterCurveOptimalHalfLen, Vector2.Dot(after, corner.InnerCurveOptimalEnd - next.OuterCurveOptimalStart));
        (corner.InnerCurveCenter, corner.InnerCurveRadius) =
            GetArc(corner, corner.InnerCurveOptimalStart + before * inner, corner.InnerCurveOptimalEnd - after * inner);

        var outer = GetShrink(corner.OuterCurveOptimalHalfLen,
            previous.InnerCurveOptimalHalfLen, Vector2.Dot(before, previous.InnerCurveOptimalEnd - corner.OuterCurveOptimalStart),
            next.InnerCurveOptimalHalfLen, Vector2.Dot(after, corner.OuterCurveOptimalEnd - next.InnerCurveOptimalStart));
        (corner.OuterCurveCenter, corner.OuterCurveRadius) =
            GetArc(corner, corner.OuterCurveOptimalStart + before * outer, corner.OuterCurveOptimalEnd - after * outer);
        corner.CurveStartSplinePos += before * outer;
        corner.CurveEndSplinePos -= after * outer;
        return corner;
    }

    /// <summary>
    /// Returns the length by which the curve of a rounded corner has to be shortened at each end. If the curves of two corners overlap,
    /// both are shortened in proportion to their lengths.
    /// </summary>
    static float GetShrink(float halfLength, float previousHalfLength, float previousOverlap, float nextHalfLength, float nextOverlap) =>
        Math.Clamp(
            Math.Max(Share(halfLength, previousHalfLength) * previousOverlap, Share(halfLength, nextHalfLength) * nextOverlap), 0,
            halfLength);

    /// <summary>
    /// Two curves without length would otherwise give 0 / 0, and NaN would pass through the clamp.
    /// </summary>
    static float Share(float halfLength, float other) => halfLength + other == 0 ? 0 : halfLength / (halfLength + other);

    /// <summary>
    /// The centre lies where the inward normals at both ends meet. On a straight corner they are
    /// parallel, so the centre is the start and the radius 0.
    /// </summary>
    static (Vector2 Center, float Radius) GetArc(in SwitchHoldSplinePoint corner, Vector2 start, Vector2 end)
    {
        var center = GetLineIntersection(start, -corner.CurveCorrectedPerpBefore, end, -corner.CurveCorrectedPerpAfter);
        return (center, Vector2.Distance(start, center));
    }
}
