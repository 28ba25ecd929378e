using System.Runtime.CompilerServices;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Vantor.Text;

/// <summary>Contains a typeface's glyphs and sizes. Each is calculated only once.</summary>
sealed class Face
{
    // The number of texels per em in the atlas. Typefaces with many glyphs, such as Chinese ones, use the smaller number. Letters need the
    // larger one, since they are also shown in large sizes, where flaws would be visible.
    const int LetterSize = 72, SignSize = 48, ManyGlyphs = 2500;

    /// <summary>The number of units per em for the positions of shaped glyphs. The layout library uses the same number.</summary>
    public const int ShapingScale = 512;

    static readonly ConditionalWeakTable<SKTypeface, Face> All = [];

    /// <summary>
    /// The narrow space that separates the digits of large numbers in some languages. Few typefaces contain this character, so its width is
    /// set here.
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
    /// <summary>The height above the baseline, in ems. <see cref="Descent"/> is the depth below it.</summary>
    public float Ascent { get; }
    public float Descent { get; }
    /// <summary>The height of capital letters, in ems.</summary>
    public float CapHeight { get; }
    /// <summary>The advance of the placeholder character for a picture, in ems.</summary>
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
    /// Returns the fraction of an em by which strokes are thickened to imitate this weight. The value is smaller for characters with many
    /// strokes, which would merge.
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
        if (atlasVersion != GlyphAtlas.Version) Array.Clear(glyphs); // The atlas was full, and was cleared for this glyph.
        atlasVersion = GlyphAtlas.Version;
        return glyphs[id] = glyph;
    }

    /// <summary>
    /// Returns the glyph and the advance in ems of a character below U+0100, or of the narrow space, without shaping. The glyph is 0 if the
    /// typeface lacks the character.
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
