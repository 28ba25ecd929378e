namespace Vantor.Text;

/// <summary>A typeface with those that stand in for characters it lacks. Glyphs are drawn from one distance-field atlas.</summary>
public sealed class Font : Asset
{
    public IList<Font> Fallbacks => throw null!;
    public bool Has(int codepoint) => throw null!;
    /// <summary>Puts these characters into the atlas now, so that a play needn't.</summary>
    public void Prepare(string characters) => throw null!;
}

public enum TextAlign : byte { Left, Center, Right, Justified }
public enum TextVerticalAlign : byte { Top, Middle, Bottom }
public enum TextOverflow : byte { Overflow, Ellipsis, Truncate }

/// <summary>Everything that decides how a text looks.</summary>
public record struct TextStyle(Font? Font, float Size, Color Color)
{
    public bool Bold, Italic;
    public Color OutlineColor, GlowColor;
    /// <summary>In fractions of the font size.</summary>
    public float OutlineWidth, GlowWidth;
    public float CharacterSpacing, LineSpacing;
}
