namespace Quillon.UI.Shading;

/// <summary>Corrects the colours of everything with a lit material while it is on; the last one to be switched decides.</summary>
public sealed class ShaderColorCorrection3D : Component
{
    /// <summary>The table of colours, whose three dimensions are laid out flat as <see cref="ColourTable"/> describes.</summary>
    [Authored] Texture? lutTexture;

    protected override void OnEnabled() => SetupKeywords();
    protected override void OnDisabled() => ColourTable.Use(null);

    /// <summary>Passes the table to the shaders. Call this after a change.</summary>
    public void SetupKeywords() => ColourTable.Use(lutTexture);

    public static void EnableKeyword(string keyword, bool enabled) => Shader.SetKeyword(keyword, enabled);
}
