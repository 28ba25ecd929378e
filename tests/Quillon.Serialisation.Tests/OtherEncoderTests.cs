/*
 * Checks the project's own encoder against protobuf-net, as a second opinion on the wire format.
 * Shared carries the attributes of both encoders with the same field numbers, so one record can go
 * through either. The test sends it in both directions and compares the bytes that ToBytes gives
 * at the end.
 */
using ProtoBuf;

namespace Quillon.Serialisation.Tests;

public enum Colour { Red, Green, Blue }

/// <summary>A record that ProtoBuf can encode, too. It has no packed lists of texts or records, which ProtoBuf doesn't support.</summary>
[Record, ProtoContract]
public partial class Shared : ProtoItem
{
    [F(1), ProtoMember(1)] public int number;
    [F(2), ProtoMember(2)] public uint positive;
    [F(3), ProtoMember(3)] public long large;
    [F(4), ProtoMember(4)] public ulong largest;
    [F(5), ProtoMember(5)] public float single;
    [F(6), ProtoMember(6)] public double twice;
    [F(7), ProtoMember(7)] public bool yes;
    [F(8), ProtoMember(8)] public string text;
    [F(9), ProtoMember(9)] public byte[]? bytes;
    [F(10), ProtoMember(10)] public Colour colour;
    /// <summary>
    /// Both attributes have to ask for zigzag. It maps -3 to 5, which takes one byte, whereas a
    /// plain negative number takes ten, so a setting on one side alone would give another value.
    /// </summary>
    [F(11, ZigZag), ProtoMember(11, DataFormat = DataFormat.ZigZag)] public int signed;
    [F(12), ProtoMember(12, IsPacked = true)] public int[] numbers;
    [F(13), ProtoMember(13, IsPacked = true)] public double[] doubles;
    [F(14, Repeated), ProtoMember(14)] public uint[] repeated;
    [F(15, Repeated), ProtoMember(15)] public string[] texts;
    [F(16, Repeated), ProtoMember(16)] public Shared[] records;
    [F(17), ProtoMember(17)] public Shared? nested;
}

public class OtherEncoderTests
{
    [Fact]
    public void An_independent_encoder_reads_and_writes_the_same_messages()
    {
        var record = new Shared
        {
            number = -7, positive = 300, large = long.MinValue, largest = ulong.MaxValue, single = 1.5f, twice = -2.5, yes = true,
            text = "Grüße", bytes = [1, 2], colour = Colour.Blue, signed = -3, numbers = [1, -1, 70_000], doubles = [0.5],
            repeated = [1, 2, 3_000_000_000], texts = ["a", ""], records = [new() { number = 1 }, new() { text = "b" }],
            nested = new() { positive = 9, numbers = [5], doubles = [1] },
        };
        var bytes = record.ToBytes();

        var theirs = Serializer.Deserialize<Shared>(bytes.AsSpan());
        Assert.Equal(bytes, theirs.ToBytes());

        var stream = new MemoryStream();
        Serializer.Serialize(stream, record);
        // The bytes of protobuf-net are decoded and encoded again before the comparison, so they
        // may differ in form, but not in content.
        Assert.Equal(bytes, ProtoItem.FromBytes<Shared>(stream.ToArray()).ToBytes());
    }
}
