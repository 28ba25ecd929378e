namespace Quillon.UI.Shading;

/// <summary>
/// Looks up the colours of everything with a lit material in a table: a row of squares, one for each step of blue, with red to the right
/// and green upwards.
/// </summary>
public sealed class ShaderColorCorrection : Component
{
    const string Keyword = "POST_PROCESSING";
    static readonly int tableId = Shader.Property("_CCRampTex");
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
    public void SetupKeywords()
    {
        Shader.SetGlobal(tableId, lutTexture);
        Shader.SetKeyword(Keyword, lutTexture);
    }

    protected override void OnDisabled()
    {
        if (!IsSurplus) Shader.SetKeyword(Keyword, false);
    }
}
