/*
 * Samples a gradient from end to end into a texture one pixel high.
 */
using Vantor.Animation;

namespace Kestrine.Play.Drawing;

static class GradientTexture
{
    /// <summary>Creates a texture with one row of colours, multiplied by their alpha.</summary>
    public static Texture Make(Gradient gradient, int width)
    {
        Span<byte> pixels = stackalloc byte[width * 4];
        for (var i = 0; i < width; i++)
        {
            // Dividing by width - 1 puts the last pixel exactly at 1: a width of 5 samples 0,
            // 0.25, 0.5, 0.75 and 1.
            var color = gradient.Evaluate(i / (width - 1f));
            for (var channel = 0; channel < 4; channel++)
                pixels[i * 4 + channel] = (byte)MathF.Round(
                    255 * Math.Clamp(channel == 3 ? color.A : ((Vector4)color)[channel] * color.A, 0, 1));
        }
        return new(width, 1, pixels);
    }
}
