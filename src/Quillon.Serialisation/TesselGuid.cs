/*
 * Stores an identifier as two unsigned 64-bit halves, the upper one first, and converts it to and
 * from bytes and hexadecimal text. Byte methods use big-endian order, so the bytes follow the same
 * order as the printed digits. Both parsers pass their digits through AddDigit, but FromHexString
 * demands 32 digits of a text that isn't empty, while FromHexStringBytes accepts fewer.
 * TesselGuidConverter offers the strict parser to code that converts values through the component
 * model.
 */
using System.Buffers.Binary;
using System.ComponentModel;
using System.Globalization;
using System.Text;

namespace Quillon.Serialisation;

/// <summary>A 128-bit identifier of two halves.</summary>
[TypeConverter(typeof(TesselGuidConverter))]
public readonly record struct TesselGuid(ulong High64, ulong Low64) : IComparable<TesselGuid>, IComparable
{
    /// <summary>
    /// Needs no initialiser, because the default of the struct has 0 in both halves.
    /// </summary>
    public static readonly TesselGuid Empty;

    public bool IsEmpty => High64 == 0 && Low64 == 0;

    /// <summary>
    /// ToByteArray stores the first three groups of a Guid in little-endian order, so the result
    /// prints other digits than the Guid would.
    /// </summary>
    public static TesselGuid NewGuid() => FromRawBytes(Guid.NewGuid().ToByteArray());

    /// <summary>
    /// Longer input is accepted, but only its first 16 bytes are read.
    /// </summary>
    public static TesselGuid FromRawBytes(ReadOnlySpan<byte> bytes) => bytes.Length >= 16
        ? new(BinaryPrimitives.ReadUInt64BigEndian(bytes), BinaryPrimitives.ReadUInt64BigEndian(bytes[8..]))
        : throw new ArgumentException("Raw bytes must have 16 available for guid");

    /// <summary>Reads the first 32 hexadecimal digits, and skips all other characters.</summary>
    public static TesselGuid FromHexString(string? text, int offset = 0)
    {
        // Mirrors ToString, which returns an empty text for Empty, so that value survives a round
        // trip.
        if (string.IsNullOrEmpty(text)) return Empty;
        var digits = 0;
        Span<ulong> halves = [0, 0];
        foreach (var character in text.AsSpan(offset))
        {
            if (!char.IsAsciiHexDigit(character)) continue;
            // Digits 0 to 15 go to halves[0] and digits 16 to 31 to halves[1].
            AddDigit(ref halves[digits / 16], character);
            digits++;
            if (digits == 32) return new(halves[0], halves[1]);
        }
        throw new ArgumentException($"String '{text}' didn't contain enough hex");
    }

    /// <summary>Reads up to 32 hexadecimal digits in ASCII. The first 16 form the upper half, even if others are missing.</summary>
    public static TesselGuid FromHexStringBytes(ReadOnlySpan<byte> bytes)
    {
        var digits = 0;
        Span<ulong> halves = [0, 0];
        foreach (var character in bytes)
        {
            if (digits == 32 || !char.IsAsciiHexDigit((char)character)) continue;
            AddDigit(ref halves[digits++ / 16], (char)character);
        }
        // Missing digits aren't padded on the right: "12ab" gives High64 = 0x12ab and Low64 = 0.
        return new(halves[0], halves[1]);
    }

    /// <summary>
    /// The span must have room for 16 bytes, otherwise the writer or the slice throws.
    /// </summary>
    public void WriteTo(Span<byte> bytes)
    {
        BinaryPrimitives.WriteUInt64BigEndian(bytes, High64);
        BinaryPrimitives.WriteUInt64BigEndian(bytes[8..], Low64);
    }

    /// <summary>Appends the 16 bytes.</summary>
    public void ToBytes(List<byte> output)
    {
        Span<byte> bytes = stackalloc byte[16];
        WriteTo(bytes);
        output.AddRange(bytes);
    }

    public override string ToString() => IsEmpty ? "" : $"{High64:x16}{Low64:x16}";

    public string ToHyphenatedString()
    {
        // Formats the halves directly, because ToString would return no digits to slice for an
        // empty identifier. The groups have 8, 4, 4, 4 and 12 digits.
        var digits = $"{High64:x16}{Low64:x16}";
        return $"{digits[..8]}-{digits[8..12]}-{digits[12..16]}-{digits[16..20]}-{digits[20..]}";
    }

    /// <summary>Appends the 32 digits, even if all are 0.</summary>
    public void ToHexStringBytes(List<byte> output) => output.AddRange(Encoding.ASCII.GetBytes($"{High64:x16}{Low64:x16}"));

    public void ToHexStringBytesWithHypens(List<byte> output) => output.AddRange(Encoding.ASCII.GetBytes(ToHyphenatedString()));

    public override int GetHashCode() => unchecked(Fold(High64) * 397 ^ Fold(Low64));

    /// <summary>
    /// XORs the upper 32 bits into the lower ones, so that both affect the hash: 0x0000000100000002
    /// gives 1 ^ 2 = 3.
    /// </summary>
    static int Fold(ulong half) => (int)(half ^ half >> 32);

    /// <summary>
    /// Compares unsigned halves, the upper one first, which is also the ordinal order of the
    /// 32-digit texts.
    /// </summary>
    public int CompareTo(TesselGuid other) =>
        High64 != other.High64 ? High64.CompareTo(other.High64) : Low64.CompareTo(other.Low64);

    public int CompareTo(object? other) => other switch
    {
        null => 1,
        TesselGuid guid => CompareTo(guid),
        _ => throw new ArgumentException("Object must be of type TesselGuid"),
    };

    public static bool operator <(TesselGuid left, TesselGuid right) => left.CompareTo(right) < 0;
    public static bool operator >(TesselGuid left, TesselGuid right) => left.CompareTo(right) > 0;
    public static bool operator <=(TesselGuid left, TesselGuid right) => left.CompareTo(right) <= 0;
    public static bool operator >=(TesselGuid left, TesselGuid right) => left.CompareTo(right) >= 0;

    /// <summary>
    /// Expects a character that the caller has checked to be a hexadecimal digit. Setting bit 0x20
    /// turns upper case into lower case, so 'B' becomes 'b' and yields 1 + 10 = 11. Sixteen digits
    /// fill a half; one more would push out the first.
    /// </summary>
    static void AddDigit(ref ulong half, char character) =>
        half = half << 4 | (uint)(character <= '9' ? character - '0' : (character | 0x20) - 'a' + 10);
}

public sealed class TesselGuidConverter : TypeConverter
{
    public override bool CanConvertFrom(ITypeDescriptorContext? context, Type sourceType) =>
        sourceType == typeof(string) || base.CanConvertFrom(context, sourceType);

    /// <summary>
    /// A text with too few digits throws an ArgumentException from the parser. Values of other
    /// types are left to the base class.
    /// </summary>
    public override object? ConvertFrom(ITypeDescriptorContext? context, CultureInfo? culture, object value) =>
        value is string text ? TesselGuid.FromHexString(text) : base.ConvertFrom(context, culture, value);
}
