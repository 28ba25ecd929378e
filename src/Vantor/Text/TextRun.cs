using SkiaSharp;
using Topten.RichTextKit;
using Vantor.Graphics;

namespace Vantor.Text;

/// <summary>The style of one part of a text: properties that the layout library needs, and others that are only used for drawing.</summary>
sealed record TextRun : IStyle
{
    public required Font Font { get; init; }
    public required float FontSize { get; init; }
    public float LetterSpacing { get; init; }
    public bool Bold { get; init; }
    public bool Italic { get; init; }
    /// <summary>The colour. Null for the colour of the whole text.</summary>
    public Color? Color { get; init; }
    public string? Link { get; init; }
    public Sprite? Sprite { get; init; }

    /// <summary>
    /// If the font lacks some of the text's letters, this face is used for the whole text: words with single letters from another face
    /// would look odd.
    /// </summary>
    public Face? StandIn { get; init; }

    /// <summary>The font's typeface. For bold text, the bold one, if the font has it.</summary>
    public Face Face => Font.GetFace(Bold);

    /// <summary>
    /// Returns the fraction of an em by which a fallback font's strokes are thickened, so that its weight fits the rest of the line.
    /// </summary>
    public float Thicken(Face used) => used.GetThickening(GetWeight(Face, Bold));

    public static int GetWeight(Face face, bool bold) => bold ? Math.Max(face.Typeface.FontWeight, 700) : face.Typeface.FontWeight;

    string IStyle.FontFamily => "";
    int IStyle.FontWeight => 400;
    SKFontStyleWidth IStyle.FontWidth => SKFontStyleWidth.Normal;
    bool IStyle.FontItalic => false;
    UnderlineStyle IStyle.Underline => UnderlineStyle.None;
    StrikeThroughStyle IStyle.StrikeThrough => StrikeThroughStyle.None;
    float IStyle.LineHeight => 1;
    SKColor IStyle.TextColor => default;
    SKColor IStyle.BackgroundColor => default;
    SKColor IStyle.HaloColor => default;
    float IStyle.HaloWidth => 0;
    float IStyle.HaloBlur => 0;
    FontVariant IStyle.FontVariant => FontVariant.Normal;
    TextDirection IStyle.TextDirection => TextDirection.Auto;
    char IStyle.ReplacementCharacter => '\0';
}
