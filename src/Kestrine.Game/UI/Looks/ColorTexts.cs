using System.Globalization;

namespace Kestrine.Game.UI.Looks;

/// <summary>Colours as configuration writes them.</summary>
public static class ColorTexts
{
    const uint Magenta = 0xFFFF00FF;

    /// <summary>Six digits for red, green and blue; eight begin with the alpha. Nothing is transparent, and nonsense magenta.</summary>
    public static Color GetColorFromHexString(string? text)
    {
        text = text?.Trim();
        if (string.IsNullOrEmpty(text))
            return default;
        if (!uint.TryParse(text, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var argb))
            argb = Magenta;
        var alpha = text.Length >= 7 ? argb >> 24 : 255;
        return new((argb >> 16 & 255) / 255f, (argb >> 8 & 255) / 255f, (argb & 255) / 255f, alpha / 255f);
    }
}
