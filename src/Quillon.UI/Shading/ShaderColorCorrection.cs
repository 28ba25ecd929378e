namespace Quillon.UI.Shading;

/// <summary>Looks up the colours of everything with a lit material in a <see cref="ColourTable"/>.</summary>
public sealed class ShaderColorCorrection : Component
{
    static ShaderColorCorrection? instance;

    [Authored] Texture? lutTexture;
    /// <summary>Whether a scene may have only one with this setting. The first one stays; the objects of others are destroyed.</summary>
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

    /// <summary>Passes the table to the shaders. Call this after a change.</summary>
    public void SetupKeywords() => ColourTable.Use(lutTexture);

    protected override void OnDisabled()
    {
        if (!IsSurplus) ColourTable.Use(null);
    }
}
