using System.Security.Cryptography;

namespace Quillon.Serialisation;

/// <summary>Calculates the checksum by which the server identifies a version of a database.</summary>
public static class ChecksumCalculator
{
    public static string Calc(byte[] bytes) => Convert.ToHexStringLower(MD5.HashData(bytes));
}
