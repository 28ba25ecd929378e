namespace Quillon.UI.Shading;

/// <summary>
/// Looks up the colours of everything with a lit material in a table: a row of squares, one for each step of blue, with red to the right
/// and green upwards.
/// </summary>
public sealed class ShaderColorCorrection : Component
{
    const string Keyword = "POST_PROCESSING";
    static readonly int tableId = Shader.Property("_CCRampTex");

    [Authored] Texture? lutTexture;

    protected override void OnEnabled() => SetupKeywords();

    /// <summary>After a change.</summary>
    public void SetupKeywords()
    {
        Shader.SetGlobal(tableId, lutTexture);
        Shader.SetKeyword(Keyword, lutTexture);
    }

    protected override void OnDisabled() => Shader.SetKeyword(Keyword, false);
}
