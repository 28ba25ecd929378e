/*
 * Reads lists of values and objects from the buffer into arrays or lists. CountPacked counts the
 * elements within a packed field, while CountRepeated walks over the successive fields and then
 * goes back. A Fill method then reads that many elements, and for packed lists EndPacked checks
 * that they stop where the field stops. The methods share position, fieldNumber and wireType, and
 * the header of the first field must have been read before the call.
 */
using System.Buffers.Binary;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Quillon.Serialisation;

/// <summary>
/// Lists are packed (one field with all elements) or repeated (one field for each element). Elements are counted before they are read, so
/// that a list needs only one allocation, which is never larger than its bytes justify. Lists of numbers are read in both forms, since
/// other encoders may use either.
/// </summary>
public sealed partial class ProtoInput
{
    /// <summary>Throws if the next list is packed. Called for fields that are marked with <see cref="Wire.OnlyRepeated"/>.</summary>
    public ProtoInput RefusePacked() => wireType != WireType.String ? this : throw BadWire();

    public T[] ReadPacked<TForm, T>() where TForm : struct, IWireForm<T>
    {
        // A wire type other than String means that the numbers came in the repeated form.
        // ReadRepeated tests the opposite, so the two can't call each other endlessly. If the
        // elements have wire type String themselves, the forms look alike and the called method
        // decides.
        if (wireType != WireType.String && TForm.Wire != WireType.String) return ReadRepeated<TForm, T>();
        var length = StartPacked();
        if (length == 0) return [];
        var items = new T[CountPacked(TForm.Wire, length)];
        FillPacked<TForm, T>(items, length);
        return items;
    }

    public List<T> ReadPackedList<TForm, T>() where TForm : struct, IWireForm<T>
    {
        if (wireType != WireType.String && TForm.Wire != WireType.String) return ReadRepeatedList<TForm, T>();
        var items = new List<T>();
        var length = StartPacked();
        // The new slots have no defined content until FillPacked writes them. The span stays valid
        // because the list doesn't grow afterwards.
        CollectionsMarshal.SetCount(items, CountPacked(TForm.Wire, length));
        FillPacked<TForm, T>(CollectionsMarshal.AsSpan(items), length);
        return items;
    }

    public T[] ReadRepeated<TForm, T>() where TForm : struct, IWireForm<T>
    {
        if (wireType == WireType.String && TForm.Wire != WireType.String) return ReadPacked<TForm, T>();
        var items = new T[CountRepeated()];
        FillRepeated<TForm, T>(items);
        return items;
    }

    public List<T> ReadRepeatedList<TForm, T>() where TForm : struct, IWireForm<T>
    {
        if (wireType == WireType.String && TForm.Wire != WireType.String) return ReadPackedList<TForm, T>();
        var items = new List<T>();
        CollectionsMarshal.SetCount(items, CountRepeated());
        FillRepeated<TForm, T>(CollectionsMarshal.AsSpan(items));
        return items;
    }

    public T[] ReadPackedObjects<T>(TypeConstructors<T> constructors) where T : ProtoItem
    {
        // There is no switch to the repeated form here: a single object has wire type String too,
        // just like a packed list.
        var length = StartPacked();
        var items = constructors.CreateArray(CountPacked(WireType.String, length));
        FillPacked(items, length, constructors);
        return items;
    }

    public List<T> ReadPackedObjectList<T>(TypeConstructors<T> constructors) where T : ProtoItem
    {
        var items = new List<T>();
        var length = StartPacked();
        CollectionsMarshal.SetCount(items, CountPacked(WireType.String, length));
        FillPacked(CollectionsMarshal.AsSpan(items), length, constructors);
        return items;
    }

    public T[] ReadObjects<T>(TypeConstructors<T> constructors) where T : ProtoItem
    {
        var items = constructors.CreateArray(CountRepeated());
        FillRepeated(items, constructors);
        return items;
    }

    public List<T> ReadObjectList<T>(TypeConstructors<T> constructors) where T : ProtoItem
    {
        var items = new List<T>();
        CollectionsMarshal.SetCount(items, CountRepeated());
        FillRepeated(CollectionsMarshal.AsSpan(items), constructors);
        return items;
    }

    void FillPacked<TForm, T>(Span<T> items, int length) where TForm : struct, IWireForm<T>
    {
        var end = position + length;
        // Packed elements have no headers, so TForm.Read gets their wire type from here.
        wireType = TForm.Wire;
        // The JIT evaluates this condition when it compiles the method.
        var read = typeof(TForm) == typeof(IntForm) || typeof(TForm) == typeof(UintForm)
            ? FillShort(MemoryMarshal.CreateSpan(ref Unsafe.As<T, uint>(ref MemoryMarshal.GetReference(items)), items.Length)) : 0;
        // Skips the leading items that FillShort has already handled. For other forms, read is 0.
        foreach (ref var item in items[read..])
            item = TForm.Read(this);
        EndPacked(end, length);
    }

    void FillPacked<T>(Span<T> items, int length, TypeConstructors<T> constructors) where T : ProtoItem
    {
        var end = position + length;
        foreach (ref var item in items)
        {
            // No header precedes the next object, so the wire type is set again for each one.
            wireType = WireType.String;
            item = ReadObject(constructors);
        }
        EndPacked(end, length);
    }

    void FillRepeated<TForm, T>(Span<T> items) where TForm : struct, IWireForm<T>
    {
        for (var i = 0; i < items.Length; i++)
        {
            // The first header was read before the call, and CountRepeated went back to the
            // position just behind it.
            if (i > 0)
                ReadFieldHeader();
            items[i] = TForm.Read(this);
        }
    }

    void FillRepeated<T>(Span<T> items, TypeConstructors<T> constructors) where T : ProtoItem
    {
        for (var i = 0; i < items.Length; i++)
        {
            if (i > 0)
                ReadFieldHeader();
            items[i] = ReadObject(constructors);
        }
    }

    int StartPacked()
    {
        if (wireType != WireType.String)
            throw BadWire();
        var length = ReadVarUint();
        // The comparison comes before the cast, so that a huge length can't turn into a negative
        // number.
        return length <= Available ? (int)length : throw new EndOfStreamException();
    }

    void EndPacked(int end, int length)
    {
        wireType = WireType.None;
        // Catches a last element that crosses the end of the field. If ten bytes are read as three
        // Fixed32 elements, position is 2 past the end.
        if (position != end)
            throw new InvalidDataException($"Read too many, expecting to read {length} but read {position - end} too many");
    }

    int CountPacked(WireType element, int length)
    {
        var bytes = buffer.AsSpan(position, length);
        switch (element)
        {
            case WireType.Fixed32:
                // Rounds up, so that an incomplete last element is counted and its reading fails:
                // ten bytes give 3, not 2.
                return (length + 3) / 4;
            case WireType.Fixed64:
                return (length + 7) / 8;
            case WireType.Varint:
                // The bytes 05 96 01 hold two numbers, which end at 05 and 01. If the last byte
                // has its highest bit set, its number is unfinished. It is counted too, so that
                // reading it runs past the end and fails.
                return CountEnds(bytes) + (length > 0 && bytes[^1] >= 0x80 ? 1 : 0);
            default:
                var start = position;
                var count = 0;
                // Jumps from size to size without reading the contents. Even an empty element
                // takes one byte for its size, so the count can't exceed the length.
                for (var end = position + length; position < end; count++)
                {
                    var size = ReadVarUint();
                    if (size > Available)
                        throw new EndOfStreamException();
                    position += (int)size;
                }
                // Counting moved the position, but the elements are still to be read.
                position = start;
                return count;
        }
    }

    /// <summary>Returns how many numbers end in these bytes: the last byte of each number lacks the highest bit.</summary>
    static int CountEnds(ReadOnlySpan<byte> bytes)
    {
        var ends = 0;
        var eights = MemoryMarshal.Cast<byte, ulong>(bytes);
        // After the inversion, a byte below 0x80 has its highest bit set, so the set bits that
        // remain are the ends among eight bytes.
        foreach (var eight in eights)
            ends += BitOperations.PopCount(~eight & 0x8080808080808080);
        var rest = bytes.Length % 8;
        if (eights.Length > 0 && rest > 0)
        {
            // Reads the last eight bytes, some of which are already counted and are shifted out.
            var last = ~BinaryPrimitives.ReadUInt64LittleEndian(bytes[^8..]) & 0x8080808080808080;
            // With 11 bytes, rest is 3: the shift by 40 bits drops the five bytes counted before
            // and keeps the last three. This relies on the little-endian read, which puts earlier
            // bytes into lower bits.
            return ends + BitOperations.PopCount(last >> (8 - rest) * 8);
        }
        // Counts inputs of fewer than eight bytes. After a multiple of eight, nothing is left
        // here.
        foreach (var part in bytes[(eights.Length * 8)..])
            ends += part < 0x80 ? 1 : 0;
        return ends;
    }

    /// <summary>Returns the number of successive fields with the current field's number, including the current one.</summary>
    int CountRepeated()
    {
        // Skip and ReadFieldHeader move on through the input, so the state is saved and restored
        // for the actual reading. A field with another number ends the count, even if the same
        // number occurs again later.
        var start = (position, fieldNumber, wireType);
        var field = fieldNumber;
        var count = 0;
        do
        {
            Skip();
            count++;
        }
        while (ReadFieldHeader() == field);
        (position, fieldNumber, wireType) = start;
        return count;
    }
}
