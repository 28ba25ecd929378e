namespace Kestrine.Play.Notes.Ribbons;

/// <summary>
/// A corner of a switch hold's path, with all that it takes to round it. The body's inner and outer edge are rounded apart, each as far
/// as its neighbours leave room.
/// </summary>
public struct SwitchHoldSplinePoint
{
    public double SplineTime;
    public Vector2 SplinePosition;
    public Vector2 SplineTangentBefore, SplineTangentAfter;
    /// <summary>Whether the path turns counter-clockwise here.</summary>
    public bool CurvesAwayFromPerp;
    /// <summary>Normals on the turn's outer side.</summary>
    public Vector2 CurveCorrectedPerpBefore, CurveCorrectedPerpAfter;
    /// <summary>Where the rounding would run with no neighbour in the way.</summary>
    public Vector2 InnerCurveOptimalStart, InnerCurveOptimalEnd;
    public float InnerCurveOptimalHalfLen;
    public Vector2 OuterCurveOptimalStart, OuterCurveOptimalEnd;
    public float OuterCurveOptimalHalfLen;
    /// <summary>How much the outer rounding was shortened, before and after the corner.</summary>
    public Vector2 CurveStartSplinePos, CurveEndSplinePos;
    public Vector2 InnerCurveCenter;
    public float InnerCurveRadius;
    public Vector2 OuterCurveCenter;
    public float OuterCurveRadius;
}
