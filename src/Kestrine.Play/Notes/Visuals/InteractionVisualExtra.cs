namespace Kestrine.Play.Notes.Visuals;

/// <summary>An additional effect on a note. It is controlled by the note's visual.</summary>
public abstract class InteractionVisualExtra : Component
{
    public abstract void Initialise();
    public abstract void DoHitAnimation();
    public abstract void DoSoftFailAnimation();
    public abstract void HighlightMissed();
    public abstract void SetTransformScale(float transformScale);
    public abstract void RefreshImmediately();
    public abstract void SetInteractionEffectsProcessingEnabled(bool enabled);
    public abstract void SetInteractionEffectsVisible(bool visible);
}
