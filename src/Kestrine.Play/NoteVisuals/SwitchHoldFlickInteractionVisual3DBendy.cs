/*
 * Draws a switch hold with a flick as a bent ribbon plus an arrow that shows the flick's
 * direction. The arrow is initialised in DoAllocations, shaped for the note in
 * SetupForInteraction, and placed in ActivateForInteraction. From then on UpdateVisual lets the
 * ribbon follow the song and refreshes the glow, which ribbon and arrow share. On completion or a
 * miss the arrow flies off while the visual fades.
 */
using Kestrine.Play.NoteVisuals.Ribbons;

namespace Kestrine.Play.NoteVisuals;

/// <summary>A ribbon that leads from lane to lane, with an arrow at its end.</summary>
public sealed class SwitchHoldFlickInteractionVisual3DBendy : SwitchHoldFlickInteractionVisual
{
    [Authored] RhythmGameSplineVisualElement splineVisualElement = null!;
    [Authored(Inline = true)] readonly FlickArrow arrow = new();

    [Inject] readonly RhythmGameSplineVisualDefines visualDefines = null!;

    protected override INoteLook? Look => splineVisualElement;
    protected override FlickArrow? Arrow => arrow;
    /// <summary>
    /// The glow goes out while the player touches the note. The pattern also fails if there is no
    /// interaction, so this is false then too.
    /// </summary>
    protected override bool HasVFX => base.HasVFX && Interaction is SwitchInteraction { IsTouching: false };

    public override void DoAllocations()
    {
        base.DoAllocations();
        arrow.Initialise();
        splineVisualElement.Arrow = arrow;
    }

    public override void SetupForInteraction(Interaction interaction)
    {
        base.SetupForInteraction(interaction);
        // The flick's direction and angle come from HeldInteraction, so another kind of
        // interaction would throw here.
        var swipe = (HeldInteraction)interaction;
        arrow.Create(
            swipe.FlickDirection, swipe.FlickAngleInDegrees, interaction.VisualWidth, visualDefines.Height,
            trackSplineData!.fullTrackWidth);
        // The haze has the arrow's width and differs in height by hazeHeightScale.
        arrow.CreateHaze(interaction.VisualWidth, visualDefines.Height * hazeHeightScale);
    }

    public override void ActivateForInteraction(Interaction interaction)
    {
        base.ActivateForInteraction(interaction);
        // The arrow stays on the lane in which the charted path ends, even if the finger is on another lane.
        var length = interaction.Info.EndExecuteTime - interaction.Info.StartExecuteTime;
        // The spline is read at the time since the note's start, not at the song time. For a note
        // from 10 to 12 it is read at 2, and with a Speed of 5 the arrow is placed 2 * 5 = 10
        // units along z.
        var side = ((SwitchInteraction)interaction).ReferenceSpline.CreatePositionAtTime(length).Position.Point.pos.X;
        arrow.Appear(new(side, 0, Speed * (float)length), GetMaterial(RhythmGameMaterialType.InteractionArrow), ArrowHazeMaterial);
        Appear();
    }

    public override void Cleanup()
    {
        base.Cleanup();
        splineVisualElement.Cleanup();
    }

    protected override void UpdateVisual(double songTime)
    {
        base.UpdateVisual(songTime);
        // If Follow returns false, haze and glow colour keep their last state in this update.
        if (!splineVisualElement.Follow((SwitchInteraction)Interaction!, songTime)) return;
        // Evaluated in each such update because IsTouching can change during the hold.
        ShowHaze(HasVFX);
        RefreshGlowColor();
    }

    public override float GetInteractionPerfectLineSplineProgress(double songTime) => GetRibbonProgress(songTime);
    public override double GetVisibleEndTime(double songTime) => GetHoldVisibleEndTime(songTime);
    public override Vector3 GetCollectablePosition(double songTime) => GetCollectablePositionAlong(songTime);

    public override void ShowStart(double songTime, double touchOffset) => ShowRibbonTaken(songTime);

    public override void ShowComplete(double songTime)
    {
        arrow.FlyOff(songTime);
        FadeAway(songTime);
    }

    /// <summary>The arrow flies off even after a miss, to show the direction in which the finger should have moved.</summary>
    public override void SoftFail(double songTime)
    {
        base.SoftFail(songTime);
        ShowComplete(songTime);
    }

    protected override void ShowHaze(bool visible)
    {
        // Ribbon and arrow are switched together, so that neither glows alone.
        splineVisualElement.HazeMeshEnabled = visible;
        arrow.ShowHaze(visible);
    }

    protected override void RefreshGlowColor()
    {
        splineVisualElement.SetHazeColour(GlowColor);
        TintHaze(arrow.Haze);
    }
}
