using Vantor.Graphics;

namespace Kestrine.Game.Play.Visuals;

/// <summary>A note's tile, with the rim and the arrow that it may wear. They light up, fail and fade together.</summary>
sealed class NoteBody(FlickArrow? arrow = null) : INoteLook
{
    RhythmGameMeshElement? rim;
    Material? hitMaterial;

    public RhythmGameMeshElement Tile { get; private set; } = null!;

    /// <summary>Of the parts that a note has for all occasions, only the chosen ones are seen.</summary>
    public void Choose(RhythmGameMeshElement tile, RhythmGameMeshElement? rim, params ReadOnlySpan<RhythmGameMeshElement?> all)
    {
        (Tile, this.rim) = (tile, rim);
        foreach (RhythmGameMeshElement? part in all)
            if (part) part.Object.Active = part == tile || part == rim;
    }

    /// <summary>As it comes down the track. Without a colour the rim stays as it was authored.</summary>
    public void ShowSurface(RhythmGameMaterialProvider? materials, bool isDeluxe, Color? rimColor)
    {
        Material? Get(RhythmGameMaterialType type) => materials ? materials.GetMaterial(type) : null;
        hitMaterial = Get(RhythmGameMaterialType.InteractionBendyHit);
        Show(Tile, Get(isDeluxe ? RhythmGameMaterialType.InteractionDeluxeBendy : RhythmGameMaterialType.InteractionBendy), Color.White, 0);
        if (rim && rimColor is { } color) Show(rim, Get(RhythmGameMaterialType.InteractionCheckPointOutline), color.WithAlpha(1), 0);
    }

    public void Flash()
    {
        Show(Tile, hitMaterial, Color.White, 1);
        if (rim) Show(rim, hitMaterial, Color.White, 1);
        arrow?.Flash();
    }

    public void ShowMissed(Color color)
    {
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
            if (Tile.Alpha != value) Tile.Alpha = value;
            if (rim && rim.Alpha != value) rim.Alpha = value;
            arrow?.Alpha = value;
        }
    }

    public void Create(float width, float height, float rimOffset)
    {
        Tile.CreateMesh(width, height, 0);
        if (rim) rim.CreateMesh(width, height, rimOffset);
    }

    /// <summary>Lays the middle of both where the note starts.</summary>
    public void CreateAround(float width, float before, float after, float rimOffset)
    {
        Tile.CreateMeshWithFractionOfMeshCentered(0.5f, width, before, after, 0);
        if (rim) rim.CreateMeshWithFractionOfMeshCentered(0.5f, width, before, after, rimOffset);
    }

    public void Adjust(float before, float after)
    {
        Tile.AdjustMeshWithFractionOfMeshCentered(before, after);
        if (rim) rim.AdjustMeshWithFractionOfMeshCentered(before, after);
    }
}
