using System.Numerics;

namespace Quillon.Serialisation;

/// <summary>How many bytes a number takes.</summary>
public static class SizeCalculator
{
    public static int ComputeRawVarint32Size(uint value) => ComputeRawVarint64Size((ulong)value);

    /// <summary>Negative numbers travel as 64-bit ones.</summary>
    public static int ComputeRawVarint32Size(int value) => ComputeRawVarint64Size((ulong)value);

    public static int ComputeRawVarint64Size(long value) => ComputeRawVarint64Size((ulong)value);

    public static int ComputeRawVarint64Size(ulong value) => (BitOperations.Log2(value | 1) + 7) / 7;
}
