/*
 * Connects a visual to the events of a switch hold that ends in a flick.
 * SetupForSwitchHoldFlickInteraction runs the general setup, remembers the interaction and
 * registers this visual for six events; Cleanup undoes this. The handlers do nothing here, so a
 * subclass overrides those it needs.
 */
namespace Kestrine.Play.NoteVisuals;

public class SwitchHoldFlickInteractionVisual : InteractionVisual,
    iHoldInteractionHoldStartListener,
    iHoldInteractionHoldUpdateListener,
    iHoldInteractionHoldIntermediateBeatHitListener,
    iHoldInteractionHoldMissListener,
    iHoldFlickInteractionHoldFlickFlickHitListener,
    iHoldFlickInteractionHoldFlickFlickMissListener
{
    /// <summary>
    /// Set from setup until Cleanup, which needs the same instance to unregister from it.
    /// </summary>
    protected SwitchHoldFlickInteraction? switchHoldFlickInteraction;

    public virtual void SetupForSwitchHoldFlickInteraction(SwitchHoldFlickInteraction interaction)
    {
        // SetupForInteraction is virtual, so a subclass's own setup has finished before the first
        // listener is added.
        SetupForInteraction(interaction);
        switchHoldFlickInteraction = interaction;
        interaction.AddOnHoldStartListener(this);
        interaction.AddOnHoldUpdateListener(this);
        interaction.AddOnHoldIntermediateBeatHitListener(this);
        interaction.AddOnHoldMissListener(this);
        interaction.AddOnHoldFlickFlickHitListener(this);
        interaction.AddOnHoldFlickFlickMissListener(this);
    }

    public virtual void ActivateForHoldInteraction(SwitchHoldFlickInteraction interaction) => ActivateForInteraction(interaction);

    public override void Cleanup()
    {
        base.Cleanup();
        // Null if setup hasn't run or Cleanup already has, so a repeated call removes nothing
        // twice. A listener added in setup needs its counterpart below, or the interaction would
        // go on notifying a visual that may by then show another note.
        if (switchHoldFlickInteraction == null) return;
        switchHoldFlickInteraction.RemoveOnHoldStartListener(this);
        switchHoldFlickInteraction.RemoveOnHoldUpdateListener(this);
        switchHoldFlickInteraction.RemoveOnHoldIntermediateBeatHitListener(this);
        switchHoldFlickInteraction.RemoveOnHoldMissListener(this);
        switchHoldFlickInteraction.RemoveOnHoldFlickFlickHitListener(this);
        switchHoldFlickInteraction.RemoveOnHoldFlickFlickMissListener(this);
        switchHoldFlickInteraction = null;
    }

    public virtual void OnHoldStart(double songTime, double timeOffsetFromSongTimeOfTouch, ScoreType scoreType) { }
    public virtual void OnHoldUpdate(double songTime, TouchInput touchInput) { }
    public virtual void OnHoldIntermediateBeatHit(double songTime) { }
    public virtual void OnHoldMiss(double songTime) { }
    public virtual void OnHoldFlickFlickHit(double songTime) { }
    public virtual void OnHoldFlickFlickMiss(double songTime) { }
}
