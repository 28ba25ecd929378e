namespace Vantor.Text;

/// <summary>The alignment of a text. <c>Start</c> is the side at which reading begins, for the headings of paragraphs.</summary>
public enum TextAlign : byte { Left, Center, Right, Justified, Start }
public enum TextVerticalAlign : byte { Top, Middle, Bottom }
public enum TextOverflow : byte { Overflow, Ellipsis, Truncate }

/// <summary>All properties that determine how a text looks.</summary>
public record struct TextStyle(Font? Font, float Size, Color Color)
{
    public bool Bold, Italic;
    public Color OutlineColor, GlowColor;
    /// <summary>The widths of the outline and the glow, in fractions of the font size, up to a sixth.</summary>
    public float OutlineWidth, GlowWidth;
    /// <summary>The additional space between characters and between lines, in fractions of the font size.</summary>
    public float CharacterSpacing, LineSpacing;
}
