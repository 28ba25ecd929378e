namespace Quillon.Hosting;

/// <summary>Records hold a colour in one number, red in its highest byte and alpha in its lowest.</summary>
public static class ColourUtils
{
    public static Color ToColour(uint packed) => Color.FromRgba(packed);

    public static Color ToColour(int packed) => Color.FromRgba((uint)packed);

    public static int ToInt(Color colour) => (int)ToUint(colour);

    public static uint ToUint(Color colour) => Byte(colour.R) << 24 | Byte(colour.G) << 16 | Byte(colour.B) << 8 | Byte(colour.A);

    // Rounded, so that a colour that was unpacked packs to the same number again.
    static uint Byte(float channel) => (uint)MathF.Round(Math.Clamp(channel, 0, 1) * 255);
}
