/*
 * Connects a visual to the hit and miss events of a tap. SetupForTapInteraction runs the general
 * setup before it registers the listeners, and Cleanup removes them through the stored
 * interaction. Both handlers are empty, for subclasses to override.
 */
namespace Kestrine.Play.NoteVisuals;

public class TapInteractionVisual : InteractionVisual, iTapInteractionTapHitListener, iTapInteractionTapMissListener
{
    protected TapInteraction? tapInteraction;

    public virtual void SetupForTapInteraction(TapInteraction interaction)
    {
        SetupForInteraction(interaction);
        tapInteraction = interaction;
        interaction.AddOnTapHitListener(this);
        interaction.AddOnTapMissedListener(this);
    }

    public virtual void ActivateForTapInteraction(TapInteraction interaction) => ActivateForInteraction(interaction);

    public override void Cleanup()
    {
        base.Cleanup();
        // Null before setup and after an earlier Cleanup, so calling this again is harmless to the
        // listeners.
        if (tapInteraction == null) return;
        tapInteraction.RemoveOnTapHitListener(this);
        tapInteraction.RemoveOnTapMissedListener(this);
        tapInteraction = null;
    }

    public virtual void OnTapHit(double songTime, ScoreType scoreType) { }
    public virtual void OnTapMiss(double songTime) { }
}
