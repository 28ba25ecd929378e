namespace Kestrine.Play.Notes.Visuals;

/// <summary>Something more that a note shows, driven by its visual.</summary>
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
