/*
 * Declares the messages that the encoder benchmark fills, decodes and encodes. Each field has its
 * number twice, in F for the game's encoder and in ProtoMember for protobuf-net, and the two must
 * agree, or the encoders no longer understand each other's bytes.
 */
using ProtoBuf;
using Quillon.Serialisation;
using static Quillon.Serialisation.Wire;

namespace Bench.Records;

/// <summary>Contains either a player's save or a table of configuration. The game's encoder and protobuf-net use the same class.</summary>
[Record, ProtoContract]
public partial class Save : ProtoItem
{
    [F(1), ProtoMember(1)] public string name;
    [F(2), ProtoMember(2)] public ulong created;
    [F(3, Repeated), ProtoMember(3)] public SavedSong[] songs;
    /// <summary>
    /// Packed numbers share one tag and one length, while arrays of messages have a tag for each
    /// element. IsPacked asks protobuf-net for the packed form.
    /// </summary>
    [F(4), ProtoMember(4, IsPacked = true)] public uint[] liked;
    [F(5, Repeated), ProtoMember(5)] public Row[] rows;
}

[Record, ProtoContract]
public partial class SavedSong : ProtoItem
{
    [F(1), ProtoMember(1)] public uint id;
    [F(2), ProtoMember(2)] public int plays;
    [F(3), ProtoMember(3)] public double best;
    [F(4), ProtoMember(4)] public float accuracy;
    [F(5), ProtoMember(5)] public bool liked;
    [F(6), ProtoMember(6)] public string grade;
    [F(7), ProtoMember(7, IsPacked = true)] public int[] history;
}

[Record, ProtoContract]
public partial class Row : ProtoItem
{
    [F(1), ProtoMember(1)] public uint id;
    [F(2), ProtoMember(2)] public string label;
    [F(3), ProtoMember(3)] public string text;
    [F(4), ProtoMember(4)] public int order;
    [F(5), ProtoMember(5)] public float weight;
    [F(6), ProtoMember(6, IsPacked = true)] public uint[] references;
    [F(7), ProtoMember(7)] public bool enabled;
}
