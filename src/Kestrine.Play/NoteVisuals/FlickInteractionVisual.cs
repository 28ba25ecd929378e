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
    }

    public virtual void ActivateForFlickInteraction(FlickInteraction interaction) => ActivateForInteraction(interaction);

    public override void Cleanup()
    {
        base.Cleanup();
        flickInteraction = null;
    }

    public virtual void OnFlickTouchDown(double songTime) { }
    public virtual void OnFlickHit(double songTime, ScoreType scoreType) { }
    public virtual void OnFlickMiss(double songTime) { }
}
