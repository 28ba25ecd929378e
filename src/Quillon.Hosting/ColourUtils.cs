namespace Quillon.Hosting;

/// <summary>Converts colours to and from the numbers in records, which have red in their highest byte and alpha in their lowest.</summary>
public static class ColourUtils
{
    public static Color ToColour(uint packed) => Color.FromRgba(packed);

    public static Color ToColour(int packed) => Color.FromRgba((uint)packed);

    public static Color ToColour(int? packed, Color otherwise) => packed is { } colour ? ToColour(colour) : otherwise;

    public static int ToInt(Color colour) => (int)ToUint(colour);

    public static uint ToUint(Color colour) => Byte(colour.R) << 24 | Byte(colour.G) << 16 | Byte(colour.B) << 8 | Byte(colour.A);

    public static Color WithR(this Color colour, float r) => colour with { R = r };
    public static Color WithG(this Color colour, float g) => colour with { G = g };
    public static Color WithB(this Color colour, float b) => colour with { B = b };
    public static Color WithA(this Color colour, float a) => colour with { A = a };

    // Truncated, not rounded. Even so, an unpacked colour is packed to the same number again.
    static uint Byte(float channel) => (uint)(Math.Clamp(channel, 0, 1) * 255);
}
