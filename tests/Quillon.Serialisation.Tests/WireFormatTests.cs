/*
 * Pins down the binary format by comparing encoded records with bytes written out in hex, and by
 * decoding messages made by hand. Golden pairs the expected bytes with an action that sets a
 * field, and Bytes, Hex and Again convert between the two sides. Further tests cover subtypes,
 * unknown fields, damaged input and the nesting limit. Full supplies a filled record for the
 * random damage and the deep copy.
 */
using System.Text;

namespace Quillon.Serialisation.Tests;

/// <summary>Checks the exact bytes, on which stored files and other programs rely.</summary>
public class WireFormatTests
{
    /// <summary>
    /// The bytes all differ, so swapped halves or a reversed byte order would show in the expected
    /// text.
    /// </summary>
    static readonly TesselGuid Guid = new(0x0123456789ABCDEF, 0xFEDCBA9876543210);

    /// <summary>The expected bytes, and the field that is set. There is one entry for each kind of field.</summary>
    public static TheoryData<string, Action<Numbers>> Golden => new()
    {
        { "08 96 01", r => r.a = 150 },
        { "08 FF FF FF FF FF FF FF FF FF 01", r => r.a = -1 },
        { "08 80 80 80 80 F8 FF FF FF FF 01", r => r.a = int.MinValue },
        { "12 03 61 62 63", r => r.text = "abc" },
        { "1A 03 03 8E 02", r => r.packed = [3, 270] },
        { "22 04 02 08 01 00", r => r.records = [new Numbers { a = 1, point = null! }, null!] },
        { "2A 04 02 68 69 00", r => r.texts = ["hi", null!] },
        { "35 00 00 C0 3F", r => r.single = 1.5f },
        { "39 00 00 00 00 00 00 F8 3F", r => r.twice = 1.5 },
        { "40 01", r => r.yes = true },
        { "4A 08 00 00 80 3F 00 00 00 C0", r => r.floats = [1, -2] },
        { "50 00", r => r.no = false },
        { "5D 00 00 80 3F", r => r.half = 1 },
        { "60 00", r => r.mood = Mood.Calm },
        { "68 02 68 01", r => r.moods = [Mood.Wild, Mood.Loud] },
        { "70 FF FF FF FF 0F", r => r.zig = int.MinValue },
        { "7A 02 01 04", r => r.zigs = [-1, 2] },
        { "80 01 FF FF FF FF FF FF FF FF FF 01", r => r.big = -1 },
        { "90 01 05 90 01 06", r => r.ints = [5, 6] },
        { "AA 01 10 01 23 45 67 89 AB CD EF FE DC BA 98 76 54 32 10", r => r.guid = Guid },
        { "BA 01 00", r => r.bytes = [] },
        { "C2 01 01 78 C2 01 00", r => r.lines = ["x", null!, ""] },
        { "C8 01 CF 0F", r => r.time = DateTime.UnixEpoch.AddTicks(19_999_000) },
        { "D0 01 E8 07", r => r.duration = TimeSpan.FromSeconds(1) },
        { "", r => r.tools = 7 },
    };

    /// <summary>
    /// In 08 96 01, 08 stands for field 1 with a variable-length number. 150 is split into groups
    /// of seven bits, lowest first: 0x16 with the continuation bit gives 96, and the rest is 01. A
    /// negative int is widened to 64 bits and so takes ten bytes. The time of 19,999,000 ticks is
    /// 1999.9 milliseconds and is cut to 1999, which is CF 0F.
    /// </summary>
    [Theory]
    [MemberData(nameof(Golden))]
    public void Fields_are_written_in_the_agreed_format(string expected, Action<Numbers> fill)
    {
        // A new record already has a point, which would add bytes of its own. Without it, the
        // output contains only what fill sets.
        var record = new Numbers { point = null! };
        fill(record);
        Assert.Equal(expected, Hex(record.ToBytes()));
        Assert.Equal(expected, Hex(Again(ProtoItem.FromBytes<Numbers>(record.ToBytes()))));
    }

    /// <summary>
    /// The length, 36 or 21 instead of 16, shows that the field holds text. Hyphens are skipped and
    /// both cases of letters count. In the second example, 16 digits fill the high half and the
    /// remaining FEDC becomes the low end of the other half.
    /// </summary>
    [Theory]
    [InlineData("01234567-89ab-cdef-FEDC-BA9876543210", 0x0123456789ABCDEF, 0xFEDCBA9876543210)]
    [InlineData("0123456789ABCDEF-FEDC", 0x0123456789ABCDEF, 0xFEDC)] // cut short: the first half stays where it is
    public void A_guid_can_be_read_from_its_text_form(string digits, ulong high, ulong low) =>
        Assert.Equal(
            new(high, low),
            ProtoItem.FromBytes<Numbers>([0xAA, 0x01, (byte)digits.Length, .. Encoding.ASCII.GetBytes(digits)]).guid);

    [Fact]
    public void The_length_of_a_long_nested_record_takes_two_bytes()
    {
        // The text has 197 bytes, so its length is C5 01. With its tag and those two length bytes,
        // the inner record has 200 bytes, which is C8 01.
        var bytes = new Numbers { point = null!, inner = new() { point = null!, text = new string('x', 197) } }.ToBytes();
        Assert.StartsWith("F2 01 C8 01 12 C5 01 78", Hex(bytes));
        Assert.Equal(197, ProtoItem.FromBytes<Numbers>(bytes).inner!.text.Length);
    }

    [Fact]
    public void The_fields_of_a_subtype_are_written_separately_from_those_of_its_base()
    {
        // 08 02 is the kind, 12 02 opens two bytes with the subtype's fields, 10 05 is coins, and
        // 18 07 is the id of the base.
        var bytes = new CoinPrize { id = 7, coins = 5 }.ToBytes();
        Assert.Equal("08 02 12 02 10 05 18 07", Hex(bytes));
        var read = Assert.IsType<CoinPrize>(ProtoItem.FromBytes<Prize>(bytes));
        Assert.Equal((7u, 5), (read.id, read.coins));
        // Even a subtype without fields writes its empty part, 12 00, and the id is written
        // although it is 0.
        Assert.Equal("08 03 12 00 18 00", Hex(new EmptyPrize().ToBytes()));
    }

    /// <summary>
    /// The kind may come after the fields of the base, as in the first message, and those fields
    /// must not get lost. No kind, or kind 1, gives a plain Prize, which is written without a kind.
    /// Kind 99 (63 in hex) is unknown: its own part is dropped when the record is encoded again,
    /// but the id stays.
    /// </summary>
    [Theory]
    [InlineData("18 07 12 02 10 05 08 02", typeof(CoinPrize), "08 02 12 02 10 05 18 07")] // the id comes last
    [InlineData("18 07", typeof(Prize), "18 07")]
    [InlineData("08 01 18 07", typeof(Prize), "18 07")]
    [InlineData("08 00 12 00 18 07", typeof(UnknownPrize), "08 00 12 00 18 07")]
    [InlineData("08 63 12 02 10 05 18 07", typeof(Prize.UnknownSubType), "18 07")] // from a newer build: the base's fields stay
    public void A_message_is_read_as_the_subtype_that_it_names_even_if_its_base_type_is_requested(string message, Type type, string again)
    {
        var prize = ProtoItem.FromBytes<Prize>(Bytes(message));
        Assert.IsType(type, prize);
        Assert.Equal(7u, prize.id);
        Assert.Equal(again, Hex(prize.ToBytes()));
    }

    [Fact]
    public void Key_value_records_always_contain_their_key_and_type()
    {
        Assert.Equal("0A 00 18 00", Hex(new KeyValue().ToBytes()));
        Assert.Equal(
            "0A 01 61 18 01 30 FF FF FF FF FF FF FF FF FF 01",
            Hex(new KeyValue { key = "a", ValueType = ValueType.Int, IntValue = -1 }.ToBytes()));
        // In contrast to KeyValue, this pair writes nothing at all while it is empty.
        Assert.Empty(new StringKeyStringValuePair().ToBytes());
    }

    /// <summary>
    /// F8 3F, FB 3F and FA 3F are tags of field 1023, which Numbers doesn't have. In the last
    /// message that field claims 127 bytes where none follow; this ends the reading without an
    /// error, and the number read before it stays.
    /// </summary>
    [Theory]
    [InlineData("0D FF FF FF FF", -1)] // fixed 32
    [InlineData("09 05 00 00 00 00 00 00 00", 5)] // fixed 64
    [InlineData("08 01 08 02", 2)] // the later one counts
    [InlineData("F8 3F 01 08 05", 5)] // an unknown field before it
    [InlineData("FB 3F 08 01 0B 0C FC 3F 08 05", 5)] // an unknown group with a group inside
    [InlineData("08 05 FA 3F 7F", 5)] // an unknown field that is longer than the rest
    public void A_number_is_read_in_any_encoding_and_after_unknown_fields(string message, int expected) =>
        Assert.Equal(expected, ProtoItem.FromBytes<Numbers>(Bytes(message)).a);

    /// <summary>
    /// F3 01 opens a group for field 30 and F4 01 closes it, so the end is found by a tag and not
    /// by a length.
    /// </summary>
    [Fact]
    public void A_nested_record_can_be_read_from_a_group() =>
        Assert.Equal(1, ProtoItem.FromBytes<Numbers>(Bytes("F3 01 08 01 F4 01")).inner!.a);

    /// <summary>
    /// The exception has to be exactly of the given type, as Assert.Throws doesn't accept derived
    /// ones. The first overflow is 2^32 and the second 2^31, one more than an int can hold. The two
    /// messages that start with 4A 06 differ only in what follows: with enough bytes, the odd
    /// length of six is the error; with too few, the end of the message is.
    /// </summary>
    [Theory]
    [InlineData("08", typeof(EndOfStreamException))]
    [InlineData("08 80 80 80 80 10", typeof(OverflowException))]
    [InlineData("09 00 00 00 80 00 00 00 00", typeof(OverflowException))]
    [InlineData("40 02", typeof(InvalidDataException))] // neither true nor false
    [InlineData("00", typeof(InvalidDataException))] // field 0
    [InlineData("FE 3F", typeof(InvalidDataException))] // wire type 6
    [InlineData("F2 01 03 08 01", typeof(InvalidDataException))] // a nested record that is cut off
    [InlineData("F2 01 02 12 05 61 62 63 64 65", typeof(InvalidDataException))] // a text that leaves its record
    [InlineData("F3 01 08 01 FC 01", typeof(InvalidDataException))] // another group's end
    [InlineData("4A 06 00 00 00 00 00 00 00 00", typeof(InvalidDataException))] // one and a half floats
    [InlineData("4A 06 00 00 00 00 00 00", typeof(EndOfStreamException))]
    [InlineData("22 FF FF FF FF 07", typeof(EndOfStreamException))]
    [InlineData("2A 02 7F 61", typeof(EndOfStreamException))]
    public void Damaged_messages_are_refused(string message, Type error) =>
        Assert.Throws(error, () => ProtoItem.FromBytes<Numbers>(Bytes(message)));

    [Fact]
    public void Malformed_text_gets_replacement_characters()
    {
        // C3 announces a second byte, but 28 can't be one. Only C3 is replaced, and 28 is still
        // read as a bracket.
        Assert.Equal("\uFFFD(", ProtoItem.FromBytes<Numbers>(Bytes("12 02 C3 28")).text);
        Assert.Equal("12 03 EF BF BD", Hex(new Numbers { point = null!, text = "\uD800" }.ToBytes()));
    }

    [Fact]
    public void Too_deeply_nested_messages_are_refused()
    {
        var record = new Numbers();
        // After the loop, the chain has MaxDepth records including the outermost, which must still
        // be readable.
        for (var depth = 0; depth < ProtoInput.MaxDepth - 1; depth++)
            record = new Numbers { inner = record };
        Assert.NotNull(ProtoItem.FromBytes<Numbers>(record.ToBytes()).inner);
        // This is encoded outside the assertion, so the exception has to come from reading and not
        // from writing.
        var deeper = new Numbers { inner = new() { inner = record } }.ToBytes();
        Assert.Throws<InvalidDataException>(() => ProtoItem.FromBytes<Numbers>(deeper));
        // 0B opens a group, here 100,000 times without an end. The limit must also hold for these,
        // because .NET ends the process when the stack overflows, and no test could catch that.
        Assert.Throws<InvalidDataException>(() => ProtoItem.FromBytes<Numbers>([.. Enumerable.Repeat((byte)0x0B, 100_000)]));
    }

    /// <summary>Numbers of one to five bytes, in every order, and with an even or odd count.</summary>
    [Fact]
    public void A_packed_list_can_mix_numbers_of_different_lengths()
    {
        // These are the largest numbers that fit into one, two, three, four and five bytes, with
        // seven bits in each.
        uint[] lengths = [127, 16_383, 2_097_151, 268_435_455, uint.MaxValue];
        foreach (var a in lengths)
            foreach (var b in lengths)
                foreach (var c in lengths)
                    for (var count = 1; count <= 7; count++)
                    {
                        uint[] numbers = [.. new[] { a, b, c, a, c, b, a }.Take(count)];
                        Assert.Equal(numbers, ProtoItem.FromBytes<Numbers>(new Numbers { packed = numbers }.ToBytes()).packed);
                    }
    }

    /// <summary>Reading a random or damaged message either returns a record or throws an exception that callers expect.</summary>
    [Fact]
    public void Random_and_damaged_messages_cause_no_unexpected_exception()
    {
        // The fixed seed gives the same messages in each run, so a failure can be repeated.
        var random = new Random(7);
        var record = Full();
        // The 20,000 numbers of Full would make up nearly the whole message, and random changes
        // would hardly ever hit another field.
        record.packed = [1, 200, 300];
        var message = record.ToBytes();
        for (var run = 0; run < 100_000; run++)
        {
            // Every fourth run uses up to 63 random bytes. The others change one to three bytes of
            // a valid message, in a copy, so that damage doesn't add up over the runs.
            var bytes = run % 4 == 0 ? new byte[random.Next(64)] : (byte[])message.Clone();
            if (run % 4 == 0)
                random.NextBytes(bytes);
            for (var change = 0; change < run % 4 && bytes.Length > 0; change++)
                bytes[random.Next(bytes.Length)] = (byte)random.Next(256);
            if (run % 8 == 7)
                bytes = bytes[..random.Next(bytes.Length)];
            // The counter belongs to this thread, so tests that run at the same time don't disturb
            // the measurement.
            var before = GC.GetAllocatedBytesForCurrentThread();
            try
            {
                ProtoItem.FromBytes<Numbers>(bytes);
            }
            catch (Exception e) when (e is InvalidDataException or EndOfStreamException or OverflowException or InvalidOperationException)
            {
            }
            // An empty record takes one byte in a packed list, but hundreds in memory. The limit allows for a message full of them.
            Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 50_000 + bytes.Length * 600);
        }
    }

    [Fact]
    public void A_deep_copy_is_equal_to_the_original_record()
    {
        var record = Full();
        var copy = (Numbers)record.DeepCopy();
        Assert.Equal(record.ToBytes(), copy.ToBytes());
        Assert.Equal(record.ComputeCrc32(), copy.ComputeCrc32());
        Assert.Equal(20_000, copy.packed.Length);
        Assert.Equal("ü€", copy.inner!.text);
    }

    /// <summary>
    /// Sets every field except tools, which is never written, and picks values that differ from the
    /// defaults, such as false for no and 0 for half. The packed numbers from 0 to 19,999 take one,
    /// two or three bytes, 43,488 in all.
    /// </summary>
    static Numbers Full() => new()
    {
        a = -5, text = "abc", packed = [.. Enumerable.Range(0, 20_000).Select(i => (uint)i)], records = [new() { a = 1 }, new()],
        texts = ["a", "", "c"], single = 1, twice = 2, yes = true, floats = [1, 2], no = false, half = 0, mood = Mood.Wild,
        moods = [Mood.Calm], zig = -7, zigs = [long.MinValue, 5], big = long.MaxValue, bigs = [ulong.MaxValue], ints = [1, -1],
        doubles = [1.5], bools = [true, false], guid = Guid, guids = [Guid, default], bytes = [1, 2], lines = ["x", "y"],
        time = new DateTime(2026, 1, 1), duration = TimeSpan.FromHours(1), point = new() { x = 1 }, points = [new(), new() { y = 2 }],
        inner = new() { text = "ü€" },
    };

    static byte[] Bytes(string hex) => Convert.FromHexString(hex.Replace(" ", ""));

    /// <summary>
    /// Encodes a record that was read. Reading always creates <see cref="Numbers.point"/>, so that is removed first: the expected bytes
    /// don't contain it.
    /// </summary>
    static byte[] Again(Numbers read)
    {
        // Records in the list were created by reading as well, so they have a point too.
        foreach (var record in read.records.Append(read))
            record.point = null!;
        return read.ToBytes();
    }

    static string Hex(byte[] bytes) => BitConverter.ToString(bytes).Replace('-', ' ');
}
