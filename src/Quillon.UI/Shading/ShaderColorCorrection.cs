namespace Quillon.UI.Shading;

/// <summary>Corrects the colours of all lit materials with a <see cref="ColourTable"/>.</summary>
public sealed class ShaderColorCorrection : Component
{
    static ShaderColorCorrection? instance;

    [Authored] Texture? lutTexture;
    /// <summary>
    /// Whether a scene may have only one component with this setting. The first one stays, and the objects of others are destroyed.
    /// </summary>
    [Authored] bool onePerScene = false;

    bool IsSurplus => onePerScene && instance != this;

    protected override void OnCreated()
    {
        if (onePerScene && !instance) instance = this;
        if (IsSurplus) Object.Destroy();
    }

    protected override void OnEnabled()
    {
        if (!IsSurplus) SetupKeywords();
    }

    /// <summary>Passes the colour table to the shaders. Call this after changing the table.</summary>
    public void SetupKeywords() => ColourTable.Use(lutTexture);

    protected override void OnDisabled()
    {
        if (!IsSurplus) ColourTable.Use(null);
    }
}
