namespace Kestrine.Play.Notes.Ribbons;

/// <summary>
/// A point of a note's path. In its position, x is the distance from the centre of the note's lane, and y the distance along the track, in
/// world units. Times are seconds since the note's start.
/// </summary>
public readonly record struct RhythmGameSplinePoint(double time, Vector2 pos, Vector2 tang, Vector2 splineTang, float widthMultiplier);

public interface IRhythmGameSplineSection
{
    double StartTime { get; }
    double EndTime { get; }
    float Length { get; }
    RhythmGameSplinePoint CalculatePoint(float lerp);
}

/// <summary>A straight section of a note's path.</summary>
public sealed class RhythmGameSplineLinearSection : IRhythmGameSplineSection
{
    RhythmGameSplinePoint startPoint, endPoint;

    public double StartTime => startPoint.time;
    public double EndTime => endPoint.time;
    public float Length { get; private set; }

    public RhythmGameSplineLinearSection Setup(in RhythmGameSplinePoint startPoint, in RhythmGameSplinePoint endPoint)
    {
        this.startPoint = startPoint;
        this.endPoint = endPoint;
        Length = Vector2.Distance(startPoint.pos, endPoint.pos);
        return this;
    }

    /// <summary>
    /// Returns a point of the section. If the section's ends have different directions, the note's body is narrower between them.
    /// </summary>
    public RhythmGameSplinePoint CalculatePoint(float lerp)
    {
        lerp = Math.Clamp(lerp, 0, 1);
        var width = Vector2.Lerp(startPoint.tang * startPoint.widthMultiplier, endPoint.tang * endPoint.widthMultiplier, lerp);
        return new(float.Lerp((float)StartTime, (float)EndTime, lerp), Vector2.Lerp(startPoint.pos, endPoint.pos, lerp),
            SplineMath.Normalise(Vector2.Lerp(startPoint.tang, endPoint.tang, lerp)),
            SplineMath.Normalise(Vector2.Lerp(startPoint.splineTang, endPoint.splineTang, lerp)), width.Length());
    }
}

/// <summary>A bend in a note's path. The edges of the note's body are two arcs, an inner and an outer one.</summary>
public sealed class RhythmGameSplineCurveSection : IRhythmGameSplineSection
{
    SwitchHoldSplinePoint curveData;
    float defaultTileWidth;

    public double StartTime { get; private set; }
    public double EndTime { get; private set; }
    public float Length { get; private set; }

    public RhythmGameSplineCurveSection Setup(
        in SwitchHoldSplinePoint curveData, double startTime, double endTime, float length, float defaultTileWidth)
    {
        this.curveData = curveData;
        StartTime = startTime;
        EndTime = endTime;
        Length = length;
        this.defaultTileWidth = defaultTileWidth;
        return this;
    }

    public RhythmGameSplinePoint CalculatePoint(float lerp) => CalculatePoint(curveData, StartTime, EndTime, defaultTileWidth, lerp);

    public static RhythmGameSplinePoint CalculatePoint(
        in SwitchHoldSplinePoint curveData, double startTime, double endTime, float defaultTileWidth, float lerp)
    {
        lerp = Math.Clamp(lerp, 0, 1);
        var outwards = SplineMath.Normalise(Vector2.Lerp(curveData.CurveCorrectedPerpBefore, curveData.CurveCorrectedPerpAfter, lerp));
        var inner = curveData.InnerCurveCenter + outwards * curveData.InnerCurveRadius;
        var span = curveData.OuterCurveCenter + outwards * curveData.OuterCurveRadius - inner;
        var width = span.Length();
        var across = span / width;
        float side = curveData.CurvesAwayFromPerp ? 1 : -1;
        return new(float.Lerp((float)startTime, (float)endTime, lerp), inner + span * 0.5f, new Vector2(-across.Y, across.X) * side,
            SplineMath.Normalise(Vector2.Lerp(curveData.SplineTangentBefore, curveData.SplineTangentAfter, lerp)),
            width / defaultTileWidth);
    }
}

static class SplineMath
{
    public static Vector2 Normalise(Vector2 vector)
    {
        var length = vector.Length();
        return length > 0.00001f ? vector / length : default;
    }
}
