using SkiaSharp;
using Topten.RichTextKit;

namespace Vantor.Text;

/// <summary>
/// The layout library, told to use our fonts: shaping, direction, line breaks. Its one block is reused, so all text is laid out
/// on the main thread.
/// </summary>
static class Shaping
{
    /// <summary>Stands in a text where a picture goes.</summary>
    public const char SpritePlace = '\uFFFC';

    static Font? _font;

    static Shaping() => FontFallback.CharacterMatcher = new Matcher();

    /// <summary>The block, empty, for a text in this font.</summary>
    public static TextBlock Begin(Font font)
    {
        _font = font;
        Block.Clear();
        return Block;
    }

    static readonly TextBlock Block = new() { FontMapper = new Mapper(), Alignment = TextAlignment.Left };

    sealed class Mapper : FontMapper
    {
        public override SKTypeface TypefaceFromStyle(IStyle style, bool ignoreFontVariants) =>
            (((TextRun)style).StandIn ?? ((TextRun)style).Face).Typeface;
    }

    sealed class Matcher : ICharacterMatcher
    {
        public SKTypeface? MatchCharacter(
            string familyName, int weight, int width, SKFontStyleSlant slant, string[] bcp47, int character) =>
            character == SpritePlace ? null : _font != null ? _font.FindFallback(character) : null;
    }
}
