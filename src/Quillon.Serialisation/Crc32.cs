namespace Quillon.Serialisation;

/// <summary>Calculates CRC-32 checksums, for example of downloaded files and of the player's saves.</summary>
public static class Crc32
{
    public static uint Compute(ReadOnlySpan<byte> bytes) => System.IO.Hashing.Crc32.HashToUInt32(bytes);
}
