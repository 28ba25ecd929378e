namespace Kestrine.Game.UI.Renderers;

/// <summary>Draws all that cameras see anew through a shader, below the interface.</summary>
public class OverlayEffect : Component
{
    /// <summary>Without one, the picture stays as it is.</summary>
    [Authored] Shader? Shader = null;

    /// <summary>Off where a second look at every pixel costs too much.</summary>
    public static bool EnabledByDeviceScaling { get; set; } = true;

    protected Material Material { get; private set; } = null!;

    protected override void OnCreated()
    {
        if (Shader) Material = new(Shader);
    }

    protected override void OnEnabled()
    {
        if (EnabledByDeviceScaling && Shader) Drawing.CamerasDrawn += Draw;
    }

    protected override void OnDisabled() => Drawing.CamerasDrawn -= Draw;

    protected virtual void Draw() => Drawing.Filter(Material);
}
