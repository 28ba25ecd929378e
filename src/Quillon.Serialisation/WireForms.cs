/*
 * Pairs each element type with a wire type, a reader and a writer, which generic code reaches
 * through a type argument and static members. The forms have no state and leave the encoding to
 * ProtoInput and ProtoOutput. Some element types have several forms, and then the chosen form
 * decides how the value is written. Data must be read with a form that matches the one that wrote
 * it, since different forms can share a wire type.
 */
using System.Runtime.CompilerServices;

namespace Quillon.Serialisation;

/// <summary>
/// Encodes and decodes the elements of a list. Implemented by structs, so that the JIT generates separate code for each type of list,
/// without a call per element.
/// </summary>
public interface IWireForm<T>
{
    /// <summary>
    /// Must agree with what Read consumes and Write produces, because the wire type tells a reader
    /// how the value is delimited.
    /// </summary>
    static abstract WireType Wire { get; }
    static abstract T Read(ProtoInput input);
    static abstract void Write(ProtoOutput output, T value);
}

public readonly struct IntForm : IWireForm<int>
{
    public static WireType Wire => WireType.Varint;
    public static int Read(ProtoInput input) => input.ReadInt();
    public static void Write(ProtoOutput output, int value) => output.WriteVarInt(value);
}

/// <summary>
/// ZigZag numbering alternates between signs (0, -1, 1, -2 become 0, 1, 2, 3), so small negative
/// numbers stay short. A mix-up with IntForm isn't visible in the wire type, which is Varint for
/// both: a stored 1 means 1 there, but -1 here.
/// </summary>
public readonly struct IntZForm : IWireForm<int>
{
    public static WireType Wire => WireType.Varint;
    public static int Read(ProtoInput input) => input.ReadIntZ();
    public static void Write(ProtoOutput output, int value) => output.WriteVarUint(ProtoOutput.Zig(value));
}

public readonly struct UintForm : IWireForm<uint>
{
    public static WireType Wire => WireType.Varint;
    public static uint Read(ProtoInput input) => input.ReadUint();
    public static void Write(ProtoOutput output, uint value) => output.WriteVarUint(value);
}

public readonly struct LongForm : IWireForm<long>
{
    public static WireType Wire => WireType.Varint;
    public static long Read(ProtoInput input) => input.ReadLong();
    /// <summary>
    /// The cast keeps the bits, so -1 becomes the largest ulong and takes ten bytes as a varint.
    /// </summary>
    public static void Write(ProtoOutput output, long value) => output.WriteVarUlong((ulong)value);
}

/// <summary>
/// Suits lists with small negative numbers: -1 is stored as 1, in one byte instead of the ten that
/// LongForm needs.
/// </summary>
public readonly struct LongZForm : IWireForm<long>
{
    public static WireType Wire => WireType.Varint;
    public static long Read(ProtoInput input) => input.ReadLongZ();
    public static void Write(ProtoOutput output, long value) => output.WriteVarUlong(ProtoOutput.Zig(value));
}

public readonly struct UlongForm : IWireForm<ulong>
{
    public static WireType Wire => WireType.Varint;
    public static ulong Read(ProtoInput input) => input.ReadUlong();
    public static void Write(ProtoOutput output, ulong value) => output.WriteVarUlong(value);
}

public readonly struct FloatForm : IWireForm<float>
{
    public static WireType Wire => WireType.Fixed32;
    public static float Read(ProtoInput input) => input.ReadFloat();
    /// <summary>
    /// Copies the bits instead of converting the number, so 1f is written as 0x3F800000, and
    /// negative zero keeps its sign.
    /// </summary>
    public static void Write(ProtoOutput output, float value) => output.WriteFixed32(BitConverter.SingleToUInt32Bits(value));
}

public readonly struct DoubleForm : IWireForm<double>
{
    public static WireType Wire => WireType.Fixed64;
    public static double Read(ProtoInput input) => input.ReadDouble();
    /// <summary>
    /// Works like FloatForm with 64 bits: 1.0 is written as 0x3FF0000000000000.
    /// </summary>
    public static void Write(ProtoOutput output, double value) => output.WriteFixed64(BitConverter.DoubleToUInt64Bits(value));
}

public readonly struct BoolForm : IWireForm<bool>
{
    public static WireType Wire => WireType.Varint;
    public static bool Read(ProtoInput input) => input.ReadBool();
    /// <summary>
    /// Writes 1 or 0, each of which fits in a single varint byte.
    /// </summary>
    public static void Write(ProtoOutput output, bool value) => output.WriteVarUint(value ? 1u : 0u);
}

public readonly struct StringForm : IWireForm<string>
{
    public static WireType Wire => WireType.String;
    public static string Read(ProtoInput input) => input.ReadString();
    public static void Write(ProtoOutput output, string value) => output.WriteText(value);
}

public readonly struct GuidForm : IWireForm<TesselGuid>
{
    public static WireType Wire => WireType.String;
    public static TesselGuid Read(ProtoInput input) => input.ReadGuid();
    /// <summary>
    /// Passes no text format, unlike the two forms below. All three read through the same ReadGuid
    /// call, so choosing between them affects only the output.
    /// </summary>
    public static void Write(ProtoOutput output, TesselGuid value) => output.WritePayload(value, null);
}

/// <summary>Writes an identifier as 32 digits.</summary>
public readonly struct GuidDigitsForm : IWireForm<TesselGuid>
{
    public static WireType Wire => WireType.String;
    public static TesselGuid Read(ProtoInput input) => input.ReadGuid();
    public static void Write(ProtoOutput output, TesselGuid value) => output.WritePayload(value, "N");
}

/// <summary>Writes an identifier as digits in groups, with hyphens between them.</summary>
public readonly struct GuidHyphensForm : IWireForm<TesselGuid>
{
    public static WireType Wire => WireType.String;
    public static TesselGuid Read(ProtoInput input) => input.ReadGuid();
    public static void Write(ProtoOutput output, TesselGuid value) => output.WritePayload(value, "D");
}

/// <summary>Encodes an enumeration as an unsigned number, which is cut to the enumeration's own size when it is read.</summary>
public readonly struct EnumForm<T> : IWireForm<T> where T : unmanaged, Enum
{
    public static WireType Wire => WireType.Varint;

    public static T Read(ProtoInput input)
    {
        var value = input.ReadUint();
        // Reinterprets the first bytes of the number as T, which on a little-endian machine are
        // its lowest ones: 0x103 becomes 3 for an enumeration of one byte. T may not be larger
        // than the 4 bytes of the number.
        return Unsafe.As<uint, T>(ref value);
    }

    /// <summary>
    /// BitCast throws if the sizes differ, so each arm must match the size of T. Going through an
    /// unsigned type of the same size avoids sign extension: -1 in an enumeration based on sbyte is
    /// written as 255, and Read turns the low byte 0xFF back into -1.
    /// </summary>
    public static void Write(ProtoOutput output, T value) => output.WriteVarUint(Unsafe.SizeOf<T>() switch
    {
        1 => Unsafe.BitCast<T, byte>(value),
        2 => Unsafe.BitCast<T, ushort>(value),
        _ => Unsafe.BitCast<T, uint>(value),
    });
}
