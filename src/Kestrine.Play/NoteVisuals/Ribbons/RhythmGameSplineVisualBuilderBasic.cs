/*
 * Bends a ribbon by writing its final vertex positions into the mesh, so that nothing has to be
 * recalculated per frame. BuildSplineMesh first lets the base class fill the section vectors and
 * then bakes each submesh from them; UpdateSplineMesh is empty, so the ribbon doesn't follow the
 * finger.
 */
using static Kestrine.Play.NoteVisuals.Ribbons.RhythmGameSplineVisualDefines;

namespace Kestrine.Play.NoteVisuals.Ribbons;

/// <summary>Places all vertices only once, while the play loads. Used on slow devices.</summary>
public sealed class RhythmGameSplineVisualBuilderBasic(
    RhythmGameSplineVisualDefines visualDefines) : RhythmGameSplineVisualBuilder(visualDefines)
{
    public override void BuildSplineMesh(RhythmGameSplineVisual visual, SwitchHoldSpline switchHold)
    {
        PlaceSections(visual, switchHold, SwitchHoldSpline.NoTouch, SwitchHoldSpline.NoTouch);
        Bake(visual.BaseMesh, switchHold);
        Bake(visual.InnerMesh, switchHold);
        Bake(visual.HazeMesh, switchHold);
        if (visual.RimMesh != null) Bake(visual.RimMesh, switchHold);
    }

    public override void UpdateSplineMesh(
        RhythmGameSplineVisual visual, SwitchHoldSpline switchHold, double songTime, double touchSplineTime) { }

    /// <summary>Places the vertices on the CPU, in the same way as the shader does for ribbons that follow the finger.</summary>
    static void Bake(RhythmGameSplineVisual.Submesh submesh, SwitchHoldSpline switchHold)
    {
        // The vertices are overwritten, so this goes through Mesh and not SharedMesh, which was
        // set to the mesh all ribbons have in common.
        var mesh = submesh.MeshRenderer.Mesh;
        foreach (ref var vertex in mesh.Vertices.Span)
        {
            // UV1.X holds the section number here, so section 2 reads vectors 6 to 8. The loop
            // later replaces it with a time, so a mesh can be baked only once.
            ReadOnlySpan<Vector4> section = submesh.MeshVectors.AsSpan(
                (int)vertex.UV1.X * NumShaderVectorsPerSection, NumShaderVectorsPerSection);
            float across = Math.Clamp(vertex.UV2.X, 0, 1), along = Math.Clamp(vertex.UV2.Y, 0, 1);
            var edge = Vector4.Lerp(section[1], section[2], along);
            var place = Vector2.Lerp(new(edge.X, edge.Y), new(edge.Z, edge.W), across);
            (var sin, var cos) = MathF.SinCos(float.Lerp(section[0].X, section[0].Y, along));
            // Turned about the vertical axis by the path's angle: at 90 degrees, (1, 0, 0) becomes
            // (0, 0, 1).
            var normal = vertex.Normal;

            vertex.Position = new(place.X, vertex.Position.Y, place.Y);
            vertex.Normal = new(normal.X * cos - normal.Z * sin, normal.Y, normal.Z * cos + normal.X * sin);
            vertex.UV1 = new(switchHold.ConvertDistanceToTime(place.Y), 0, 0, 0);
        }

        mesh.RecalculateBounds();
        mesh.Apply();
        submesh.Properties.Set(VectorsPerSegmentPropertyId, 0);
    }
}
