/*
 * Builds and animates a flick note from two parts, the body and the arrow, which the base class
 * also reaches through Look and Arrow. DoAllocations prepares both for reuse, SetupForInteraction
 * fits them to a particular note, and ActivateForInteraction gives them their materials and makes
 * them appear. ShowStart and ShowComplete then react to the player.
 */
namespace Kestrine.Play.NoteVisuals;

/// <summary>A tile with an arrow. When touched, the tile lights up. When swiped, the arrow flies off and the tile fades.</summary>
public sealed class FlickInteractionVisual3DBendy : FlickInteractionVisual
{
    /// <summary>The arrow's maximum length, as a fraction of the tile's length.</summary>
    const float LongestArrow = 0.7f;

    [Authored] RhythmGameMeshElement interactionBodyMesh = null!;
    /// <summary>Only shown on notes of an event.</summary>
    [Authored] RhythmGameMeshElement? outlineMesh = null;
    [Authored(Inline = true)] readonly NoteBody body = new();
    [Authored(Inline = true)] readonly FlickArrow arrow = new();

    protected override INoteLook? Look => body;
    protected override FlickArrow? Arrow => arrow;
    protected override bool HasVFX => true;
    /// <summary>
    /// CollectableVisual multiplies the note's width by this to fit its icon to the tile.
    /// </summary>
    public override float MainVisualLaneWidthScale => interactionBodyMesh.WidthScale;

    public override void DoAllocations()
    {
        base.DoAllocations();
        body.Initialise(arrow, interactionBodyMesh, outlineMesh);
        InitialiseEffects(interactionBodyMesh.GetScaleForWidth(LaneWidth));
    }

    public override void SetupForInteraction(Interaction interaction)
    {
        base.SetupForInteraction(interaction);
        // This height follows from the mesh's proportions at the note's width. It scales the
        // outline, haze and arrow, while the tile's own length is the interaction's VisualHeight.
        float width = interaction.VisualWidth, height = interactionBodyMesh.GetHeightForWidth(width);
        body.Choose(
            interaction.Info.Id, interactionBodyMesh, interaction.IsTotaliserEventTile ? outlineMesh : null,
            interactionBodyMesh, outlineMesh);
        body.Create(width, interaction.VisualHeight, height * outlineHeightScale);
        // The cast throws for any other kind of interaction, so this visual can serve flicks only.
        var swipe = (FlickInteraction)interaction;
        // The arrow's room depends on the tile's length: a tile 2 units long leaves at most 1.4
        // for it.
        arrow.Create(
            swipe.FlickDirection, swipe.FlickAngleInDegrees, width, height, trackSplineData!.fullTrackWidth,
            room: interaction.VisualHeight * LongestArrow);
        LayAround(arrow.Haze, interactionBodyMesh, height * hazeHeightScale);
        PlaceEffects(interactionBodyMesh.GetHeightForWidth(LaneWidth));
    }

    public override void ActivateForInteraction(Interaction interaction)
    {
        base.ActivateForInteraction(interaction);
        body.ShowSurface(
            rhythmGameMaterialProvider, gameInteractionData.UseDeluxeInteractionGoldRim, gameInteractionData.GetRimColor(interaction));
        arrow.Appear(Vector3.Zero, GetMaterial(RhythmGameMaterialType.InteractionArrow), ArrowHazeMaterial);
        Appear();
    }

    /// <summary>
    /// The end equals the start because a flick has no held stretch to draw.
    /// </summary>
    protected override double GetVisualEndTime(double songTime) => GetVisualStartTime(songTime);

    /// <summary>Lets the tile flash. The note keeps moving until it is swiped.</summary>
    public override void ShowStart(double songTime, double touchOffset) => Flash();

    public override void ShowComplete(double songTime)
    {
        // Positive for an early swipe and negative for a late one: with the perfect time at 12.0,
        // a swipe at 11.9 gives 0.1.
        takenBeforePerfect = Interaction!.TimeForPerfect - songTime;
        arrow.FlyOff(songTime);
        FadeAway(songTime);
    }

    /// <summary>
    /// The haze belongs to the arrow here, so showing and tinting it both go there and not to the
    /// body.
    /// </summary>
    protected override void ShowHaze(bool visible) => arrow.ShowHaze(visible);
    protected override void RefreshGlowColor() => TintHaze(arrow.Haze);
}
