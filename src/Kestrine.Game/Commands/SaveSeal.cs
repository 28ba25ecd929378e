using System.Buffers.Binary;

namespace Kestrine.Game.Commands;

/// <summary>
/// A checksum in front of a save: most changed bytes still make a profile, with other songs. It is a field of the profile that no version
/// knows, so those without it read the save too; older saves have none.
/// </summary>
static class SaveSeal
{
    const int Field = 1001, Length = 6;

    // The field's number and its type, four bytes.
    static ReadOnlySpan<byte> Tag => [(Field << 3 | 5) & 0x7F | 0x80, Field << 3 >> 7];

    public static byte[] Close(ReadOnlySpan<byte> profile)
    {
        var save = new byte[Length + profile.Length];
        Tag.CopyTo(save);
        BinaryPrimitives.WriteUInt32LittleEndian(save.AsSpan(Tag.Length), Crc32.Compute(profile));
        profile.CopyTo(save.AsSpan(Length));
        return save;
    }

    /// <summary>The profile's bytes, or nothing where they aren't those that were sealed.</summary>
    public static byte[]? Open(byte[] save)
    {
        if (save.Length > Length)
        {
            var profile = save.AsSpan(Length);
            if (BinaryPrimitives.ReadUInt32LittleEndian(save.AsSpan(Tag.Length)) == Crc32.Compute(profile)) return profile.ToArray();
        }
        return save.AsSpan().StartsWith(Tag) ? null : save;
    }
}
