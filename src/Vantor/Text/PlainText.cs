using HarfBuzzSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Vantor.Text;

/// <summary>
/// Shapes texts that are written from left to right in one style and one typeface. Most texts are of this kind. The layout library, which
/// supports all other scripts and their line breaks, would take longer for them.
/// </summary>
static class PlainText
{
    static readonly Feature[] NoFeatures = [];
    [ThreadStatic] static Buffer? buffer;

    /// <summary>Whether the text contains only Latin, Greek and Cyrillic letters with their usual punctuation.</summary>
    public static bool Is(ReadOnlySpan<char> text)
    {
        // Texts with a space at an end are left to the layout library, which decides whether this space counts in the line's width.
        if (text[0] == ' ' || text[^1] == ' ') return false;
        foreach (var c in text)
            if (c is not (>= ' ' and <= '~' or >= '\u00A0' and < '\u0250' and not '\u00AD' or >= '\u0370' and < '\u0483'
                or >= '\u048A' and < '\u0530' or '–' or '—' or '‘' or '’' or '“' or '”' or '…')) return false;
        return true;
    }

    /// <summary>Whether the text's lines may end at every space, and nowhere else.</summary>
    public static bool BreaksAtSpaces(ReadOnlySpan<char> text)
    {
        for (var i = 0; i < text.Length; i++)
        {
            var c = text[i];
            if (char.IsLetterOrDigit(c) || c is ' ' or '\u00A0') continue;
            if (i == 0 || text[i - 1] == ' ') return false;
            if (c is not ('.' or ',' or ':' or '\'' or '’')
                && !(c is '!' or '?' or ';' or '…' && (i == text.Length - 1 || text[i + 1] is ' ' or '.' or '!' or '?'))) return false;
        }
        return true;
    }

    /// <summary>
    /// Finds the text's glyphs and their positions, in <see cref="Face.ShapingScale"/> parts of an em. The results are valid until the next
    /// call.
    /// </summary>
    public static void Shape(ReadOnlySpan<char> text, Face face, out ReadOnlySpan<GlyphInfo> glyphs, out ReadOnlySpan<GlyphPosition> places)
    {
        var buffer = PlainText.buffer ??= new();
        buffer.ClearContents();
        buffer.AddUtf16(text);
        buffer.Direction = Direction.LeftToRight;
        buffer.GuessSegmentProperties();
        face.Shaper.Shape(buffer, NoFeatures);
        glyphs = buffer.GetGlyphInfoSpan();
        places = buffer.GetGlyphPositionSpan();
    }
}
