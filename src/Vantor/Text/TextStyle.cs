namespace Vantor.Text;

/// <summary><c>Start</c> is the side where reading begins, for the heading of a paragraph.</summary>
public enum TextAlign : byte { Left, Center, Right, Justified, Start }
public enum TextVerticalAlign : byte { Top, Middle, Bottom }
public enum TextOverflow : byte { Overflow, Ellipsis, Truncate }

/// <summary>Everything that decides how a text looks.</summary>
public record struct TextStyle(Font? Font, float Size, Color Color)
{
    public bool Bold, Italic;
    public Color OutlineColor, GlowColor;
    /// <summary>In fractions of the font size, up to a sixth.</summary>
    public float OutlineWidth, GlowWidth;
    /// <summary>Added between characters, and between lines, in fractions of the font size.</summary>
    public float CharacterSpacing, LineSpacing;
}
