namespace Kestrine.Play.NoteVisuals;

public class HoldInteractionVisual : InteractionVisual,
    iHoldInteractionHoldStartListener,
    iHoldInteractionHoldStopListener,
    iHoldInteractionHoldIntermediateBeatHitListener,
    iHoldInteractionHoldMissListener
{
    protected HoldInteraction? holdInteraction;

    public virtual void SetupForHoldInteraction(HoldInteraction interaction)
    {
        SetupForInteraction(interaction);
        holdInteraction = interaction;
    }

    public virtual void ActivateForHoldInteraction(HoldInteraction interaction) => ActivateForInteraction(interaction);

    public override void Cleanup()
    {
        base.Cleanup();
        holdInteraction = null;
    }

    public virtual void OnHoldStart(double songTime, double timeOffsetFromSongTimeOfTouch, ScoreType scoreType) { }
    public virtual void OnHoldStop(double songTime) { }
    public virtual void OnHoldIntermediateBeatHit(double songTime) { }
    public virtual void OnHoldMiss(double songTime) { }
}
