namespace Kestrine.Play.Lanes;

/// <summary>Sets the shaders' global properties for the track's shape: where its far end bends down, and where it fades.</summary>
static class TrackBend
{
    const float Degenerate = 0.00001f, LeastRange = 0.0001f;

    static readonly int DirectionId = Shader.Property("_TrackBendDirection"), BendId = Shader.Property("_TrackBendData"),
        FadeId = Shader.Property("_TrackFadeData");

    public static void Apply(TrackSplineData track)
    {
        var way = PositionAt(track, 0) - PositionAt(track, 1);
        var length = MathF.Sqrt(way.Y * way.Y + way.Z * way.Z);
        Shader.SetGlobal(DirectionId, length > Degenerate ? new Vector4(-way.Z / length, way.Y / length, 0, 0) : default);
        Shader.SetGlobal(BendId, Range(track, track.SplineProgressOfBendStart, track.SplineProgressOfBendEnd));
        Shader.SetGlobal(FadeId, Range(track, track.SplineProgressOfFadeStart, track.SplineProgressOfFadeEnd));
    }

    /// <summary>
    /// Returns four numbers: the y and z of the point where a part of the track starts, and the part's length along y and z. The function
    /// <c>along</c> in bend.glsl reads them.
    /// </summary>
    public static Vector4 Range(TrackSplineData track, float start, float end)
    {
        Vector3 from = PositionAt(track, start), to = PositionAt(track, end);
        return new(from.Y, from.Z, Math.Max(to.Y - from.Y, LeastRange), Math.Max(to.Z - from.Z, LeastRange));
    }

    /// <summary>Enlarges a mesh's bounds: where the track bends down, the shaders draw the mesh far below its original vertices.</summary>
    public static void WidenBounds(Mesh mesh)
    {
        mesh.RecalculateBounds();
        mesh.Bounds = new(mesh.Bounds.Center, mesh.Bounds.Size * 2);
    }

    static Vector3 PositionAt(TrackSplineData track, float progress) => track.CalculatePositionAndOrientOnSpline(progress).position;
}
