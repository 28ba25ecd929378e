/*
 * Draws a hold note as a stretchable body with a haze, using another tile for checkpoints and an
 * outline for notes with a collectable. SetupForInteraction picks the meshes and builds them at
 * full length, and ActivateForInteraction applies the materials and shows them. Once the note is
 * taken, UpdateVisual shortens the far side on each update, while the part before the start keeps
 * its length.
 */
namespace Kestrine.Play.NoteVisuals;

/// <summary>A long tile. While it is held, its start stays where the finger touched it, and its far end approaches.</summary>
public sealed class HoldInteractionVisual3DBendy : HoldInteractionVisual
{
    [Authored] RhythmGameMeshElement standardHoldMesh = null!;
    /// <summary>Only shown on notes that carry a star.</summary>
    [Authored] RhythmGameMeshElement? controlPointMesh = null;
    [Authored] RhythmGameMeshElement? controlPointOutlineMesh = null;
    /// <summary>
    /// If this is false, ShowSurface gets no rim colour and leaves the rim's material and colour
    /// untouched.
    /// </summary>
    [Authored] bool tintCheckpoint = false;
    [Authored(Inline = true)] readonly NoteBody body = new();
    [Authored(Inline = true)] readonly HoldHaze haze = new();

    protected override INoteLook? Look => body;
    /// <summary>
    /// Uses the standard tile even when a checkpoint shows controlPointMesh.
    /// </summary>
    public override float MainVisualLaneWidthScale => standardHoldMesh.WidthScale;

    public override void DoAllocations()
    {
        base.DoAllocations();
        body.Initialise(null, standardHoldMesh, controlPointMesh, controlPointOutlineMesh);
        haze.Initialise();
        InitialiseEffects(standardHoldMesh.GetScaleForWidth(LaneWidth));
    }

    public override void SetupForInteraction(Interaction interaction)
    {
        base.SetupForInteraction(interaction);
        // A prefab without a checkpoint mesh falls back to the standard tile. The heights below
        // are taken from the chosen tile, so the outline, haze and effects fit it.
        var tile = interaction.IsCheckpoint && controlPointMesh ? controlPointMesh : standardHoldMesh;
        // The tile depends on IsCheckpoint but the rim on CollectableType, so they vary
        // independently. All three meshes are listed so that Choose can hide those left over from
        // another note.
        body.Choose(interaction.Info.Id, tile, interaction.CollectableType == CollectableType.None ? null : controlPointOutlineMesh,
            standardHoldMesh, controlPointMesh, controlPointOutlineMesh);

        // With Speed 10, a start at 2 s and an end at 3.5 s, the body extends 15 beyond the note's
        // start.
        float width = interaction.VisualWidth,
            length = Speed * (float)(interaction.Info.EndExecuteTime - interaction.Info.StartExecuteTime);
        body.CreateAround(width, LengthBeforeStart, length, tile.GetHeightForWidth(width) * outlineHeightScale);
        haze.Create(HazeMaterial, width, LaneWidth, LengthBeforeStart, length, tile.GetHeightForWidth(LaneWidth) * hazeHeightScale);
        PlaceEffects(tile.GetHeightForWidth(LaneWidth));
    }

    public override void ActivateForInteraction(Interaction interaction)
    {
        base.ActivateForInteraction(interaction);
        body.ShowSurface(
            rhythmGameMaterialProvider, gameInteractionData.UseDeluxeInteractionGoldRim,
            tintCheckpoint ? gameInteractionData.GetRimColor(interaction) : null);
        Appear();
    }

    protected override void UpdateVisual(double songTime)
    {
        // Until takenBeforePerfect is set, the body keeps its length from the set-up. Afterwards,
        // if the far end's fixed part is 0.8 long and only 0.3 is left, Adjust gets 0.8.
        base.UpdateVisual(songTime);
        // The end of the body keeps its shape. So the body never gets shorter than this end, even if the player holds the note for too
        // long.
        if (takenBeforePerfect != null)
            body.Adjust(
                LengthBeforeStart,
                Math.Max(GetLengthLeft(songTime, Interaction!.Info.EndExecuteTime), body.Tile.MFData!.nonStretchProgressAfterFullSize));
    }

    protected override double GetVisualEndTime(double songTime) => GetHeldEndTime(songTime);

    public override double GetVisibleEndTime(double songTime) => GetHoldVisibleEndTime(songTime);
    public override Vector3 GetCollectablePosition(double songTime) => GetCollectablePositionAlong(songTime);

    public override void ShowStart(double songTime, double touchOffset)
    {
        Hold(songTime, touchOffset);
        // In NoteBody.Flash, a false lightsTile still lights the rim but leaves the tile, its glow
        // and the arrow as they were.
        Flash(lightsTile: ShowsHits);
    }

    public override void ShowComplete(double songTime) => FadeAway(songTime);

    protected override void ShowHaze(bool visible) => haze.Show(visible);
    protected override void RefreshGlowColor() => TintHaze(haze.Any);
}
