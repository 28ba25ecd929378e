using SkiaSharp;
using Topten.RichTextKit;
using Vantor.Graphics;

namespace Vantor.Text;

/// <summary>How one stretch of a text looks: what the layout library asks for, and what it passes through for drawing.</summary>
sealed record TextRun : IStyle
{
    public required Font Font { get; init; }
    public required float FontSize { get; init; }
    public float LetterSpacing { get; init; }
    public bool Bold { get; init; }
    public bool Italic { get; init; }
    /// <summary>Null for the text's own colour.</summary>
    public Color? Color { get; init; }
    public string? Link { get; init; }
    public Sprite? Sprite { get; init; }

    /// <summary>
    /// The face for the whole text if the font lacks some of its letters: single letters from another face would make words look torn.
    /// </summary>
    public Face? StandIn { get; init; }

    /// <summary>The font's face; for bold text the bold one, if the font has it.</summary>
    public Face Face => Font.GetFace(Bold);

    /// <summary>Fallbacks of another weight are thickened by this much of an em, so that a line looks of one piece.</summary>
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
