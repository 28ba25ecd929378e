/*
 * Builds the five surfaces that ribbons share, and hands them out wrapped in visuals. Setup must
 * run before CreateMeshes, which passes on the meshes stored by it. Shapes are given in widths of
 * a tile until Finish scales their heights. Each row of vertices only names a section of the path
 * and a share of its length, so one mesh serves paths of different shapes. The body, rim and haze
 * count sections alike; the inner line has its own count.
 */
using static Kestrine.Game.Play.Visuals.Ribbons.RhythmGameSplineVisualDefines;

namespace Kestrine.Game.Play.Visuals.Ribbons;

/// <summary>Makes ribbons. All of them have the same surfaces, which a builder lays along their paths.</summary>
public sealed class RhythmGameSplineMeshFactory(RhythmGameSplineVisualDefines defines, RhythmGameMaterialProvider rhythmGameMaterialProvider)
{
    // In widths of a tile, as of straight notes.
    internal const float Height = 0.12f, DotRadius = 0.17f, HazeReach = 0.23f;
    const float Radius = 0.22f, Bevel = 0.05f, Softness = 0.05f, RimWidth = 0.07f, HazeDepth = 0.15f;
    const int CapSteps = 5;

    static readonly Color porcelain = Color.FromRgba(0xFFFBF6FF), shade = Color.FromRgba(0xB79AB8FF), coral = Color.FromRgba(0xFF6B5EFF), amber = Color.FromRgba(0xFFC14DFF);

    Mesh baseMesh = null!, rimMesh = null!, innerMesh = null!, checkpointInnerMesh = null!, hazeMesh = null!;

    /// <summary>
    /// Both numbers are the index of the last section, so the count passed on with a mesh is one
    /// more. With 3 repeated inner sections the last index is 4 and the count 5, as each end has a
    /// section too.
    /// </summary>
    int LastBaseSection => defines.LastBaseSection;
    int LastInnerSection => defines.NumRepeatInnerSectionsToCreate + 1;

    /// <summary>When the track is there.</summary>
    public void Setup()
    {
        // The left half climbs from the track to the top, and the right half is reversed to come
        // down again. The eight points thus run from 0 to 1 across, as the strips between rows
        // need.
        baseMesh = AddBody(new(BaseMeshDefaultDepthValue, [.. HalfBody(0.5f, 1), .. HalfBody(0.5f, -1).Reverse()]), hasWalls: true).Finish(defines.TileWidth);
        // Two points share each inner border, at 0.07 and 0.93, one opaque and one clear. The rim
        // therefore stops sharply instead of fading towards the middle.
        rimMesh = AddBody(new(RimMeshDepthValue, FlatEdge(0, 1), FlatEdge(RimWidth, 1), FlatEdge(RimWidth, 0), FlatEdge(1 - RimWidth, 0), FlatEdge(1 - RimWidth, 1), FlatEdge(1, 1)), hasWalls: false)
            .Finish(defines.TileWidth);
        innerMesh = AddInner(coral).Finish(defines.TileWidth);
        checkpointInnerMesh = AddInner(amber).Finish(defines.TileWidth);
        hazeMesh = AddHaze().Finish(defines.TileWidth);
    }

    public RhythmGameSplineVisual[] CreateMeshes(int numMeshes, bool isDeluxe, bool isCheckpoint)
    {
        var visuals = new RhythmGameSplineVisual[numMeshes];
        for (int i = 0; i < numMeshes; i++)
        {
            RhythmGameSplineVisual visual = visuals[i] = new SceneObject("SplineMesh").Add<RhythmGameSplineVisual>();
            visual.IsCheckpoint = isCheckpoint;
            visual.BaseMesh = new("BaseMesh", visual.Object, baseMesh, LastBaseSection + 1, Get(RhythmGameMaterialType.InteractionBendySwitchHoldBase));
            // Deluxe ribbons share the amber inner line of checkpoints, and only these two sorts
            // get a rim; on others RimMesh is left unset.
            visual.InnerMesh = new("InnerMesh", visual.Object, isCheckpoint || isDeluxe ? checkpointInnerMesh : innerMesh, LastInnerSection + 1,
                Get(RhythmGameMaterialType.InteractionBendySwitchHoldInner));
            visual.HazeMesh = new("HazeMesh", visual.Object, hazeMesh, LastBaseSection + 1, Get(RhythmGameMaterialType.InteractionBendySwitchHoldHaze));
            if (isCheckpoint || isDeluxe)
                visual.RimMesh = new("RimMesh", visual.Object, rimMesh, LastBaseSection + 1, Get(RhythmGameMaterialType.InteractionBendySwitchHoldRim));
        }
        return visuals;
    }

    Material? Get(RhythmGameMaterialType type) => rhythmGameMaterialProvider.GetMaterial(type);

    /// <summary>From the track up to the middle of the top.</summary>
    static IEnumerable<RibbonEdge> HalfBody(float middle, int side)
    {
        // The normal swings from sideways at 0 to straight up at 1. At 0.5 it leans halfway, which
        // makes the bevel between the wall and the top look round.
        Vector3 outwards = new(0, 0, side);
        RibbonEdge At(float inset, float height, float up, Color color) =>
            new(middle + (inset - 0.5f) * side, height, Vector3.Normalize(outwards * (1 - up) + Vector3.UnitY * up), color);
        yield return At(0, 0, 0, shade);
        yield return At(0, Height - Bevel, 0, shade);
        yield return At(Bevel * 0.3f, Height - Bevel * 0.3f, 0.5f, Color.Lerp(shade, porcelain, 0.7f));
        yield return At(Bevel, Height, 1, porcelain);
    }

    static RibbonEdge FlatEdge(float across, float alpha) => new(across, Height, Vector3.UnitY, Color.White.WithAlpha(alpha));

    /// <summary>Round at both ends, with a row at the end of each section between them.</summary>
    RibbonMesh AddBody(RibbonMesh mesh, bool hasWalls)
    {
        // The cap's length in tile widths turns a distance from the tip into a share of the
        // section. With a cap of 0.5, the curve's end at 0.22 lies at 0.44 of it.
        float length = defines.CapLength / defines.TileWidth;
        // Two rows at the same place, on the track and at full height, close the blunt tip. The
        // next row repeats their place with the surface's own normals, so the edge stays crisp.
        if (hasWalls) mesh.AddRow(0, 0, GetCapWidth(0), 0, ahead: -1, isWall: true).AddRow(0, 0, GetCapWidth(0), ahead: -1, isWall: true);
        for (int step = 0; step <= CapSteps; step++)
        {
            float at = GetCapPlace(step);
            // Rows nearer to the tip than the rim's width are filled in, so that the rim also
            // crosses the ribbon's end. These are steps 0 to 2, at 0, 0.011 and 0.042; step 3, at
            // 0.091, is open in the middle.
            mesh.AddRow(0, at / length, GetCapWidth(at), ahead: -GetCapTurn(step), isSolid: at < RimWidth);
        }
        for (int section = 1; section < LastBaseSection; section++) mesh.AddRow(section, 1);
        for (int step = CapSteps; step >= 0; step--)
        {
            float at = GetCapPlace(step);
            mesh.AddRow(LastBaseSection, 1 - at / length, GetCapWidth(at), ahead: GetCapTurn(step), isSolid: at < RimWidth);
        }
        if (hasWalls) mesh.AddRow(LastBaseSection, 1, GetCapWidth(0), ahead: 1, isWall: true).AddRow(LastBaseSection, 1, GetCapWidth(0), 0, ahead: 1, isWall: true);
        return mesh;
    }

    static float GetCapPlace(int step) => Radius * (1 - MathF.Cos(step / (float)CapSteps * MathF.PI / 2));
    static float GetCapTurn(int step) => MathF.Cos(step / (float)CapSteps * MathF.PI / 2);
    /// <summary>
    /// Two rounded corners with a straight piece between them: 0.56 wide at the tip, 0.916 at step
    /// 3, and the full 1 once a radius behind it.
    /// </summary>
    static float GetCapWidth(float at) => 1 - 2 * Radius + 2 * MathF.Sqrt(Radius * Radius - (Radius - at) * (Radius - at));

    RibbonMesh AddInner(Color color)
    {
        RibbonEdge At(float across, float alpha) => new(across, Height, Vector3.UnitY, color.WithAlpha(alpha));
        RibbonMesh mesh = new(InnerMeshDepthValue, At(0.5f - DotRadius - Softness, 0), At(0.5f - DotRadius, 1), At(0.5f + DotRadius, 1), At(0.5f + DotRadius + Softness, 0));
        // The first cap takes half of section 0, whose other half is straight. The last cap takes
        // its whole section, running from 0 to 1 as its width shrinks to nothing.
        for (int step = 0; step <= CapSteps; step++) mesh.AddRow(0, GetRoundPlace(step) / 2, GetRoundWidth(step));
        for (int section = 0; section < LastInnerSection; section++) mesh.AddRow(section, 1);
        for (int step = CapSteps; step >= 0; step--) mesh.AddRow(LastInnerSection, 1 - GetRoundPlace(step), GetRoundWidth(step));
        return mesh;
    }

    static float GetRoundPlace(int step) => 1 - MathF.Cos(step / (float)CapSteps * MathF.PI / 2);
    static float GetRoundWidth(int step) => MathF.Sin(step / (float)CapSteps * MathF.PI / 2);

    /// <summary>Light along the body's edge, all around it.</summary>
    RibbonMesh AddHaze()
    {
        const int steps = 12;
        float capLength = defines.CapLength / defines.TileWidth, length = HazeReach + capLength;
        RibbonMesh mesh = new(0);
        // Section 0 is spread over the reach beyond the body as well as the cap. With a cap of 0.5
        // the rows go from -0.23 to 0.5, and step 6 stands at 0.135.
        for (int step = 0; step <= steps; step++) mesh.AddRow(0, step / (float)steps, GetHazeEdges(step / (float)steps * length - HazeReach));
        for (int section = 1; section < LastBaseSection; section++) mesh.AddRow(section, 1, GetHazeEdges(capLength));
        for (int step = steps; step >= 0; step--) mesh.AddRow(LastBaseSection, 1 - step / (float)steps, GetHazeEdges(step / (float)steps * length - HazeReach));
        return mesh;
    }

    /// <summary>So far from the end of the body: clear outside, brightest on its edge, clear again inside.</summary>
    static RibbonEdge[] GetHazeEdges(float at)
    {
        // Beyond the end, and just behind it, the light runs right across.
        float edge = Math.Clamp(1 + at / HazeReach, 0, 1), inside = at < 0 ? edge : Math.Max(0, 1 - at / HazeDepth);
        // From left to right, as the strips expect. At -0.115 the edge and the inside both have
        // half the light; at 0.075 the edge has all of it and the inside half; from 0.15 on the
        // inside is clear.
        return [At(HazeReach, 0, -1), At(0, edge, -1), At(-HazeDepth, inside, -1), At(-HazeDepth, inside, 1), At(0, edge, 1), At(HazeReach, 0, 1)];

        RibbonEdge At(float outwards, float alpha, int side)
        {
            float radius = Radius + outwards, ahead = Math.Max(0, Radius - at);
            // Where a row lies beyond the reach of the corner's arc, the root is held at 0 and the
            // point stays at the corner's centre line.
            float aside = 0.5f - Radius + MathF.Sqrt(Math.Max(0, radius * radius - ahead * ahead));
            // Dividing by 1.46 fits the haze, wider than the tile by its reach on both sides, into
            // 0 to 1. The tile's own edges then lie at about 0.16 and 0.84.
            return new(0.5f + side * aside / (1 + 2 * HazeReach), Height, Vector3.UnitY, Color.White.WithAlpha(alpha));
        }
    }
}
