using System.Globalization;

namespace Kestrine.Game.Configuration;

/// <summary>Converts colours to and from the hexadecimal texts in records: RRGGBB, or AARRGGBB with the alpha first.</summary>
public static class GradientStringExtensions
{
    /// <summary>The colour for mistyped texts. It stands out on every screen.</summary>
    static readonly Color unreadable = new(1, 0, 1);

    public static Color GetColorFromHexString(string? colourStr) => TryRead(colourStr, out var colour) ? colour : unreadable;

    /// <summary>Reads a colour. Returns a transparent one if the text is mistyped.</summary>
    public static Color GetColor32FromHexString(string? colourStr) => TryRead(colourStr, out var colour) ? colour : Color.Clear;

    public static Color ToColor(this string? text) => GetColorFromHexString(text);

    static bool TryRead(string? colourStr, out Color colour)
    {
        colour = Color.Clear;
        var text = colourStr.AsSpan().Trim();
        if (text.IsEmpty) return true;
        if (!uint.TryParse(text, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var argb)) return false;
        colour = Color.FromRgba(argb << 8 | argb >> 24);
        if (text.Length <= 6) colour = colour.WithAlpha(1);
        return true;
    }

    /// <summary>Returns the colour as RRGGBB, without its alpha.</summary>
    public static string GetHexFromColor(Color colour) => $"{Byte(colour.R):X2}{Byte(colour.G):X2}{Byte(colour.B):X2}";

    static int Byte(float channel) => (int)(Math.Clamp(channel, 0, 1) * 255);
}
