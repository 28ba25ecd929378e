using System.Buffers.Binary;

namespace Kestrine.Game.Commands;

/// <summary>
/// Detects damaged saves by a checksum in front of them. Without it, most damaged saves could be parsed, but would contain wrong data. The
/// checksum is written as a field of the profile that no version knows, so older versions can read the save, too. Older saves have none.
/// </summary>
static class SaveChecksum
{
    const int Field = 1001, Length = 6;

    // The field's number, and its type: a value of four bytes.
    static ReadOnlySpan<byte> Tag => [(Field << 3 | 5) & 0x7F | 0x80, Field << 3 >> 7];

    public static byte[] PrependTo(ReadOnlySpan<byte> profile)
    {
        var save = new byte[Length + profile.Length];
        Tag.CopyTo(save);
        BinaryPrimitives.WriteUInt32LittleEndian(save.AsSpan(Tag.Length), Crc32.Compute(profile));
        profile.CopyTo(save.AsSpan(Length));
        return save;
    }

    /// <summary>Returns the profile's bytes, or null if they don't match the checksum.</summary>
    public static byte[]? Verify(byte[] save)
    {
        if (save.Length > Length)
        {
            var profile = save.AsSpan(Length);
            if (BinaryPrimitives.ReadUInt32LittleEndian(save.AsSpan(Tag.Length)) == Crc32.Compute(profile)) return profile.ToArray();
        }
        return save.AsSpan().StartsWith(Tag) ? null : save;
    }
}
