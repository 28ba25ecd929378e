/*
 * Turns the spline's stored points into debug lines: one method joins neighbouring points, and the
 * others pass a selector for one of the point's vectors to Draw. An empty spline draws nothing.
 */
namespace Kestrine.Play.Lanes;

// Draws the spline for developers who work on a track. Players never see it.
public sealed partial class TrackSpline
{
    public void DrawSpline(Color color, float duration)
    {
        for (var i = 1; i < splinePoints.Count; i++)
            DebugLines.Add(splinePoints[i - 1].position, splinePoints[i].position, color, duration);
    }

    public void DrawNormals(float extrusion, Color color, float duration) => Draw(static point => point.normal, extrusion, color, duration);
    public void DrawSides(float extrusion, Color color, float duration) => Draw(static point => point.side, extrusion, color, duration);
    public void DrawTangents(float extrusion, Color color, float duration) =>
        Draw(static point => point.tangent, extrusion, color, duration);
    public void DrawDirections(float extrusion, Color color, float duration) =>
        Draw(static point => point.direction, extrusion, color, duration);

    /// <summary>
    /// The line's length is the vector's length times the extrusion. With an extrusion of 2, a side
    /// of length 1 is drawn 2 units long, but a normal only 1.
    /// </summary>
    void Draw(Func<TrackSplinePoint, Vector3> vector, float extrusion, Color color, float duration)
    {
        foreach (var point in splinePoints) DebugLines.Add(point.position, point.position + vector(point) * extrusion, color, duration);
    }
}
