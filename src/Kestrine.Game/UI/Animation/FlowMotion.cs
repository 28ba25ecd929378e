namespace Kestrine.Game.UI.Animation;

/// <summary>The sequencer that every screen, button and widget of the game is animated with.</summary>
public sealed class FlowMotion : AnimSequencer<FlowMotionStep>
{
    bool checkedCanvasLink;

    protected override void OnEnabled()
    {
        // One that never ends would go on behind a closed screen.
        if (!checkedCanvasLink && Settings is { Activation: ActivationTriggers.OnEnable, LoopSettings: { Enabled: true, LoopCount: < 0 } })
            AutoUiScreenCanvasLink.EnsureAttachedToFlowMotion(this);
        checkedCanvasLink = true;
        base.OnEnabled();
    }
}

public sealed class FlowMotionStep : AnimSequencerStep
{
    protected override bool UseSerializedReferenceFields() => true;
}
