namespace Quillon.Serialisation;

/// <summary>The checksum that catalogues list for their files.</summary>
public static class Crc32
{
    public static uint Compute(ReadOnlySpan<byte> bytes) => System.IO.Hashing.Crc32.HashToUInt32(bytes);
}
