/*
 * Setup builds one Save from the chosen Content, encodes it with the game's encoder, and parses
 * Google's object from those bytes. The benchmark methods then work on these shared fields, so all
 * encoders handle the same content. BenchmarkDotNet runs Setup before it measures, and the fields
 * are empty until then.
 */
using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Running;
using BenchmarkDotNet.Toolchains.InProcess.Emit;
using Google.Protobuf;
using Quillon.Serialisation;

namespace Bench.Records;

/// <summary>
/// Compares the game's encoder with two others: each decodes and encodes a player's save (40 KB) and a configuration of 3 MB.
/// </summary>
[MemoryDiagnoser, MinColumn, HideColumns("Error", "StdDev", "RatioSD", "Gen0", "Gen1", "Gen2")]
public class RecordsBench
{
    /// <summary>
    /// Lives as long as the benchmark object, so that its buffer grows once and later calls reuse
    /// it.
    /// </summary>
    readonly MemoryStream stream = new();
    byte[] bytes = [];
    Save save = new();
    Google.Save google = new();

    [Params("save", "configuration")]
    public string Content { get; set; } = "";

    public static void Run(string[] options) => BenchmarkRunner.Run<RecordsBench>(
        DefaultConfig.Instance.AddJob(Job.ShortRun.WithIterationCount(15).WithToolchain(InProcessEmitToolchain.Instance)), options);

    [GlobalSetup]
    public void Setup()
    {
        // The fixed seed gives the same content in each run, which keeps sizes and times
        // comparable.
        var random = new Random(1);
        save = new Save { name = "Ada", created = 1_770_000_000_000 };
        if (Content == "save")
        {
            save.liked = [.. Enumerable.Range(0, 200).Select(_ => (uint)random.Next(5000))];
            save.songs = [.. Enumerable.Range(1, 600).Select(i => new SavedSong
            {
                id = (uint)i, plays = random.Next(200), best = random.NextDouble(), accuracy = random.NextSingle(), liked = i % 5 == 0,
                grade = "s-plus", history = [.. Enumerable.Range(0, 15).Select(_ => random.Next(100_000))],
            })];
        }
        else
            save.rows = [.. Enumerable.Range(1, 40_000).Select(i => new Row
            {
                id = (uint)i, label = "row-" + i, text = "A text of some length for the player, number " + i, order = i, weight = 1.5f,
                references = [(uint)random.Next(40_000), (uint)random.Next(40_000), 7], enabled = true,
            })];
        bytes = save.ToBytes();
        google = Bench.Records.Google.Save.Parser.ParseFrom(bytes);
        // Times would mean little if the encoders wrote different bytes. Google's object is
        // encoded by its own encoder, and protobuf-net's decoded object by the game's, and both
        // results must equal the first bytes.
        if (!google.ToByteArray().AsSpan().SequenceEqual(bytes) || !DecodeProtobufNet().ToBytes().AsSpan().SequenceEqual(bytes))
            throw new InvalidOperationException("The encoders disagree about the bytes");
    }

    [Benchmark(Baseline = true)]
    public Save Decode() => ProtoItem.FromBytes<Save>(bytes);

    [Benchmark]
    public object DecodeGoogle() => Bench.Records.Google.Save.Parser.ParseFrom(bytes);

    [Benchmark]
    public Save DecodeProtobufNet() => ProtoBuf.Serializer.Deserialize<Save>(bytes.AsMemory());

    [Benchmark]
    public byte[] Encode() => save.ToBytes();

    [Benchmark]
    public byte[] EncodeGoogle() => google.ToByteArray();

    [Benchmark]
    public byte[] EncodeProtobufNet()
    {
        // Empties the stream and moves its position back to 0, but keeps the buffer. Without this,
        // each call would append to the last one's bytes.
        stream.SetLength(0);
        ProtoBuf.Serializer.Serialize(stream, save);
        return stream.ToArray();
    }
}
