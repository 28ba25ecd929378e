using System.Buffers.Binary;

namespace Kestrine.Game.Commands;

/// <summary>
/// A checksum in front of a save, since most damaged saves can still be parsed, but with other songs. It is written as a field of the
/// profile that no version knows, so versions without checksums can read the save, too. Older saves have none.
/// </summary>
static class SaveChecksum
{
    const int Field = 1001, Length = 6;

    // The field's number and type, which stands for a value of four bytes.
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
