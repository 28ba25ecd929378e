using System.Numerics;

namespace Quillon.Serialisation;

/// <summary>Calculates how many bytes a number takes in a message.</summary>
public static class SizeCalculator
{
    public static int ComputeRawVarint32Size(uint value) => ComputeRawVarint64Size((ulong)value);

    /// <summary>Returns the number's encoded size. Negative numbers are encoded with 64 bits.</summary>
    public static int ComputeRawVarint32Size(int value) => ComputeRawVarint64Size((ulong)value);

    public static int ComputeRawVarint64Size(long value) => ComputeRawVarint64Size((ulong)value);

    public static int ComputeRawVarint64Size(ulong value) => (BitOperations.Log2(value | 1) + 7) / 7;
}
