/*
 * Draws a switch hold as a bent ribbon without an arrow. Activation makes the visual appear, and
 * UpdateVisual then moves the ribbon through splineVisualElement and refreshes rim, haze and glow.
 * The haze is shown while the note isn't touched. Completion simply fades the visual, and Cleanup
 * releases the listeners through the base class before it cleans up the ribbon element.
 */
using Kestrine.Play.NoteVisuals.Ribbons;

namespace Kestrine.Play.NoteVisuals;

/// <summary>A ribbon that leads from lane to lane. It moves with the song until its end has reached the perfect line.</summary>
public sealed class SwitchHoldInteractionVisual3DBendy : SwitchHoldInteractionVisual
{
    [Authored] RhythmGameSplineVisualElement splineVisualElement = null!;
    [Authored] bool tintCheckpoint = false;

    protected override INoteLook? Look => splineVisualElement;
    /// <summary>
    /// Becomes false as soon as the note is touched, and UpdateVisual passes this on to the haze.
    /// </summary>
    protected override bool HasVFX => base.HasVFX && Interaction is SwitchInteraction { IsTouching: false };

    public override void ActivateForInteraction(Interaction interaction)
    {
        base.ActivateForInteraction(interaction);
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
        // When Follow returns false, the rest is skipped and the ribbon's colours and haze stay as
        // they are.
        if (!splineVisualElement.Follow((SwitchInteraction)Interaction!, songTime)) return;
        // Needs both the authored switch and a checkpoint note. Otherwise the rim colour isn't
        // touched here.
        if (tintCheckpoint && Interaction is { IsCheckpoint: true }) splineVisualElement.RimColor = gameInteractionData.CheckpointColor;
        ShowHaze(HasVFX);
        RefreshGlowColor();
    }

    public override float GetInteractionPerfectLineSplineProgress(double songTime) => GetRibbonProgress(songTime);
    public override double GetVisibleEndTime(double songTime) => GetHoldVisibleEndTime(songTime);
    public override Vector3 GetCollectablePosition(double songTime) => GetCollectablePositionAlong(songTime);

    public override void ShowStart(double songTime, double touchOffset) => ShowRibbonTaken(songTime);

    public override void ShowComplete(double songTime) => FadeAway(songTime);

    protected override void ShowHaze(bool visible) => splineVisualElement.HazeMeshEnabled = visible;
    protected override void RefreshGlowColor() => splineVisualElement.SetHazeColour(GlowColor);
}
