/*
 * Holds a colour as four floats and blends or multiplies it through Vector4, while hex text is
 * parsed into a packed integer that FromRgba splits into channels.
 */
using System.Globalization;

namespace Vantor;

/// <summary>A colour with red, green, blue and alpha from 0 to 1. Its values aren't premultiplied by alpha.</summary>
public record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1), Black = new(0, 0, 0), Clear = new(0, 0, 0, 0);

    public readonly Color WithAlpha(float a) => this with { A = a };
    public static Color Lerp(Color a, Color b, float t) => (Color)Vector4.Lerp(a, b, Math.Clamp(t, 0, 1));
    /// <summary>
    /// Multiplies alpha too, and doesn't clamp, so factors above 1 can give channels above 1.
    /// </summary>
    public static Color operator *(Color a, Color b) => (Color)((Vector4)a * (Vector4)b);

    public static implicit operator Vector4(Color c) => new(c.R, c.G, c.B, c.A);
    public static explicit operator Color(Vector4 v) => new(v.X, v.Y, v.Z, v.W);

    /// <summary>
    /// Red is the top byte and alpha the lowest.
    /// </summary>
    public static Color FromRgba(uint rgba) =>
        new((rgba >> 24) / 255f, (rgba >> 16 & 255) / 255f, (rgba >> 8 & 255) / 255f, (rgba & 255) / 255f);

    /// <summary>Reads "#RRGGBB" or "#RRGGBBAA". The "#" can be left out.</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        text = text.TrimStart('#');
        color = default;
        if (text.Length is not (6 or 8) || !uint.TryParse(text, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var n))
            return false;
        // Six digits carry no alpha, so they move up a byte and 255 fills the gap: FF8000 becomes
        // FF8000FF, which is opaque.
        color = FromRgba(text.Length == 6 ? n << 8 | 255 : n);
        return true;
    }
}
