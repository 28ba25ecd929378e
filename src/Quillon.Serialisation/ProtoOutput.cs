using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;

namespace Quillon.Serialisation;

/// <summary>
/// Encodes records into one growing buffer. When a nested record is complete, its length is inserted before its content.
/// </summary>
public sealed class ProtoOutput
{
    [ThreadStatic] static ProtoOutput? spare;

    byte[] buffer = new byte[5120];
    int position;

    /// <summary>Whether fields that are marked as <see cref="Wire.Never"/> are written as well, for tools.</summary>
    public bool WriteAll { get; init; }

    /// <summary>The last bytes of every negative 32-bit number, since these are encoded with 64 bits.</summary>
    public static ReadOnlySpan<byte> NegativeVarIntSuffix => [0xFF, 0xFF, 0xFF, 0xFF, 0x01];

    /// <summary>Empties the writer for the next record, but keeps its buffer.</summary>
    public void Prepare() => position = 0;

    public ReadOnlySpan<byte> Written => buffer.AsSpan(0, position);

    public static byte[] ToBytes(ProtoItem item) => Encode(item, static output => output.Written.ToArray());

    public static uint ComputeCrc32(ProtoItem item) => Encode(item, static output => Crc32.Compute(output.Written));

    static T Encode<T>(ProtoItem item, Func<ProtoOutput, T> result)
    {
        // Each thread keeps a spare writer. It isn't available while a record is written, since that record may encode another one.
        var output = spare ?? new ProtoOutput();
        spare = null;
        try
        {
            item.Write(output);
            return result(output);
        }
        finally
        {
            output.position = 0;
            spare = output;
        }
    }

    public void Write(int field, int value)
    {
        WriteTag(field, WireType.Varint);
        WriteVarInt(value);
    }

    public void WriteZ(int field, int value) => Write(field, Zig(value));

    public void Write(int field, uint value)
    {
        WriteTag(field, WireType.Varint);
        WriteVarUint(value);
    }

    public void Write(int field, long value) => Write(field, (ulong)value);

    public void WriteZ(int field, long value) => Write(field, Zig(value));

    public void Write(int field, ulong value)
    {
        WriteTag(field, WireType.Varint);
        WriteVarUlong(value);
    }

    public void WriteFixedUlong(int field, ulong value)
    {
        WriteTag(field, WireType.Fixed64);
        WriteFixed64(value);
    }

    public void Write(int field, float value)
    {
        WriteTag(field, WireType.Fixed32);
        WriteFixed32(BitConverter.SingleToUInt32Bits(value));
    }

    public void Write(int field, double value)
    {
        WriteTag(field, WireType.Fixed64);
        WriteFixed64(BitConverter.DoubleToUInt64Bits(value));
    }

    public void Write(int field, bool value) => Write(field, value ? 1u : 0u);

    public void Write(int field, string? value)
    {
        WriteTag(field, WireType.String);
        WriteText(value);
    }

    /// <param name="format">"N" for 32 digits, "D" for the hyphenated form, anything else for 16 bytes.</param>
    public void Write(int field, TesselGuid value, string? format = null)
    {
        WriteTag(field, WireType.String);
        WritePayload(value, format);
    }

    /// <summary>Writes an array, even an empty one. Null is left out.</summary>
    public void Write(int field, byte[]? value)
    {
        if (value is null) return;
        WriteTag(field, WireType.String);
        WriteVarUint((uint)value.Length);
        value.CopyTo(Room(value.Length));
    }

    public void Write(int field, TimeSpan value) => Write(field, value.Ticks / TimeSpan.TicksPerMillisecond);

    /// <summary>Writes a nested record. Null is written as an empty record.</summary>
    public void Write(int field, ProtoItem? item)
    {
        var start = Begin(field);
        item?.Write(this);
        End(start);
    }

    public void WritePacked<TForm, T>(int field, T[]? items) where TForm : struct, IWireForm<T> =>
        WritePacked<TForm, T>(field, items.AsSpan());

    public void WritePacked<TForm, T>(int field, List<T>? items) where TForm : struct, IWireForm<T> =>
        WritePacked<TForm, T>(field, CollectionsMarshal.AsSpan(items));

    void WritePacked<TForm, T>(int field, Span<T> items) where TForm : struct, IWireForm<T>
    {
        if (items.IsEmpty) return;
        var start = Begin(field);
        foreach (var item in items)
            TForm.Write(this, item);
        End(start);
    }

    /// <summary>Writes a field for each element, except null strings.</summary>
    public void WriteRepeated<TForm, T>(int field, T[]? items) where TForm : struct, IWireForm<T> =>
        WriteRepeated<TForm, T>(field, items.AsSpan());

    public void WriteRepeated<TForm, T>(int field, List<T>? items) where TForm : struct, IWireForm<T> =>
        WriteRepeated<TForm, T>(field, CollectionsMarshal.AsSpan(items));

    void WriteRepeated<TForm, T>(int field, Span<T> items) where TForm : struct, IWireForm<T>
    {
        foreach (var item in items)
        {
            if (item is null) continue;
            WriteTag(field, TForm.Wire);
            TForm.Write(this, item);
        }
    }

    public void WritePacked(int field, IReadOnlyList<ProtoItem?>? items)
    {
        if (items is null or { Count: 0 }) return;
        var start = Begin(field);
        for (var i = 0; i < items.Count; i++)
        {
            var element = Begin();
            items[i]?.Write(this);
            End(element);
        }
        End(start);
    }

    public void WriteRepeated(int field, IReadOnlyList<ProtoItem?>? items)
    {
        for (var i = 0; i < items?.Count; i++)
            Write(field, items[i]);
    }

    /// <summary>Starts a nested record, whose fields follow. Returns the value that <see cref="End"/> needs.</summary>
    public int Begin(int field)
    {
        WriteTag(field, WireType.String);
        return Begin();
    }

    int Begin()
    {
        Room(1);
        return position;
    }

    /// <summary>
    /// Writes a nested record's length, for which one byte was reserved. If more are needed, which is rare, the content is moved.
    /// </summary>
    public void End(int start)
    {
        var length = position - start;
        if (length >= 0x80)
        {
            var more = SizeCalculator.ComputeRawVarint32Size((uint)length) - 1;
            Room(more);
            buffer.AsSpan(start, length).CopyTo(buffer.AsSpan(start + more));
        }
        var at = start - 1;
        for (; length >= 0x80; length >>= 7)
            buffer[at++] = (byte)(length | 0x80);
        buffer[at] = (byte)length;
    }

    internal static uint Zig(int value) => (uint)(value << 1 ^ value >> 31);

    internal static ulong Zig(long value) => (ulong)(value << 1 ^ value >> 63);

    internal void WriteVarInt(int value)
    {
        if (value >= 0)
            WriteVarUint((uint)value);
        else
            WriteVarUlong((ulong)value);
    }

    internal void WriteVarUint(uint value)
    {
        var room = Reserve(5);
        var count = 0;
        for (; value >= 0x80; value >>= 7)
            room[count++] = (byte)(value | 0x80);
        room[count++] = (byte)value;
        position += count;
    }

    internal void WriteVarUlong(ulong value)
    {
        var room = Reserve(10);
        var count = 0;
        for (; value >= 0x80; value >>= 7)
            room[count++] = (byte)(value | 0x80);
        room[count++] = (byte)value;
        position += count;
    }

    internal void WriteFixed32(uint value) => BinaryPrimitives.WriteUInt32LittleEndian(Room(4), value);

    internal void WriteFixed64(ulong value) => BinaryPrimitives.WriteUInt64LittleEndian(Room(8), value);

    internal void WriteText(string? value)
    {
        if (string.IsNullOrEmpty(value))
        {
            WriteVarUint(0);
            return;
        }

        if (value.Length * 3 < 0x80)
        {
            var room = Reserve(0x80);
            var length = Encoding.UTF8.GetBytes(value, room[1..]);
            room[0] = (byte)length;
            position += length + 1;
            return;
        }

        var size = Encoding.UTF8.GetByteCount(value);
        WriteVarUint((uint)size);
        Encoding.UTF8.GetBytes(value, Room(size));
    }

    internal void WritePayload(TesselGuid value, string? format)
    {
        if (value.IsEmpty)
            WriteVarUint(0);
        else if (format == "N")
            WriteText(value.ToString());
        else if (format == "D")
            WriteText(value.ToHyphenatedString());
        else
        {
            WriteVarUint(16);
            value.WriteTo(Room(16));
        }
    }

    void WriteTag(int field, WireType type) => WriteVarUint((uint)field << 3 | (uint)type);

    /// <summary>Returns the next bytes of the buffer, and moves the position behind them.</summary>
    Span<byte> Room(int size)
    {
        var room = Reserve(size)[..size];
        position += size;
        return room;
    }

    /// <summary>Ensures that the buffer has this much space, without moving the position.</summary>
    Span<byte> Reserve(int size)
    {
        if (buffer.Length - position < size)
            Array.Resize(ref buffer, Math.Max(buffer.Length * 2, position + size));
        return buffer.AsSpan(position);
    }
}
