namespace Quillon.UI.Shading;

/// <summary>
/// Corrects the colours of all lit materials while it is enabled. If there are several, the one that was enabled or disabled last
/// determines the colours.
/// </summary>
public sealed class ShaderColorCorrection3D : Component
{
    /// <summary>
    /// The table of colours. Its three dimensions are arranged in a flat texture, as described at <see cref="ColourTable"/>.
    /// </summary>
    [Authored] Texture? lutTexture;

    protected override void OnEnabled() => SetupKeywords();
    protected override void OnDisabled() => ColourTable.Use(null);

    /// <summary>Passes the colour table to the shaders. Call this after changing the table.</summary>
    public void SetupKeywords() => ColourTable.Use(lutTexture);

    public static void EnableKeyword(string keyword, bool enabled) => Shader.SetKeyword(keyword, enabled);
}
