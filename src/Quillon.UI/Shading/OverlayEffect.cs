namespace Quillon.UI.Shading;

/// <summary>Draws all that cameras see anew through a shader, below the interface.</summary>
public class OverlayEffect : Component
{
    /// <summary>Without either, the picture stays as it is.</summary>
    [Authored] public Shader? Shader = null;
    [Authored] public Material? Material = null;

    /// <summary>Off where a second look at every pixel costs too much.</summary>
    public static bool EnabledByDeviceScaling { get; set; } = true;

    protected override void OnCreated() => CreateMaterial();

    /// <summary>One that has the shader already is kept, with all that is set in it.</summary>
    public void CreateMaterial()
    {
        if (Shader && (!Material || Material.Shader != Shader)) Material = new(Shader);
    }

    protected override void OnEnabled()
    {
        if (EnabledByDeviceScaling) Drawing.CamerasDrawn += OnCamerasDrawn;
    }

    protected override void OnDisabled() => Drawing.CamerasDrawn -= OnCamerasDrawn;

    void OnCamerasDrawn()
    {
        if (Material) Draw(Material);
    }

    protected virtual void Draw(Material material) => Drawing.Filter(material);
}
