namespace Kestrine.Play.Notes.Ribbons;

/// <summary>
/// A corner of a switch hold's path, with the data for rounding it. The body's inner and outer edges are rounded separately, each as far as
/// the neighbouring corners allow.
/// </summary>
public struct SwitchHoldSplinePoint
{
    public double SplineTime;
    public Vector2 SplinePosition;
    public Vector2 SplineTangentBefore, SplineTangentAfter;
    /// <summary>Whether the path turns counter-clockwise here.</summary>
    public bool CurvesAwayFromPerp;
    /// <summary>The normals of the path before and after the corner. They point to the outer side of the turn.</summary>
    public Vector2 CurveCorrectedPerpBefore, CurveCorrectedPerpAfter;
    /// <summary>The ends of the curve on the inner edge of the note's body, if no neighbouring corner limits the curve.</summary>
    public Vector2 InnerCurveOptimalStart, InnerCurveOptimalEnd;
    public float InnerCurveOptimalHalfLen;
    public Vector2 OuterCurveOptimalStart, OuterCurveOptimalEnd;
    public float OuterCurveOptimalHalfLen;
    /// <summary>The vectors by which the start and the end of the curve on the body's outer edge were moved towards the corner.</summary>
    public Vector2 CurveStartSplinePos, CurveEndSplinePos;
    public Vector2 InnerCurveCenter;
    public float InnerCurveRadius;
    public Vector2 OuterCurveCenter;
    public float OuterCurveRadius;
}
