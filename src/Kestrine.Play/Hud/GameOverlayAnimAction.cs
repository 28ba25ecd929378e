namespace Kestrine.Play.Hud;

/// <summary>A step of an animation that shows the tutorial overlay, or hides the overlay if an animation has shown it.</summary>
public sealed class GameOverlayAnimAction : UIAnimCustomActionComponent
{
    [Authored] bool showOverlay = true, fastOverlay = false;
    [Authored] RhythmGameTutorialOverlay? rhythmGameTutorialOverlay = null;

    bool actionCalled;

    public override void ResetToCache() => actionCalled = false;
    public override void PrepareState() => actionCalled = false;

    public override void PerformAction(float easedValue)
    {
        if (actionCalled) return;
        actionCalled = true;
        if (!rhythmGameTutorialOverlay || showOverlay == rhythmGameTutorialOverlay.HeldByAnimations is not null) return;
        if (showOverlay) rhythmGameTutorialOverlay.HeldByAnimations = rhythmGameTutorialOverlay.Show(fastOverlay);
        else
        {
            rhythmGameTutorialOverlay.Hide(rhythmGameTutorialOverlay.HeldByAnimations!);
            rhythmGameTutorialOverlay.HeldByAnimations = null;
        }
    }
}
