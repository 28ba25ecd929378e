using System.Security.Cryptography;

namespace Quillon.Serialisation;

/// <summary>The checksum by which the server knows a version of a database.</summary>
public static class ChecksumCalculator
{
    public static string Calc(byte[] bytes) => Convert.ToHexStringLower(MD5.HashData(bytes));
}
