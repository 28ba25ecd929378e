using Vantor.Graphics;

namespace Vantor.Text;

/// <summary>The default material of texts. All fonts use the same one.</summary>
public static class TextMaterial
{
    static Material? usual;

    static TextMaterial() => Engine.Resetting += static () => usual = null;

    public static Material Default => usual != null ? usual : usual = new(Assets.Load<Shader>("text")) { Name = "Text" };
}
