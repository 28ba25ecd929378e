namespace Kestrine.Play.NoteVisuals;

/// <summary>
/// A note's tile with its parts: the glow around it, and the rim and the arrow that some notes have. All of them light up, change their
/// look after a miss, and fade together.
/// </summary>
public sealed class NoteBody : INoteLook
{
    /// <summary>How much a hit tile and its glow grow while they fade.</summary>
    const float Burst = 0.2f, GlowBurst = 1;
    const float GlowAlpha = 0.75f;

    /// <summary>The glow below the tile. It extends as far beyond the tile's ends as beyond its sides.</summary>
    [Authored] readonly RhythmGameMeshElement? glowMesh = null;

    RhythmGameMeshElement? rim;
    FlickArrow? arrow;
    Material? hitMaterial;
    float glowReach, glowStrength;
    bool isLit;

    public RhythmGameMeshElement Tile { get; private set; } = null!;

    public void Initialise(FlickArrow? arrow, params ReadOnlySpan<RhythmGameMeshElement?> parts)
    {
        this.arrow = arrow;
        arrow?.Initialise();
        foreach (var part in parts) if (part) part.Initialise();
        if (glowMesh) glowMesh.Initialise();
        Tile = parts[0]!;
    }

    /// <summary>Shows the chosen tile and rim, and hides all others that the note's prefab has.</summary>
    /// <param name="place">The note's number in the song. It is the sorting order, so that a hold's end lies under the next tile.</param>
    public void Choose(
        int place, RhythmGameMeshElement tile, RhythmGameMeshElement? rim, params ReadOnlySpan<RhythmGameMeshElement?> all)
    {
        Tile = tile;
        this.rim = rim;
        foreach (var part in all)
        {
            if (!part) continue;
            part.Object.Active = part == tile || part == rim;
            part.MeshRenderer.SortingOrder = place;
        }
    }

    /// <summary>
    /// Gives the note the look that it has before it is touched. If no colour is given, the rim keeps its authored colour.
    /// </summary>
    public void ShowSurface(RhythmGameMaterialProvider? materials, bool isDeluxe, Color? rimColor)
    {
        Material? Get(RhythmGameMaterialType type) => materials ? materials.GetMaterial(type) : null;
        isLit = false;
        glowStrength = GlowAlpha;
        hitMaterial = Get(RhythmGameMaterialType.InteractionBendyHit);
        Show(Tile, Get(isDeluxe ? RhythmGameMaterialType.InteractionDeluxeBendy : RhythmGameMaterialType.InteractionBendy), Color.White, 0);
        if (rim && rimColor is { } color) Show(rim, Get(RhythmGameMaterialType.InteractionCheckPointOutline), color.WithAlpha(1), 0);
    }

    public void Flash(bool lightsTile)
    {
        if (rim) Show(rim, hitMaterial, Color.White, 1);
        if (!lightsTile) return;
        isLit = true;
        glowStrength = 1;
        Show(Tile, hitMaterial, Color.White, 1);
        arrow?.Flash();
    }

    public void ShowMissed(Color color)
    {
        isLit = false;
        glowStrength = 0;
        color.A = Tile.Alpha;
        Show(Tile, null, color, 1);
        if (rim) Show(rim, null, color, 1);
    }

    static void Show(RhythmGameMeshElement element, Material? material, Color color, float overrideColor)
    {
        element.SetMaterial(material);
        element.OverrideColorFloat = overrideColor;
        element.Color = color;
    }

    public float Alpha
    {
        set
        {
            SetAlpha(Tile, value, Burst);
            if (rim) SetAlpha(rim, value, Burst);
            if (glowMesh) SetAlpha(glowMesh, value * glowStrength, GlowBurst);
            arrow?.Alpha = value;

            void SetAlpha(RhythmGameMeshElement part, float alpha, float burst)
            {
                if (part.Alpha != alpha) part.Alpha = alpha;
                part.Object.LocalScale = isLit ? new(1 + burst * (1 - value)) : Vector3.One;
            }
        }
    }

    public void Create(float width, float height, float rimOffset)
    {
        Tile.CreateMesh(width, height, 0);
        if (rim) rim.CreateMesh(width, height, rimOffset);
        if (glowMesh) glowMesh.CreateMesh(width, height + 2 * GetGlowReach(width), 0);
    }

    /// <summary>Creates the tile's meshes. The middle of each mesh's second unstretchable band lies at the note's start.</summary>
    public void CreateAround(float width, float before, float after, float rimOffset)
    {
        CreateAround(Tile, width, before, after, 0);
        if (rim) CreateAround(rim, width, before, after, rimOffset);
        if (glowMesh) CreateAround(glowMesh, width, before + GetGlowReach(width), after + GetGlowReach(width), 0);
    }

    static void CreateAround(RhythmGameMeshElement part, float width, float before, float after, float upOffset) =>
        part.CreateMeshWithFractionOfMeshCentered(part.GetCenterProgressFractionOfFixedArea(1), width, before, after, upOffset);

    public void Adjust(float before, float after)
    {
        Tile.AdjustMeshWithFractionOfMeshCentered(before, after);
        if (rim) rim.AdjustMeshWithFractionOfMeshCentered(before, after);
        if (glowMesh) glowMesh.AdjustMeshWithFractionOfMeshCentered(before + glowReach, after + glowReach);
    }

    float GetGlowReach(float width) => glowReach = glowMesh!.GetReachBeyond(Tile, width);
}
