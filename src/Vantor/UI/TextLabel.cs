using Vantor.Text;

namespace Vantor.UI;

/// <summary>
/// Text in the UI. Tags: b, i, color, size, style, sprite, link. A text of digits set from a buffer allocates nothing.
/// </summary>
public class TextLabel : Graphic, ILayoutElement
{
    [Authored] public string Text { get => throw null!; set => throw null!; }
    public void SetText(ReadOnlySpan<char> text) => throw null!;
    [Authored] public Font? Font { get => throw null!; set => throw null!; }
    [Authored] public float FontSize { get => throw null!; set => throw null!; }
    /// <summary>Shrinks the text until it fits, down to the smallest size.</summary>
    [Authored] public bool AutoSize { get => throw null!; set => throw null!; }
    [Authored] public float MinFontSize { get => throw null!; set => throw null!; }
    [Authored] public float MaxFontSize { get => throw null!; set => throw null!; }
    [Authored] public bool Wrap { get => throw null!; set => throw null!; }
    [Authored] public bool RichText { get => throw null!; set => throw null!; }
    [Authored] public bool Bold { get => throw null!; set => throw null!; }
    [Authored] public bool Italic { get => throw null!; set => throw null!; }
    [Authored] public TextAlign Align { get => throw null!; set => throw null!; }
    [Authored] public TextVerticalAlign VerticalAlign { get => throw null!; set => throw null!; }
    [Authored] public TextOverflow Overflow { get => throw null!; set => throw null!; }
    [Authored] public Color OutlineColor { get => throw null!; set => throw null!; }
    [Authored] public float OutlineWidth { get => throw null!; set => throw null!; }
    [Authored] public Color GlowColor { get => throw null!; set => throw null!; }
    [Authored] public float GlowWidth { get => throw null!; set => throw null!; }
    [Authored] public float CharacterSpacing { get => throw null!; set => throw null!; }
    [Authored] public float LineSpacing { get => throw null!; set => throw null!; }
    [Authored] public int MaxVisibleCharacters { get => throw null!; set => throw null!; }
    public Vector2 PreferredTextSize(float maxWidth = float.PositiveInfinity) => throw null!;
    public int LineCount => throw null!;
    /// <summary>The id of the link at a point, or null.</summary>
    public string? LinkAt(Vector2 screen) => throw null!;
    public float MinSize(int axis) => throw null!;
    public float PreferredSize(int axis) => throw null!;
    public float FlexibleSize(int axis) => throw null!;
    public int LayoutPriority => 0;
}
