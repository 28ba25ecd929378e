using Vantor.Graphics;

namespace Vantor.Text;

/// <summary>Text that stands in the scene, seen by cameras.</summary>
public sealed class WorldText : Renderer
{
    [Authored] public string Text { get => throw null!; set => throw null!; }
    public void SetText(ReadOnlySpan<char> text) => throw null!;
    [Authored] public Font? Font { get => throw null!; set => throw null!; }
    /// <summary>Height of the letters in units.</summary>
    [Authored] public float Size { get => throw null!; set => throw null!; }
    [Authored] public Color Color { get => throw null!; set => throw null!; }
    [Authored] public TextAlign Align { get => throw null!; set => throw null!; }
    public override Bounds WorldBounds => throw null!;
}
