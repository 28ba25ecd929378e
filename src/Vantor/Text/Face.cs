using System.Runtime.CompilerServices;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Vantor.Text;

/// <summary>A typeface's glyphs and measures, each computed once.</summary>
sealed class Face
{
    // Signs of many strokes are smaller in the atlas than letters, whose large forms show every flaw.
    const int LetterSize = 72, SignSize = 48, ManyGlyphs = 2500;

    /// <summary>Parts of an em in which shaped glyphs are placed, as the layout library does.</summary>
    public const int ShapingScale = 512;

    static readonly ConditionalWeakTable<SKTypeface, Face> All = [];

    /// <summary>
    /// Separates the digits of large numbers in some languages. Its width is fixed here, since few faces have it, and half a usual space
    /// could hardly be seen.
    /// </summary>
    public const char NarrowSpace = '\u202F';
    const float NarrowSpaceAdvance = 0.2f;

    readonly int texelsPerEm;
    readonly SKFont font;
    readonly Lazy<HarfBuzzSharp.Font> shaper;
    readonly Glyph?[] glyphs;
    readonly (ushort Glyph, float Advance)[] latin = new (ushort, float)[0x100];
    int atlasVersion;

    Face(SKTypeface typeface)
    {
        Typeface = typeface;
        shaper = new(OpenForShaping);
        texelsPerEm = typeface.GlyphCount > ManyGlyphs ? SignSize : LetterSize;
        font = new SKFont(typeface, texelsPerEm) { Hinting = SKFontHinting.None, Subpixel = true, LinearMetrics = true };
        glyphs = new Glyph?[typeface.GlyphCount];
        font.GetFontMetrics(out var metrics);
        Ascent = -metrics.Ascent / texelsPerEm;
        Descent = metrics.Descent / texelsPerEm;
        CapHeight = metrics.CapHeight > 0 ? metrics.CapHeight / texelsPerEm : 0.7f;
        PlaceholderAdvance = font.MeasureText([font.GetGlyph(Shaping.SpritePlace)]) / texelsPerEm;
    }

    public static Face Of(SKTypeface typeface) => All.GetValue(typeface, static t => new Face(t));

    public SKTypeface Typeface { get; }
    /// <summary>Height above the baseline in ems; <see cref="Descent"/> is the depth below it.</summary>
    public float Ascent { get; }
    public float Descent { get; }
    /// <summary>Height of capital letters in ems.</summary>
    public float CapHeight { get; }
    /// <summary>Advance in ems of the character that keeps a place free for a picture.</summary>
    public float PlaceholderAdvance { get; }

    public HarfBuzzSharp.Font Shaper => shaper.Value;

    HarfBuzzSharp.Font OpenForShaping()
    {
        using var file = Typeface.OpenStream(out var index).ToHarfBuzzBlob();
        using HarfBuzzSharp.Face face = new(file, (uint)index) { UnitsPerEm = Typeface.UnitsPerEm };
        HarfBuzzSharp.Font shapingFont = new(face);
        shapingFont.SetScale(ShapingScale, ShapingScale);
        shapingFont.SetFunctionsOpenType();
        return shapingFont;
    }

    public bool Has(int codepoint) => font.ContainsGlyph(codepoint);

    /// <summary>Draws the character into the atlas.</summary>
    public void Prepare(int codepoint) => GetGlyph(font.GetGlyph(codepoint));

    /// <summary>
    /// Returns by how much of an em the strokes are thickened to look like this weight. Less for characters of many strokes, which would
    /// clog.
    /// </summary>
    public float GetThickening(int weight) =>
        Math.Clamp((weight - Typeface.FontWeight) * 0.00008f, 0, texelsPerEm == SignSize ? 0.012f : 0.025f);

    public Glyph GetGlyph(int id)
    {
        if (atlasVersion != GlyphAtlas.Version) Array.Clear(glyphs);
        atlasVersion = GlyphAtlas.Version;
        if ((uint)id >= glyphs.Length) return Glyph.Empty;
        return glyphs[id] ?? Draw(id);
    }

    Glyph Draw(int id)
    {
        using var drawn = font.GetGlyphPath((ushort)id);
        if (drawn == null) return glyphs[id] = Glyph.Empty;
        drawn.Transform(SKMatrix.CreateScale(1, -1));
        var glyph = GlyphAtlas.Add(drawn, texelsPerEm);
        if (atlasVersion != GlyphAtlas.Version) Array.Clear(glyphs); // The atlas began anew for this very glyph.
        atlasVersion = GlyphAtlas.Version;
        return glyphs[id] = glyph;
    }

    /// <summary>
    /// Glyph and advance in ems of a character below U+0100 or the narrow space, without shaping; glyph 0 when it isn't there.
    /// </summary>
    public (ushort Glyph, float Advance) GetLatin(char c)
    {
        if (c == NarrowSpace) return (GetLatin(' ').Glyph, NarrowSpaceAdvance);
        ref var known = ref latin[c];
        if (known.Advance != 0) return known;
        var glyph = font.GetGlyph(c);
        return known = (glyph, font.MeasureText([glyph]) / texelsPerEm);
    }
}
