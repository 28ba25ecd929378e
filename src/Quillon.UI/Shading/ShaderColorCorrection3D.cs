namespace Quillon.UI.Shading;

/// <summary>Corrects the colours of everything with a lit material while it is on; the last one to be switched decides.</summary>
public sealed class ShaderColorCorrection3D : Component
{
    /// <summary>Its three dimensions lie flat, as a <see cref="ColourTable"/>.</summary>
    [Authored] Texture? lutTexture;

    protected override void OnEnabled() => SetupKeywords();
    protected override void OnDisabled() => ColourTable.Use(null);

    /// <summary>Passes the table to the shaders. Call this after a change.</summary>
    public void SetupKeywords() => ColourTable.Use(lutTexture);

    public static void EnableKeyword(string keyword, bool enabled) => Shader.SetKeyword(keyword, enabled);
}
