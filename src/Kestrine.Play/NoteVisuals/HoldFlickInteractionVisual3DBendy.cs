/*
 * Draws a hold that ends in a flick, from a stretchable body, an arrow and two groups of haze.
 * DoAllocations prepares the parts once, SetupForInteraction sizes them for a note, and
 * ActivateForInteraction gives them their materials and shows them. UpdateVisual then shortens the
 * body and pulls the arrow in while the note is held. The lengths are all measured from the note's
 * start, as Speed multiplied by a time difference.
 */
namespace Kestrine.Play.NoteVisuals;

/// <summary>A long tile with an arrow at its far end.</summary>
public sealed class HoldFlickInteractionVisual3DBendy : HoldFlickInteractionVisual
{
    [Authored] RhythmGameMeshElement standardHoldFlickMesh = null!;
    /// <summary>Only shown on notes of an event.</summary>
    [Authored] RhythmGameMeshElement? outlineMesh = null;
    [Authored(Inline = true)] readonly NoteBody body = new();
    [Authored(Inline = true)] readonly FlickArrow arrow = new();
    [Authored(Inline = true)] readonly HoldHaze haze = new();

    protected override INoteLook? Look => body;
    protected override FlickArrow? Arrow => arrow;
    protected override bool HasVFX => true;
    public override float MainVisualLaneWidthScale => standardHoldFlickMesh.WidthScale;

    /// <summary>The distance between the note's start and the arrow while the note isn't held.</summary>
    float ArrowDistance => Speed * (float)(Interaction!.Info.EndExecuteTime - Interaction.Info.StartExecuteTime);
    /// <summary>
    /// Reaches to the visual end, while ArrowDistance reaches to EndExecuteTime. With Speed 10, a
    /// start at 2 s, an execute end at 3 s and a visual end at 3.2 s, the arrow lies at 10 and the
    /// body ends at 12.
    /// </summary>
    float LengthAfterStart =>
        Speed * (float)(Interaction!.Info.VisualSizeInformation.VisualEndTimeInSeconds - Interaction.Info.StartExecuteTime);

    public override void DoAllocations()
    {
        base.DoAllocations();
        // The standard mesh has to come first, since NoteBody.Initialise takes the first part as
        // its Tile. The outline may be null and is then skipped.
        body.Initialise(arrow, standardHoldFlickMesh, outlineMesh);
        haze.Initialise();
        InitialiseEffects(standardHoldFlickMesh.GetScaleForWidth(LaneWidth));
    }

    public override void SetupForInteraction(Interaction interaction)
    {
        base.SetupForInteraction(interaction);
        // For notes outside the event the rim is null. The outline is still in the list of all
        // parts, so Choose hides it if an earlier note had shown it.
        body.Choose(
            interaction.Info.Id, standardHoldFlickMesh, interaction.IsTotaliserEventTile ? outlineMesh : null,
            standardHoldFlickMesh, outlineMesh);
        float width = interaction.VisualWidth, height = standardHoldFlickMesh.GetHeightForWidth(width);
        body.CreateAround(width, LengthBeforeStart, LengthAfterStart, height * outlineHeightScale);
        // The flick's direction and angle come from HeldInteraction, so a note of another type
        // makes this cast throw.
        var swipe = (HeldInteraction)interaction;
        arrow.Create(swipe.FlickDirection, swipe.FlickAngleInDegrees, width, height, trackSplineData!.fullTrackWidth);
        arrow.CreateHaze(width, height * hazeHeightScale);
        haze.Create(
            HazeMaterial, width, LaneWidth, LengthBeforeStart, LengthAfterStart,
            standardHoldFlickMesh.GetHeightForWidth(LaneWidth) * hazeHeightScale);
        PlaceEffects(standardHoldFlickMesh.GetHeightForWidth(LaneWidth));
    }

    public override void ActivateForInteraction(Interaction interaction)
    {
        base.ActivateForInteraction(interaction);
        body.ShowSurface(
            rhythmGameMaterialProvider, gameInteractionData.UseDeluxeInteractionGoldRim, gameInteractionData.GetRimColor(interaction));
        arrow.Appear(new(0, 0, ArrowDistance), GetMaterial(RhythmGameMaterialType.InteractionArrow), ArrowHazeMaterial);
        Appear();
    }

    protected override void UpdateVisual(double songTime)
    {
        base.UpdateVisual(songTime);
        if (takenBeforePerfect == null) return;
        // The remaining length is kept at or above both the near end's unstretched part and
        // LengthBeforeStart. With LengthAfterStart 12 and ArrowDistance 10, a remaining length of
        // 5 puts the arrow at 10 - 7 = 3. A remaining length of 1 would give -1, which becomes 0,
        // so the arrow stops at the note's start.
        var after = Math.Max(GetLengthLeft(songTime, Interaction!.Info.VisualSizeInformation.VisualEndTimeInSeconds),
            Math.Max(body.Tile.MFData!.nonStretchProgressBeforeFullSize, LengthBeforeStart));
        body.Adjust(LengthBeforeStart, after);
        // The arrow moves towards the note's start by the length that the body has lost.
        arrow.MoveTo(new(0, 0, Math.Max(0, ArrowDistance - (LengthAfterStart - after))));
    }

    protected override double GetVisualEndTime(double songTime) => GetHeldEndTime(songTime);

    public override void ShowStart(double songTime, double touchOffset)
    {
        Hold(songTime, touchOffset);
        Flash();
    }

    public override void ShowComplete(double songTime)
    {
        arrow.FlyOff(songTime);
        StartFading(songTime);
    }

    protected override void ShowHaze(bool visible)
    {
        haze.Show(visible);
        arrow.ShowHaze(visible);
    }

    protected override void RefreshGlowColor()
    {
        TintHaze(haze.Any);
        TintHaze(arrow.Haze);
    }
}
