namespace Kestrine.Game.UI.Animation;

/// <summary>The sequencer that every screen, button and widget of the game is animated with.</summary>
public sealed class FlowMotion : AnimSequencer<FlowMotionStep>
{
    [Inject(Optional = true)] readonly QuillAudio? audio = null;
    [Inject(Optional = true)] readonly ConfigHandle<AudioConfig>? audioConfig = null;

    bool checkedCanvasLink;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Endless animations are paused while their screen is closed. That may happen at once, so this call comes after the animation has
        // started.
        if (!checkedCanvasLink && Settings is { Activation: ActivationTriggers.OnEnable, LoopSettings: { Enabled: true, LoopCount: < 0 } })
            AutoUiScreenCanvasLink.EnsureAttachedToFlowMotion(this);
        checkedCanvasLink = true;
    }

    internal void Post(uint audioEventId)
    {
        if (audio && audioEventId != 0)
            audio.PostAudioEvent(audioConfig?.Data.GetAudioEventById(audioEventId), source: Object);
    }
}
