using System.Globalization;

namespace Kestrine.Game.Configuration;

/// <summary>Colours in records are hexadecimal texts: RRGGBB, or AARRGGBB with the alpha in front.</summary>
public static class GradientStringExtensions
{
    /// <summary>Stands out on every screen, so that a mistyped colour is seen.</summary>
    static readonly Color unreadable = new(1, 0, 1);

    public static Color GetColorFromHexString(string? colourStr) => TryRead(colourStr, out var colour) ? colour : unreadable;

    /// <summary>The same, but a mistyped colour is transparent.</summary>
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

    /// <summary>Without the alpha.</summary>
    public static string GetHexFromColor(Color colour) => $"{Byte(colour.R):X2}{Byte(colour.G):X2}{Byte(colour.B):X2}";

    static int Byte(float channel) => (int)(Math.Clamp(channel, 0, 1) * 255);
}
