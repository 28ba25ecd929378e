using HarfBuzzSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Vantor.Text;

/// <summary>
/// Shapes texts that run from left to right in one look and one face, as most do, with less work than the layout library, which knows all
/// other scripts and their line breaks.
/// </summary>
static class PlainText
{
    static readonly Feature[] NoFeatures = [];
    [ThreadStatic] static Buffer? buffer;

    /// <summary>Whether the text has only Latin, Greek and Cyrillic letters with their usual signs.</summary>
    public static bool Is(ReadOnlySpan<char> text)
    {
        // The library decides whether spaces at the ends count in a line's width.
        if (text[0] == ' ' || text[^1] == ' ') return false;
        foreach (var c in text)
            if (c is not (>= ' ' and <= '~' or >= '\u00A0' and < '\u0250' and not '\u00AD' or >= '\u0370' and < '\u0483'
                or >= '\u048A' and < '\u0530' or '–' or '—' or '‘' or '’' or '“' or '”' or '…')) return false;
        return true;
    }

    /// <summary>Whether its lines may end wherever there is a space, and nowhere else.</summary>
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

    /// <summary>The glyphs, valid until the next call, with distances in <see cref="Face.ShapingScale"/> parts of an em.</summary>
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
