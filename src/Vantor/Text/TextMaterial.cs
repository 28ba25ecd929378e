using Vantor.Graphics;

namespace Vantor.Text;

/// <summary>What text is drawn with unless it has a material of its own. Fonts share it.</summary>
public static class TextMaterial
{
    static Material? usual;

    static TextMaterial() => Engine.Resetting += static () => usual = null;

    public static Material Default => usual != null ? usual : usual = new(Assets.Load<Shader>("text")) { Name = "Text" };
}
