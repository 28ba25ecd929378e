/*
 * Connects a visual to the events of a switch hold without a flick. SetupForSwitchHoldInteraction
 * runs the general setup, stores the interaction and registers for five events, among them the
 * hold's stop. Cleanup unregisters from the stored interaction and forgets it, which makes the
 * visual ready for another note. The handlers are empty for subclasses to override.
 */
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
        interaction.AddOnHoldStartListener(this);
        interaction.AddOnHoldUpdateListener(this);
        interaction.AddOnHoldStopListener(this);
        interaction.AddOnHoldIntermediateBeatHitListener(this);
        interaction.AddOnHoldMissListener(this);
    }

    /// <summary>
    /// Adds no listeners, so SetupForSwitchHoldInteraction has to be called as well for the
    /// handlers to run.
    /// </summary>
    public virtual void ActivateForHoldInteraction(SwitchHoldInteraction interaction) => ActivateForInteraction(interaction);

    public override void Cleanup()
    {
        base.Cleanup();
        // Without a stored interaction there is nothing to unregister. Keep the removals below in
        // step with the additions in setup.
        if (switchHoldInteraction == null) return;
        switchHoldInteraction.RemoveOnHoldStartListener(this);
        switchHoldInteraction.RemoveOnHoldUpdateListener(this);
        switchHoldInteraction.RemoveOnHoldStopListener(this);
        switchHoldInteraction.RemoveOnHoldIntermediateBeatHitListener(this);
        switchHoldInteraction.RemoveOnHoldMissListener(this);
        switchHoldInteraction = null;
    }

    public virtual void OnHoldStart(double songTime, double timeOffsetFromSongTimeOfTouch, ScoreType scoreType) { }
    public virtual void OnHoldUpdate(double songTime, TouchInput touchInput) { }
    public virtual void OnHoldStop(double songTime) { }
    public virtual void OnHoldIntermediateBeatHit(double songTime) { }
    public virtual void OnHoldMiss(double songTime) { }
}
