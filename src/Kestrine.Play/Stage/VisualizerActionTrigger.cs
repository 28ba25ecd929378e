namespace Kestrine.Play.Stage;

/// <summary>Something on the stage that can be set off.</summary>
public class VisualizerActionTrigger : Component
{
    /// <summary>In quiet times.</summary>
    [Authored] public Color baseColor = Color.White, darkColor = Color.White;

    public virtual void SetColors(Color baseColor, Color darkColor) { }
    public virtual void TriggerActions() { }
}
