/*
 * Connects a visual to the touch, hit and miss events of one flick. SetupForFlickInteraction
 * subscribes and Cleanup unsubscribes, so each setup needs a cleanup before the next one. The
 * event handlers do nothing unless a subclass overrides them.
 */
namespace Kestrine.Play.NoteVisuals;

public abstract class FlickInteractionVisual : InteractionVisual,
    iFlickInteractionFlickTouchDownListener,
    iFlickInteractionFlickHit,
    iFlickInteractionFlickMiss
{
    protected FlickInteraction? flickInteraction;

    public virtual void SetupForFlickInteraction(FlickInteraction interaction)
    {
        SetupForInteraction(interaction);
        flickInteraction = interaction;
        interaction.AddOnFlickTouchDownListener(this);
        interaction.AddOnFlickHitListener(this);
        interaction.AddOnFlickMissListener(this);
    }

    public virtual void ActivateForFlickInteraction(FlickInteraction interaction) => ActivateForInteraction(interaction);

    public override void Cleanup()
    {
        base.Cleanup();
        // The field doubles as the sign that listeners are registered, so a repeated cleanup, or
        // one without a setup, removes nothing.
        if (flickInteraction == null) return;
        flickInteraction.RemoveOnFlickTouchDownListener(this);
        flickInteraction.RemoveOnFlickHitListener(this);
        flickInteraction.RemoveOnFlickMissListener(this);
        flickInteraction = null;
    }

    public virtual void OnFlickTouchDown(double songTime) { }
    public virtual void OnFlickHit(double songTime, ScoreType scoreType) { }
    public virtual void OnFlickMiss(double songTime) { }
}
