namespace Quillon.UI.Shading;

/// <summary>Redraws the cameras' picture through a shader, below the UI.</summary>
public class OverlayEffect : Component
{
    /// <summary>Redraws the picture. Null if a material is set instead; without either, the picture stays as it is.</summary>
    [Authored] public Shader? Shader = null;
    [Authored] public Material? Material = null;

    /// <summary>Turned off on devices for which processing every pixel again is too slow.</summary>
    public static bool EnabledByDeviceScaling { get; set; } = true;

    protected override void OnCreated() => CreateMaterial();

    /// <summary>Creates the material if necessary. One that already uses the shader is kept, with its properties.</summary>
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
