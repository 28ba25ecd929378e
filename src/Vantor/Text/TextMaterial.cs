using Vantor.Graphics;

namespace Vantor.Text;

/// <summary>What text is drawn with unless it has a material of its own. Fonts share it.</summary>
public static class TextMaterial
{
    static Material? @default;

    static TextMaterial() => Engine.Resetting += static () => @default = null;

    public static Material Default => @default != null ? @default : @default = new(Assets.Load<Shader>("text")) { Name = "Text" };
}
