using SkiaSharp;
using Topten.RichTextKit;

namespace Vantor.Text;

/// <summary>
/// Sets up the layout library, which finds glyphs, writing directions and line breaks, to use the engine's fonts. All texts share one
/// block, so they must be laid out on the main thread.
/// </summary>
static class Shaping
{
    /// <summary>The character that keeps a place in a text for a sprite.</summary>
    public const char SpritePlace = '\uFFFC';

    /// <summary>
    /// Empties the shared text block, sets its limits, and returns it. <see cref="FontRuns.Layout"/> lays out the text added to it.
    /// </summary>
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
