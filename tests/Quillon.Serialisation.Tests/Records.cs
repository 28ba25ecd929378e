/*
 * Declares the records, the family of prizes and the database on which the serialisation tests
 * work. Numbers gathers many kinds of values and lists, while Music holds songs and artists that
 * refer to each other by id. Field numbers and defaults determine the bytes that the tests expect,
 * so both have to stay as they are. The static using lets the whole test project name the members
 * of Wire directly.
 */
global using static Quillon.Serialisation.Wire;

namespace Quillon.Serialisation.Tests;

public enum Mood : byte { Calm, Loud, Wild }

[Record]
public partial class Numbers : TesselItem
{
    [F(1)] public int a;
    [F(2)] public string text;
    [F(3)] public uint[] packed;
    [F(4)] public Numbers[] records;
    [F(5)] public string[] texts;
    [F(6)] public float single;
    [F(7)] public double twice;
    [F(8)] public bool yes;
    [F(9)] public float[] floats;
    /// <summary>
    /// A value equal to its default is left out, so here it is false that gets written, as 50 00.
    /// </summary>
    [F(10)] public bool no = true;
    [F(11)] public float half = 0.5f;
    [F(12)] public Mood mood = Mood.Loud;
    [F(13, Repeated)] public Mood[] moods;
    [F(14, ZigZag)] public int zig;
    [F(15, ZigZag)] public long[] zigs;
    [F(16)] public long big;
    [F(17)] public ulong[] bigs;
    [F(18, Repeated)] public List<int> ints;
    [F(19)] public List<double> doubles;
    [F(20)] public bool[] bools;
    [F(21)] public TesselGuid guid;
    [F(22)] public List<TesselGuid> guids;
    [F(23)] public byte[]? bytes;
    [F(24, Repeated)] public string[] lines;
    [F(25)] public partial DateTime time { get; set; }
    [F(26)] public partial TimeSpan duration { get; set; }
    [F(27, Created)] public Point point;
    [F(28, Repeated)] public List<Point> points;
    [F(29, Never)] public int tools;
    [F(30)] public Numbers? inner;
}

[Record]
public partial class Point : TesselItem
{
    [F(1)] public int x;
    [F(2)] public int y;
}

[Family]
public partial class Prize : TesselItem
{
    /// <summary>
    /// Fields 1 and 2 of the message hold the kind and the subtype's own fields, so the base starts
    /// at 3.
    /// </summary>
    [F(3, Always)] public uint id;
    [F(4)] public string label;
}

[Kind(2)]
public partial class CoinPrize : Prize
{
    [F(1)] public partial Song? song { get; set; }
    [F(2)] public int coins;
    [F(3)] public Prize? consolation;
}

[Kind(3)]
public partial class EmptyPrize : Prize;

[Record]
public partial class Song : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string title;
    /// <summary>
    /// Only the id is stored, in artist_id; the getter looks the artist up in the root's database.
    /// </summary>
    [F(3)] public partial Artist? artist { get; set; }
    [F(4)] public partial Song[] covers { get; set; }
    [F(5)] public partial List<Song> remixes { get; set; }
    [F(6)] public partial Artist[] guests { get; set; }
    [F(7)] public Prize? prize;
    [F(8)] public CoinPrize? coins;
}

[Record]
public partial class Artist : TesselItem
{
    [F(1)] public string id;
    [F(2)] public string name;
}

[Database]
public partial class Music : TesselDatabase
{
    [F(1)] public string version;
    [Table(2)] public Song[] songs;
    [Table(3, Repeated)] public Artist[] artists;
    [F(4)] public Prize[] prizes;
    [F(5, Created)] public Point settings;
}
