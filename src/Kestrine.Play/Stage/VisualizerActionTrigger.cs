namespace Kestrine.Play.Stage;

/// <summary>An effect of the stage that can be triggered.</summary>
public class VisualizerActionTrigger : Component
{
    /// <summary>The colours at a low visual intensity.</summary>
    [Authored] public Color baseColor = Color.White, darkColor = Color.White;

    public virtual void SetColors(Color baseColor, Color darkColor) { }
    public virtual void TriggerActions() { }
}
