namespace Kestrine.Play.Lanes;

/// <summary>Tells all shaders of the play how the far end of this track bends away over its crest, and where it fades.</summary>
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

    /// <summary>Returns a stretch's start and extent in y and z, as <c>along</c> in bend.glsl reads them.</summary>
    public static Vector4 Range(TrackSplineData track, float start, float end)
    {
        Vector3 from = PositionAt(track, start), to = PositionAt(track, end);
        return new(from.Y, from.Z, Math.Max(to.Y - from.Y, LeastRange), Math.Max(to.Z - from.Z, LeastRange));
    }

    /// <summary>Enlarges a mesh's bounds, since the shaders draw it far below its vertices where the track bends away.</summary>
    public static void WidenBounds(Mesh mesh)
    {
        mesh.RecalculateBounds();
        mesh.Bounds = new(mesh.Bounds.Center, mesh.Bounds.Size * 2);
    }

    static Vector3 PositionAt(TrackSplineData track, float progress) => track.CalculatePositionAndOrientOnSpline(progress).position;
}
