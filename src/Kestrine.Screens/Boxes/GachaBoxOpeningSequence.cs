namespace Kestrine.Screens.Boxes;

/// <summary>A crate on the stage. It falls, shakes, bursts open, and leaves.</summary>
public sealed class GachaBoxOpeningSequence : UIElement
{
    [Authored] GachaBox2DElement visual = null!;
    [Authored] FlowMotion dropDown = null!, unlock = null!, flingOpen = null!, leave = null!;

    public FlowMotion DropDown => dropDown;
    public FlowMotion Unlock => unlock;
    public FlowMotion FlingOpen => flingOpen;
    public FlowMotion Leave => leave;

    /// <summary>Closed again, and on its place.</summary>
    public void Setup(BoxOpeningVisual? visualSetup)
    {
        foreach (var motion in (FlowMotion[])[leave, flingOpen, unlock, dropDown]) motion.RestoreToOriginalState();
        visual.Setup(visualSetup);
    }
}
