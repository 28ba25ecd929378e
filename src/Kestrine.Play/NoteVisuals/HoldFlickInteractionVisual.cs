/*
 * Connects one visual to the events of one hold-flick note. SetupForHoldFlickInteraction runs the
 * general set-up, stores the note and registers this object for its six events. The note then
 * calls the On... methods, which are empty here, so a subclass overrides just those it reacts to.
 * Cleanup undoes the registration and has to run before the visual is set up for another note.
 */
namespace Kestrine.Play.NoteVisuals;

public abstract class HoldFlickInteractionVisual : InteractionVisual,
    iHoldFlickInteractionHoldFlickStartListener,
    iHoldFlickInteractionHoldFlickStartMissListener,
    iHoldFlickInteractionHoldFlickIntermediateBeatHitListener,
    iHoldFlickInteractionHoldFlickFlickAreaStartListener,
    iHoldFlickInteractionHoldFlickFlickHitListener,
    iHoldFlickInteractionHoldFlickFlickMissListener
{
    protected HoldFlickInteraction? holdFlickInteraction;

    public virtual void SetupForHoldFlickInteraction(HoldFlickInteraction interaction)
    {
        SetupForInteraction(interaction);
        // The field holds a single note, and Cleanup unregisters from that one alone. A second
        // set-up without Cleanup in between would leave this object registered on the former note.
        holdFlickInteraction = interaction;
        interaction.AddOnHoldFlickStartListener(this);
        interaction.AddOnHoldFlickStartMissListener(this);
        interaction.AddOnHoldFlickIntermediateBeatHitListener(this);
        interaction.AddOnHoldFlickFlickAreaStartListener(this);
        interaction.AddOnHoldFlickFlickHitListener(this);
        interaction.AddOnHoldFlickFlickMissListener(this);
    }

    public virtual void ActivateForHoldFlickInteraction(HoldFlickInteraction interaction) => ActivateForInteraction(interaction);

    public override void Cleanup()
    {
        base.Cleanup();
        // The null check lets Cleanup run on a visual that was not set up through
        // SetupForHoldFlickInteraction, or run twice.
        if (holdFlickInteraction == null) return;
        holdFlickInteraction.RemoveOnHoldFlickStartListener(this);
        holdFlickInteraction.RemoveOnHoldFlickStartMissListener(this);
        holdFlickInteraction.RemoveOnHoldFlickIntermediateBeatHitListener(this);
        holdFlickInteraction.RemoveOnHoldFlickFlickAreaStartListener(this);
        holdFlickInteraction.RemoveOnHoldFlickFlickHitListener(this);
        holdFlickInteraction.RemoveOnHoldFlickFlickMissListener(this);
        holdFlickInteraction = null;
    }

    public virtual void OnHoldFlickStart(double songTime, double timeOffsetFromSongTimeOfTouch, ScoreType scoreType) { }
    public virtual void OnHoldFlickStartMiss(double songTime) { }
    public virtual void OnHoldFlickIntermediateBeatHit(double songTime) { }
    public virtual void OnHoldFlickFlickAreaStart(double songTime) { }
    public virtual void OnHoldFlickFlickHit(double songTime) { }
    public virtual void OnHoldFlickFlickMiss(double songTime) { }
}
