/*
 * Writes patches in the BSDIFF40 layout. Create works out the byte differences and a single
 * control step, then hands them to Join, which packs and frames them. Join can also be called
 * directly with steps of the caller's own, including negative skips.
 */
using System.Buffers.Binary;
using ICSharpCode.SharpZipLib.BZip2;

namespace Kestrine.Tests;

/// <summary>
/// Creates the simplest patch from one content to another: it changes all bytes in place, and appends what the new content has beyond the
/// old one's length.
/// </summary>
static class BinaryDiff
{
    public static byte[] Create(byte[] old, byte[] wanted)
    {
        var common = Math.Min(old.Length, wanted.Length);
        var differences = new byte[common];
        // The cast wraps modulo 256: from 250 to 4 the difference is 10, and 250 + 10 wraps back
        // to 4.
        for (var i = 0; i < common; i++) differences[i] = (byte)(wanted[i] - old[i]);
        return Join(wanted.Length, [(common, wanted.Length - common, 0)], differences, wanted[common..]);
    }

    /// <summary>
    /// The header holds the packed sizes of the first two blocks and the unpacked result length.
    /// The extra block's size isn't stored, as it runs to the end.
    /// </summary>
    public static byte[] Join(long length, (long Changed, long Added, long Skipped)[] steps, byte[] differences, byte[] extra)
    {
        var control = Pack([.. steps.SelectMany(static step => new[] { step.Changed, step.Added, step.Skipped }).SelectMany(Number)]);
        var changes = Pack(differences);
        return
        [
            .. "BSDIFF40"u8, .. Number(control.Length), .. Number(changes.Length), .. Number(length),
            .. control, .. changes, .. Pack(extra),
        ];
    }

    /// <summary>
    /// Negative numbers are stored as a magnitude with the top bit set, not as two's complement: -5
    /// becomes 05, six zero bytes, then 80 in hex.
    /// </summary>
    static byte[] Number(long value)
    {
        var bytes = new byte[8];
        BinaryPrimitives.WriteInt64LittleEndian(bytes, value < 0 ? long.MinValue | -value : value);
        return bytes;
    }

    static byte[] Pack(byte[] bytes)
    {
        using MemoryStream result = new();
        // The BZip2 stream must be disposed before the result is read, since only then is its last
        // block written.
        using (BZip2OutputStream packing = new(result) { IsStreamOwner = false }) packing.Write(bytes);
        return result.ToArray();
    }
}
