namespace Quillon.UI.Shading;

/// <summary>Looks up the colours of everything with a lit material in a <see cref="ColourTable"/>.</summary>
public sealed class ShaderColorCorrection : Component
{
    static ShaderColorCorrection? instance;

    [Authored] Texture? lutTexture;
    /// <summary>Of those that say so, the first stays, and the others go with their objects.</summary>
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

    /// <summary>After a change.</summary>
    public void SetupKeywords() => ColourTable.Use(lutTexture);

    protected override void OnDisabled()
    {
        if (!IsSurplus) ColourTable.Use(null);
    }
}
