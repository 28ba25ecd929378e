/*
 * Connects one visual to the start, stop, beat and miss events of one hold note.
 * SetupForHoldInteraction prepares the visual, stores the note and registers for its events, and
 * Cleanup takes all of that back. The event methods do nothing here, so subclasses override the
 * ones they need.
 */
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
        interaction.AddOnHoldStartListener(this);
        interaction.AddOnHoldStopListener(this);
        interaction.AddOnHoldIntermediateBeatHitListener(this);
        interaction.AddOnHoldMissListener(this);
    }

    public virtual void ActivateForHoldInteraction(HoldInteraction interaction) => ActivateForInteraction(interaction);

    public override void Cleanup()
    {
        base.Cleanup();
        // Without a stored note there is nothing to unregister from. Since the field is cleared at
        // the end, a repeated Cleanup stops here too.
        if (holdInteraction == null) return;
        holdInteraction.RemoveOnHoldStartListener(this);
        holdInteraction.RemoveOnHoldStopListener(this);
        holdInteraction.RemoveOnHoldIntermediateBeatHitListener(this);
        holdInteraction.RemoveOnHoldMissListener(this);
        holdInteraction = null;
    }

    public virtual void OnHoldStart(double songTime, double timeOffsetFromSongTimeOfTouch, ScoreType scoreType) { }
    public virtual void OnHoldStop(double songTime) { }
    public virtual void OnHoldIntermediateBeatHit(double songTime) { }
    public virtual void OnHoldMiss(double songTime) { }
}
