namespace Kestrine.Play.NoteVisuals;

public class SwitchHoldInteractionVisual : InteractionVisual,
    iHoldInteractionHoldStartListener,
    iHoldInteractionHoldUpdateListener,
    iHoldInteractionHoldStopListener,
    iHoldInteractionHoldIntermediateBeatHitListener,
    iHoldInteractionHoldMissListener
{
    protected SwitchHoldInteraction? switchHoldInteraction;

    public virtual void SetupForSwitchHoldInteraction(SwitchHoldInteraction interaction)
    {
        SetupForInteraction(interaction);
        switchHoldInteraction = interaction;
    }

    public virtual void ActivateForHoldInteraction(SwitchHoldInteraction interaction) => ActivateForInteraction(interaction);

    public override void Cleanup()
    {
        base.Cleanup();
        switchHoldInteraction = null;
    }

    public virtual void OnHoldStart(double songTime, double timeOffsetFromSongTimeOfTouch, ScoreType scoreType) { }
    public virtual void OnHoldUpdate(double songTime, TouchInput touchInput) { }
    public virtual void OnHoldStop(double songTime) { }
    public virtual void OnHoldIntermediateBeatHit(double songTime) { }
    public virtual void OnHoldMiss(double songTime) { }
}
