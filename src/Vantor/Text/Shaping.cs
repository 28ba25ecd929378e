using SkiaSharp;
using Topten.RichTextKit;

namespace Vantor.Text;

/// <summary>
/// The layout library, set up to use the engine's fonts: shaping, direction, line breaks. Its one block is reused, so all text is laid out
/// on the main thread.
/// </summary>
static class Shaping
{
    /// <summary>Stands in a text where a picture goes.</summary>
    public const char SpritePlace = '\uFFFC';

    /// <summary>Returns the block, emptied and with these limits. <see cref="FontRuns.Layout"/> lays it out.</summary>
    public static TextBlock Begin(float? maxWidth, int? maxLines)
    {
        Block.Clear();
        Block.MaxWidth = maxWidth;
        Block.MaxLines = maxLines;
        Block.Layout();
        return Block;
    }

    static readonly TextBlock Block = new() { FontMapper = new Mapper(), Alignment = TextAlignment.Left, EllipsisEnabled = false };

    sealed class Mapper : FontMapper
    {
        public override SKTypeface TypefaceFromStyle(IStyle style, bool ignoreFontVariants) =>
            (((TextRun)style).StandIn ?? ((TextRun)style).Face).Typeface;
    }
}
