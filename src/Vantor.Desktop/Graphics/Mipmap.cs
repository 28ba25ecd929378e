using System.Runtime.InteropServices;

namespace Vantor.Desktop.Graphics;

static class Mipmap
{
    /// <summary>
    /// Returns the picture at half its size. Each pixel is the mean of four. If the width or height is odd, the last column or row is left
    /// out.
    /// </summary>
    public static byte[] Halve(ReadOnlySpan<byte> rgba, int width, int height)
    {
        var halfWidth = Math.Max(1, width / 2);
        var halfHeight = Math.Max(1, height / 2);
        var right = width > 1 ? 1 : 0;
        var down = height > 1 ? width : 0;
        var from = MemoryMarshal.Cast<byte, uint>(rgba);
        var half = new byte[halfWidth * halfHeight * 4];
        var to = MemoryMarshal.Cast<byte, uint>(half.AsSpan());
        for (var y = 0; y < halfHeight; y++)
            for (var x = 0; x < halfWidth; x++)
            {
                var at = y * 2 * width + x * 2;
                to[y * halfWidth + x] = Mean(from[at], from[at + right], from[at + down], from[at + right + down]);
            }
        return half;
    }

    /// <summary>Returns the mean of four pixels. Computes two channels at a time, each with enough bits for its sum.</summary>
    static uint Mean(uint a, uint b, uint c, uint d)
    {
        const uint Mask = 0x00FF00FF, Rounding = 0x00020002;
        var even = (a & Mask) + (b & Mask) + (c & Mask) + (d & Mask) + Rounding;
        var odd = (a >> 8 & Mask) + (b >> 8 & Mask) + (c >> 8 & Mask) + (d >> 8 & Mask) + Rounding;
        return even >> 2 & Mask | (odd >> 2 & Mask) << 8;
    }
}
