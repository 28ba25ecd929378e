namespace Quillon.UI.Shading;

/// <summary>Uses a shader to change the picture that the cameras have drawn. The UI isn't affected.</summary>
public class OverlayEffect : Component
{
    /// <summary>
    /// The shader that redraws the picture. It can be null if a material is set instead. Without either, the picture isn't changed.
    /// </summary>
    [Authored] public Shader? Shader = null;
    [Authored] public Material? Material = null;

    /// <summary>Whether overlay effects are used at all. They are turned off on devices that are too slow to redraw every pixel.</summary>
    public static bool EnabledByDeviceScaling { get; set; } = true;

    protected override void OnCreated() => CreateMaterial();

    /// <summary>Creates the material if necessary. A material that already uses the shader is kept, with its properties.</summary>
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
