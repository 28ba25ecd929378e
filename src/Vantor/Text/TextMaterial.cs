using Vantor.Graphics;

namespace Vantor.Text;

/// <summary>The material of texts that have none of their own. All fonts share it.</summary>
public static class TextMaterial
{
    static Material? usual;

    static TextMaterial() => Engine.Resetting += static () => usual = null;

    public static Material Default => usual != null ? usual : usual = new(Assets.Load<Shader>("text")) { Name = "Text" };
}
