/*
 * Builds the ribbon meshes once and hands them out to any number of ribbon objects. Setup must run
 * before CreateMeshes, which only passes on the mesh fields that Setup fills. Ribbons can share a
 * mesh and still bend differently because each submesh has its own vector array and property
 * block, which the visual builders fill later. The section counts used here and there come from
 * the same defines, so that the section numbers in the meshes match the arrays.
 */
using static Kestrine.Play.NoteVisuals.Ribbons.RhythmGameSplineVisualDefines;

namespace Kestrine.Play.NoteVisuals.Ribbons;

/// <summary>
/// Creates the ribbons of notes that change lanes. All ribbons share the same meshes, which are then bent along each note's path.
/// </summary>
public sealed class RhythmGameSplineMeshFactory(
    RhythmGameSplineVisualDefines defines, RhythmGameMaterialProvider rhythmGameMaterialProvider)
{
    // All lengths are in tile widths. Height, radius and bevel are the same as for straight notes.
    internal const float Height = 0.12f, DotRadius = 0.2f, HazeReach = 0.23f;
    const float Radius = 0.22f, Bevel = 0.05f, Softness = 0.05f, RimWidth = 0.07f, HazeDepth = 0.05f;

    static readonly Color porcelain = Color.FromRgba(0xFFFBF6FF), shade = Color.FromRgba(0xB79AB8FF), coral = Color.FromRgba(0xFF6B5EFF);
    internal static readonly Color Gold = Color.FromRgba(0xFFC14DFF);

    Mesh baseMesh = null!, rimMesh = null!, innerMesh = null!, checkpointInnerMesh = null!, hazeMesh = null!;

    /// <summary>Builds the meshes that all ribbons share. The track must already exist, since the width of its tiles is needed.</summary>
    public void Setup()
    {
        // The defines give this length in world units; dividing by the tile width turns it back
        // into 0.25 tile widths, the unit of the outlines.
        var capLength = defines.CapLength / defines.TileWidth;
        // The end lengths must agree with CapLength, DotLength and InnerEndLength, by which the
        // builder places the end sections. Otherwise the caps and the dot would be stretched. For
        // the strip they are 0.4 and 0.2.
        RibbonOutline body = new(0.5f, Radius, defines.LastBaseSection, capLength, capLength), strip = new(
            DotRadius, DotRadius, defines.LastInnerSection, 2 * DotRadius, DotRadius);
        Mesh Build(RibbonOutline outline, float depthValue, params RibbonLine[] lines) =>
            new RibbonMesh(outline, depthValue, lines).Build(defines.TileWidth);

        // The lines climb from the outer edge inwards: height 0 and 0.07 at the edge, 0.105 at
        // inset 0.015, and the full 0.12 at inset 0.05.
        baseMesh = Build(body, BaseMeshDefaultDepthValue, new(0, 0, 0, shade), new(0, Height - Bevel, 0, shade),
            new(Bevel * 0.3f, Height - Bevel * 0.3f, 0.5f, Color.Lerp(shade, porcelain, 0.7f)), new(Bevel, Height, 1, porcelain));
        // Two lines share the inset 0.07, one opaque and one transparent, so the rim ends abruptly
        // instead of fading out.
        rimMesh = Build(
            body, RimMeshDepthValue, Flat(0, Color.White), Flat(RimWidth, Color.White), Flat(RimWidth, Color.White.WithAlpha(0)));
        innerMesh = Build(strip, InnerMeshDepthValue, Flat(0, coral.WithAlpha(0)), Flat(Softness, coral));
        checkpointInnerMesh = Build(strip, InnerMeshDepthValue, Flat(0, Gold.WithAlpha(0)), Flat(Softness, Gold));
        // The glow along the ribbon's edge.
        hazeMesh = Build(
            body, 0, Flat(-HazeReach, Color.White.WithAlpha(0)), Flat(0, Color.White.WithAlpha(0.85f)),
            Flat(HazeDepth, Color.White.WithAlpha(0)));
    }

    static RibbonLine Flat(float inset, Color color) => new(inset, Height, 1, color);

    public RhythmGameSplineVisual[] CreateMeshes(int numMeshes, bool isDeluxe, bool isCheckpoint)
    {
        var visuals = new RhythmGameSplineVisual[numMeshes];
        for (var i = 0; i < numMeshes; i++)
        {
            var visual = new SceneObject("SplineMesh").Add<RhythmGameSplineVisual>();
            visuals[i] = visual;
            visual.IsCheckpoint = isCheckpoint;
            // The defines give the last index, so one is added for the count: a last section of 51
            // means 52 sections, and thus 156 vectors.
            visual.BaseMesh = new(
                "BaseMesh", visual.Object, baseMesh, defines.LastBaseSection + 1,
                Get(RhythmGameMaterialType.InteractionBendySwitchHoldBase));
            // A deluxe ribbon gets the golden strip too, although its IsCheckpoint stays false.
            visual.InnerMesh = new("InnerMesh", visual.Object, isCheckpoint
                || isDeluxe ? checkpointInnerMesh : innerMesh, defines.LastInnerSection + 1,
                Get(RhythmGameMaterialType.InteractionBendySwitchHoldInner));
            visual.HazeMesh = new(
                "HazeMesh", visual.Object, hazeMesh, defines.LastBaseSection + 1,
                Get(RhythmGameMaterialType.InteractionBendySwitchHoldHaze));
            // For other ribbons RimMesh stays null, which code that uses the rim has to check.
            if (isCheckpoint || isDeluxe)
                visual.RimMesh = new(
                    "RimMesh", visual.Object, rimMesh, defines.LastBaseSection + 1,
                    Get(RhythmGameMaterialType.InteractionBendySwitchHoldRim));
        }
        return visuals;
    }

    Material? Get(RhythmGameMaterialType type) => rhythmGameMaterialProvider.GetMaterial(type);
}
