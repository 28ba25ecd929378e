using Vantor.Graphics;

namespace Vantor.Text;

/// <summary>What text is drawn with unless it has a material of its own. Fonts share it.</summary>
public static class TextMaterial
{
    static Material? _default;

    static TextMaterial() => Engine.Resetting += static () => _default = null;

    public static Material Default => _default != null ? _default : _default = new(Assets.Load<Shader>("text")) { Name = "Text" };
}
