/*
 * Draws a tap note as a flat tile with an optional outline, haze and hit effect. DoAllocations
 * hands the meshes to the NoteBody, SetupForInteraction chooses and sizes the tile that suits the
 * note, and ActivateForInteraction gives it its surface and shows it. ShowComplete notes how early
 * or late the tap was, flashes if hits are shown, and fades the visual.
 */
namespace Kestrine.Play.NoteVisuals;

/// <summary>A tile. When it is hit, it stops, flashes and fades.</summary>
public sealed class TapInteractionVisual3DBendy : TapInteractionVisual
{
    [Authored] RhythmGameMeshElement standardTapMesh = null!;
    /// <summary>Only shown on notes that carry a star or an event's tile.</summary>
    [Authored] RhythmGameMeshElement? controlPointMesh = null;
    [Authored] RhythmGameMeshElement? controlPointOutlineMesh = null;
    [Authored] RhythmGameMeshElement? hazeMesh = null;
    /// <summary>An effect that is shown for the best hits. It is hidden again when the visual gets another note.</summary>
    [Authored] SceneObject? perfectPlusObj = null;
    [Authored] bool tintCheckpoint = false;
    [Authored(Inline = true)] readonly NoteBody body = new();

    protected override INoteLook? Look => body;
    protected override bool HasVFX => base.HasVFX && Interaction is { IsTotaliserEventTile: false };
    public override float MainVisualLaneWidthScale => standardTapMesh.WidthScale;
    /// <summary>
    /// Measured on the standard tile at lane width, whichever tile the note shows.
    /// </summary>
    public override float GetOverlayUpOffset() => standardTapMesh.GetHeightForWidth(LaneWidth);
    /// <summary>
    /// Reads Alpha but writes AlphaMultiplier, so the value read needn't be the one last set.
    /// </summary>
    public override float ForceAlpha { get => Alpha; set => AlphaMultiplier = value; }
    public override float ForceFlash { get => body.Tile.OverrideColorFloat; set => body.Tile.OverrideColorFloat = value; }

    public override void DoAllocations()
    {
        base.DoAllocations();
        body.Initialise(null, standardTapMesh, controlPointMesh, controlPointOutlineMesh, hazeMesh);
        InitialiseEffects(standardTapMesh.GetScaleForWidth(LaneWidth));
    }

    public override void SetupForInteraction(Interaction interaction)
    {
        base.SetupForInteraction(interaction);
        if (perfectPlusObj) perfectPlusObj.Active = false;
        var carriesSomething = interaction.CollectableType != CollectableType.None;
        // A note that carries something falls back to the standard tile if no control point mesh
        // is authored. Its outline is chosen separately below, so it can still be shown around the
        // standard tile.
        var tile = carriesSomething && controlPointMesh ? controlPointMesh : standardTapMesh;
        body.Choose(
            interaction.Info.Id, tile, carriesSomething ? controlPointOutlineMesh : null,
            standardTapMesh, controlPointMesh, controlPointOutlineMesh);
        body.Create(
            interaction.VisualWidth, interaction.VisualHeight, tile.GetHeightForWidth(interaction.VisualWidth) * outlineHeightScale);

        // Effects and haze use the tile's height at lane width, while the outline above uses its
        // height at the note's own width.
        var height = tile.GetHeightForWidth(LaneWidth);
        PlaceEffects(height);
        // The haze is optional. The rest of the setup has to stay above this return, or it would
        // be skipped for visuals without one.
        if (!hazeMesh) return;
        hazeMesh.SetMaterial(HazeMaterial);
        LayAround(hazeMesh, tile, height * hazeHeightScale);
    }

    public override void ActivateForInteraction(Interaction interaction)
    {
        base.ActivateForInteraction(interaction);
        // Without tintCheckpoint the rim colour is null, so no colour of the note's own is passed
        // on.
        body.ShowSurface(
            rhythmGameMaterialProvider, gameInteractionData.UseDeluxeInteractionGoldRim,
            tintCheckpoint ? gameInteractionData.GetRimColor(interaction) : null);
        Appear();
    }

    /// <summary>
    /// A tap has no duration, so its end coincides with its start.
    /// </summary>
    protected override double GetVisualEndTime(double songTime) => GetVisualStartTime(songTime);

    public override void ShowComplete(double songTime)
    {
        // Positive for an early tap and negative for a late one: with the perfect time at 10, a
        // tap at 9.95 gives 0.05 and one at 10.03 gives -0.03.
        takenBeforePerfect = Interaction!.TimeForPerfect - songTime;
        if (ShowsHits) Flash();
        FadeAway(songTime);
    }

    protected override void ShowHaze(bool visible)
    {
        if (hazeMesh) hazeMesh.Object.Active = visible;
    }

    protected override void RefreshGlowColor() => TintHaze(hazeMesh);
}
