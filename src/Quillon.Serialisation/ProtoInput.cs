using System.Buffers.Binary;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Text;

namespace Quillon.Serialisation;

/// <summary>
/// Decodes records from a byte array. Records read themselves: they request one field header after another, and read or skip each field.
/// The bytes may be damaged or hostile, so lengths are checked before anything is allocated, and the nesting is limited.
/// </summary>
public sealed partial class ProtoInput
{
    /// <summary>
    /// Messages with more nested levels are refused, since each level needs stack space. No valid message comes near this limit.
    /// </summary>
    public const int MaxDepth = 100;

    /// <summary>
    /// Limits the memory for a message's records: a fixed amount, plus 64 bytes for each byte of the message. An empty record takes one
    /// byte in a message but hundreds in memory, so a small message could use up all memory. Real records take up to 29 bytes of memory for
    /// each byte.
    /// </summary>
    const int MemoryForEachByte = 64, MemoryForAll = 16 << 20;

    [ThreadStatic] static ProtoInput? spare;

    byte[] buffer = [];
    int position;
    int blockEnd;
    int depth;
    int recordCount;
    long mostAllocated;
    int fieldNumber;
    WireType wireType;

    ProtoInput() => Root = TesselItem.DefaultRoot;

    public ProtoInput(byte[] bytes, TesselRoot? root = null) : this() => Prepare(bytes, root);

    /// <summary>The root of all records that are created while reading.</summary>
    public TesselRoot Root { get; private set; }

    int Available => buffer.Length - position;

    public void Prepare(byte[] bytes, TesselRoot? root)
    {
        buffer = bytes;
        Root = root ?? TesselItem.DefaultRoot;
        position = 0;
        blockEnd = bytes.Length;
        depth = 0;
        recordCount = 0;
        fieldNumber = 0;
        wireType = WireType.None;
    }

    public static T FromBytes<T>(byte[] bytes, TesselRoot? root = null) where T : ProtoItem => (T)FromBytes(bytes, typeof(T), root);

    /// <summary>
    /// Reads one record. For the base type of a family, returns the subtype that the message names. A database is registered in its root.
    /// </summary>
    public static ProtoItem FromBytes(byte[] bytes, Type type, TesselRoot? root = null)
    {
        var item = Decode(bytes, TypeConstructors.Get(type), root);
        if (item is TesselDatabase database)
            database.Root.Register(database, false);
        return item;
    }

    public static T FromStream<T>(Stream stream, TesselRoot? root = null) where T : ProtoItem => FromBytes<T>(StreamToBytes(stream), root);

    public static byte[] StreamToBytes(Stream stream)
    {
        var bytes = new MemoryStream();
        stream.CopyTo(bytes);
        return bytes.ToArray();
    }

    /// <summary>Reads one record. A database isn't registered in its root.</summary>
    internal static ProtoItem Decode(byte[] bytes, TypeConstructors constructors, TesselRoot? root)
    {
        // Each thread keeps a spare reader. It isn't available while a record is read, since that record may decode another one.
        var input = spare ?? new ProtoInput();
        spare = null;

        try
        {
            input.Prepare(bytes, root);
            var item = constructors.CreateFor(input);
            item.Read(input);
            return item;
        }
        finally
        {
            input.Prepare([], null);
            spare = input;
        }
    }

    /// <summary>Reads the next field's header. Returns the field's number, or 0 at the end of the record.</summary>
    public int ReadFieldHeader()
    {
        if (position >= blockEnd || wireType == WireType.EndGroup) return 0;
        var tag = ReadVarUint();
        fieldNumber = (int)(tag >> 3);
        wireType = (WireType)(tag & 7);
        if (fieldNumber == 0)
            throw new InvalidDataException("Invalid field in source data: 0");
        return wireType == WireType.EndGroup ? 0 : fieldNumber;
    }

    public int ReadInt() => wireType switch
    {
        WireType.Varint => ReadVarInt(),
        WireType.Fixed32 => (int)ReadFixed32(),
        WireType.Fixed64 => checked((int)(long)ReadFixed64()),
        _ => throw BadWire(),
    };

    public int ReadIntZ()
    {
        if (wireType != WireType.Varint) return ReadInt();
        var value = (uint)ReadVarInt();
        return (int)(value >> 1) ^ -(int)(value & 1);
    }

    public uint ReadUint() => wireType switch
    {
        WireType.Varint => ReadVarUint(),
        WireType.Fixed32 => ReadFixed32(),
        WireType.Fixed64 => checked((uint)ReadFixed64()),
        _ => throw BadWire(),
    };

    public long ReadLong() => wireType switch
    {
        WireType.Varint => (long)ReadVarUlong(),
        WireType.Fixed32 => (int)ReadFixed32(),
        WireType.Fixed64 => (long)ReadFixed64(),
        _ => throw BadWire(),
    };

    public long ReadLongZ()
    {
        if (wireType != WireType.Varint) return ReadLong();
        var value = ReadVarUlong();
        return (long)(value >> 1) ^ -(long)(value & 1);
    }

    public ulong ReadUlong() => wireType switch
    {
        WireType.Varint => ReadVarUlong(),
        WireType.Fixed32 => ReadFixed32(),
        WireType.Fixed64 => ReadFixed64(),
        _ => throw BadWire(),
    };

    public float ReadFloat() => wireType switch
    {
        WireType.Fixed32 => BitConverter.UInt32BitsToSingle(ReadFixed32()),
        WireType.Fixed64 => (float)BitConverter.UInt64BitsToDouble(ReadFixed64()),
        _ => throw BadWire(),
    };

    public double ReadDouble() => wireType switch
    {
        WireType.Fixed64 => BitConverter.UInt64BitsToDouble(ReadFixed64()),
        WireType.Fixed32 => BitConverter.UInt32BitsToSingle(ReadFixed32()),
        _ => throw BadWire(),
    };

    public bool ReadBool() => ReadUint() switch
    {
        0 => false,
        1 => true,
        _ => throw new InvalidDataException("Unexpected boolean value"),
    };

    public TimeSpan ReadTimeSpan() => TimeSpan.FromMilliseconds(ReadLong());

    public string ReadString()
    {
        var bytes = ReadSpan();
        if (bytes.IsEmpty) return "";
        // Most texts are names in plain ASCII, which are decoded in half the time this way.
        var encoding = Ascii.IsValid(bytes) ? Encoding.Latin1 : Encoding.UTF8;
        return encoding.GetString(bytes);
    }

    public byte[] ReadBytes() => ReadSpan().ToArray();

    public TesselGuid ReadGuid()
    {
        var bytes = ReadSpan();
        return bytes.Length switch
        {
            0 => TesselGuid.Empty,
            16 => TesselGuid.FromRawBytes(bytes),
            _ => TesselGuid.FromHexStringBytes(bytes),
        };
    }

    /// <summary>Reads a nested record into a new object.</summary>
    public T ReadObject<T>(TypeConstructors<T> constructors) where T : ProtoItem
    {
        var outer = Enter();
        recordCount++;
        if ((recordCount & 0xFF) == 0) CheckMemory();
        var item = constructors.CreateFor(this);
        item.Read(this);
        Leave(outer);
        return item;
    }

    void CheckMemory()
    {
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        // The limit is set at the 256th record. The memory of earlier ones isn't counted.
        if (recordCount == 0x100) mostAllocated = allocated + MemoryForAll + (long)MemoryForEachByte * buffer.Length;
        else if (allocated > mostAllocated) throw new InvalidDataException("The records take far more memory than the message is long");
    }

    /// <summary>Enters the nested record whose header was read. Returns the value that <see cref="Leave"/> needs.</summary>
    public int Enter()
    {
        depth++;
        if (depth > MaxDepth)
            throw new InvalidDataException($"Records are nested more than {MaxDepth} deep");

        if (wireType == WireType.StartGroup)
        {
            wireType = WireType.None;
            return -fieldNumber;
        }

        if (wireType != WireType.String)
            throw BadWire();
        var length = ReadVarUint();
        if (length > int.MaxValue)
            throw new InvalidOperationException("A nested record can't be that long");
        if (length > Available)
            throw new InvalidDataException("Sub-message not read correctly");
        var end = position + (int)length;
        if (end > blockEnd)
            throw new InvalidDataException($"Sub-message not read entirely value={blockEnd} ioIndex={end} header: {fieldNumber}");

        var outer = blockEnd;
        blockEnd = end;
        wireType = WireType.None;
        return outer;
    }

    public void Leave(int outer)
    {
        depth--;
        if (outer < 0)
        {
            if (wireType != WireType.EndGroup)
                throw BadWire();
            if (fieldNumber != -outer)
                throw new InvalidDataException("Wrong group was ended");
        }
        else
        {
            if (wireType == WireType.EndGroup)
                throw new InvalidDataException("token");
            if (position != blockEnd)
                throw new InvalidDataException("Sub-message not read correctly");
            blockEnd = outer;
        }

        wireType = WireType.None;
    }

    /// <summary>
    /// Skips the field whose header was read. If a field of the outermost record is longer than the remaining bytes, the record ends there
    /// without an error, and keeps the fields that were read before.
    /// </summary>
    public void Skip()
    {
        switch (wireType)
        {
            case WireType.Varint:
                ReadVarUlong();
                break;
            case WireType.Fixed64:
                ReadFixed64();
                break;
            case WireType.Fixed32:
                ReadFixed32();
                break;
            case WireType.String:
                var length = ReadVarUint();
                if (length <= Available)
                    position += (int)length;
                else if (depth == 0)
                    position = buffer.Length;
                else
                    throw new InvalidDataException("Sub-message not read correctly");
                break;
            case WireType.StartGroup:
                var outer = Enter();
                while (ReadFieldHeader() != 0)
                    Skip();
                Leave(outer);
                break;
            default:
                throw BadWire();
        }
    }

    /// <summary>Returns the subtype id of the current record. Must be called before any of its fields is read.</summary>
    internal int PeekKind()
    {
        var start = (position, fieldNumber, wireType);
        var kind = TesselConstants.ReservedBaseClassTagDefault;
        while (ReadFieldHeader() is var field and not 0)
        {
            if (field == TesselConstants.ReservedFieldNumberPolymorphicId)
            {
                kind = ReadInt();
                break;
            }
            Skip();
        }
        (position, fieldNumber, wireType) = start;
        return kind;
    }

    ReadOnlySpan<byte> ReadSpan()
    {
        if (wireType != WireType.String)
            throw BadWire();
        var length = ReadVarUint();
        if (length > Available)
            throw new EndOfStreamException();
        var bytes = buffer.AsSpan(position, (int)length);
        position += (int)length;
        return bytes;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    uint ReadVarUint()
    {
        if ((uint)position < (uint)buffer.Length && buffer[position] < 0x80) return buffer[position++];
        return ReadLongVarUint(false);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    int ReadVarInt()
    {
        if ((uint)position < (uint)buffer.Length && buffer[position] < 0x80) return buffer[position++];
        return (int)ReadLongVarUint(true);
    }

    /// <summary>
    /// Reads a number of one to four bytes, the usual length of ids and amounts, without a branch for each byte: the processor would
    /// predict these branches wrongly too often.
    /// </summary>
    bool TryReadShortVarUint(out uint value)
    {
        value = 0;
        if (Available < 4) return false;
        var length = ReadShort(BinaryPrimitives.ReadUInt32LittleEndian(buffer.AsSpan(position)), out value);
        position += length;
        return length > 0;
    }

    /// <summary>Reads the number at the start of these bytes, and returns how many bytes it takes; 0 if it continues after them.</summary>
    static int ReadShort(uint bytes, out uint value)
    {
        var ends = ~bytes & 0x80808080;
        bytes &= ends ^ (ends - 1);
        value = bytes & 0x7F | bytes >> 1 & 0x3F80 | bytes >> 2 & 0x1FC000 | bytes >> 3 & 0xFE00000;
        return ends == 0 ? 0 : (BitOperations.TrailingZeroCount(ends) >> 3) + 1;
    }

    /// <summary>Reads numbers of up to four bytes. Stops at a longer one or near the buffer's end. Returns how many were read.</summary>
    int FillShort(Span<uint> items)
    {
        var bytes = buffer;
        var at = position;
        var count = 0;

        // Reads two numbers at a time: otherwise the processor would wait for each number's length before it can read the next one.
        while (count < items.Length - 1 && at <= bytes.Length - 8)
        {
            var eight = BinaryPrimitives.ReadUInt64LittleEndian(bytes.AsSpan(at));
            var first = ReadShort((uint)eight, out items[count]);
            if (first == 0 || ReadShort((uint)(eight >> first * 8), out items[count + 1]) == 0) break;
            var ends = ~eight & 0x8080808080808080;
            at += (BitOperations.TrailingZeroCount(ends & (ends - 1)) >> 3) + 1;
            count += 2;
        }

        while (count < items.Length && at <= bytes.Length - 4)
        {
            var length = ReadShort(BinaryPrimitives.ReadUInt32LittleEndian(bytes.AsSpan(at)), out items[count]);
            if (length == 0) break;
            at += length;
            count++;
        }

        position = at;
        return count;
    }

    /// <param name="signed">Whether the ten bytes of a negative number are accepted; its upper half must be all ones.</param>
    uint ReadLongVarUint(bool signed)
    {
        if (TryReadShortVarUint(out var value)) return value;

        value = 0;
        for (var shift = 0; shift < 28; shift += 7)
        {
            uint part = NextByte();
            value |= (part & 0x7F) << shift;
            if (part < 0x80) return value;
        }

        uint last = NextByte();
        value |= last << 28;
        if (last <= 0x0F) return value;
        if (!signed || last < 0xF0 || Available < 5 || !buffer.AsSpan(position, 5).SequenceEqual(ProtoOutput.NegativeVarIntSuffix))
            throw new OverflowException();
        position += 5;
        return value;
    }

    ulong ReadVarUlong()
    {
        ulong value = 0;
        for (var shift = 0; shift < 63; shift += 7)
        {
            ulong part = NextByte();
            value |= (part & 0x7F) << shift;
            if (part < 0x80) return value;
        }
        ulong last = NextByte();
        if (last > 1)
            throw new OverflowException();
        return value | last << 63;
    }

    byte NextByte() => (uint)position < (uint)buffer.Length ? buffer[position++] : throw new EndOfStreamException();

    uint ReadFixed32()
    {
        if (Available < 4)
            throw new EndOfStreamException();
        var value = BinaryPrimitives.ReadUInt32LittleEndian(buffer.AsSpan(position));
        position += 4;
        return value;
    }

    ulong ReadFixed64()
    {
        if (Available < 8)
            throw new EndOfStreamException();
        var value = BinaryPrimitives.ReadUInt64LittleEndian(buffer.AsSpan(position));
        position += 8;
        return value;
    }

    static InvalidDataException BadWire() => new("bad wire");
}
