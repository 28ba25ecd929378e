namespace Kestrine.Play.Stage;

/// <summary>An effect of the stage that can be triggered.</summary>
public class VisualizerActionTrigger : Component
{
    /// <summary>The effect's main colour at a low visual intensity.</summary>
    [Authored] public Color baseColor = Color.White;
    /// <summary>The second, darker colour of the effect's gradient at a low visual intensity.</summary>
    [Authored] public Color darkColor = Color.White;

    public virtual void SetColors(Color baseColor, Color darkColor) { }
    public virtual void TriggerActions() { }
}
