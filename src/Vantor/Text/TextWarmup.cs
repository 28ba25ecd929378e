using SkiaSharp;

namespace Vantor.Text;

static class TextWarmup
{
    /// <summary>
    /// Lays out a word and measures a glyph without showing them, on another thread while the window opens. Otherwise, the first text would
    /// have to wait until libraries are loaded and code is compiled.
    /// </summary>
    public static void WarmUp()
    {
        if (Assets.Load<Font>("body") is not { } font) return;
        new TextLayout().Build("ab", new(font, 48, Color.White), new(float.PositiveInfinity, float.PositiveInfinity));
        const int Size = 64;
        using var outline = SKPath.ParseSvgPathData("M9 9Q32 40 55 9L32 55Z");
        DistanceField.Write(outline, new byte[Size * Size], Size, Size, Size * GlyphAtlas.Range);
    }
}
