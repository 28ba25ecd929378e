using System.Globalization;
using System.IO.Compression;
using System.IO.Hashing;
using System.Runtime.InteropServices;
using System.Xml.Linq;

namespace Vantor.Sound;

/// <summary>
/// Events, songs and measured parameters that are loaded together. Its file is a zip archive: "bank.xml" says what the bank
/// does, and the sounds that it names lie beside it.
/// </summary>
public sealed class SoundBank : Asset
{
    const string Description = "bank.xml", Decoded = ".samples", Music = "music", Levels = "levels";

    static SoundBank() => Assets.RegisterStreamed<SoundBank>(Read, "baked/sounds", ".bank");

    internal Dictionary<uint, SoundAction[]> Events { get; } = [];
    internal List<BankSong> Songs { get; } = [];

    /// <summary>Parameters that the engine measures itself, with the number of a band of the music or <see cref="MusicPlaying"/>.</summary>
    internal Dictionary<uint, int> Measured { get; } = [];

    internal const int MusicPlaying = -1;

    /// <summary>
    /// Makes the file of a bank from its description, an XML file with either a Bank or a single Song in it, and the sounds beside
    /// it. A bank, too, may hold one song.
    /// </summary>
    public static byte[] Pack(string description)
    {
        var root = XElement.Load(description);
        using var image = new MemoryStream();
        using (var zip = new ZipArchive(image, ZipArchiveMode.Create, leaveOpen: true))
        {
            Write(Description, File.ReadAllBytes(description));
            var music = root.DescendantsAndSelf("Song").Select(MusicOf).FirstOrDefault();
            // Some sounds are the same under several names, and decoding them is most of the work.
            List<(byte[] Ogg, SoundClip Clip)> decoded = [];
            foreach (var sound in SoundsOf(root))
            {
                var ogg = File.ReadAllBytes(Path.Combine(Path.GetDirectoryName(description)!, sound));
                var known = decoded.FindIndex(earlier => earlier.Ogg.AsSpan().SequenceEqual(ogg));
                var clip = known >= 0 ? decoded[known].Clip : SoundClip.Decode(ogg);
                if (known < 0) decoded.Add((ogg, clip));
                // Short sounds are stored decoded, since every start needs them all. A song isn't: it would take fifteen times the space.
                if (sound == music) PackSong(ogg, clip);
                else Write(sound + Decoded, MemoryMarshal.AsBytes(clip.Samples.AsSpan()));
            }

            void PackSong(byte[] ogg, SoundClip clip)
            {
                Write(Music, ogg);
                Write(Levels, new BandLevels(clip).Bytes);
            }

            void Write(string name, ReadOnlySpan<byte> bytes)
            {
                var entry = zip.CreateEntry(name, CompressionLevel.NoCompression);
                // A fixed date, so that the same sounds always make the same file.
                entry.LastWriteTime = new DateTime(1980, 1, 1);
                using var stream = entry.Open();
                stream.Write(bytes);
            }
        }
        return image.ToArray();
    }

    /// <summary>The names of the files that a description needs.</summary>
    public static IEnumerable<string> SoundsOf(XElement description) =>
        description.DescendantsAndSelf().SelectMany(element => element.Name.LocalName switch
    {
        "Song" => [MusicOf(element)],
        "Play" => PlayClip.FilesOf(element),
        _ => Array.Empty<string>(),
    }).Distinct();

    /// <summary>Reads a bank; its file isn't needed afterwards. Any thread may do this.</summary>
    public static SoundBank Read(byte[] image) => Read(new MemoryStream(image));

    public static SoundBank Read(Stream file)
    {
        using var zip = new ZipArchive(file, ZipArchiveMode.Read);
        XElement root;
        using (var description = Open(zip, Description)) root = XElement.Load(description);

        var bank = new SoundBank();
        var clips = new Dictionary<string, SoundClip>();
        foreach (var element in root.Name == "Song" ? [root] : root.Elements()) bank.Add(element, zip, Clip);
        return bank;

        SoundClip Clip(string file) =>
            clips.TryGetValue(file, out var clip) ? clip : clips[file] = new(ReadEntry<short>(zip, file + Decoded));
    }

    static Music ReadMusic(ZipArchive zip)
    {
        using NativeBytes ogg = new(checked((int)LengthOf(zip, Music)));
        ReadEntry(zip, Music, ogg.Span);
        return new(ogg.Span);
    }

    static unsafe T[] ReadEntry<T>(ZipArchive zip, string name) where T : unmanaged
    {
        var values = new T[LengthOf(zip, name) / sizeof(T)];
        ReadEntry(zip, name, MemoryMarshal.AsBytes(values.AsSpan()));
        return values;
    }

    static long LengthOf(ZipArchive zip, string name) => zip.GetEntry(name)?.Length ?? 0;

    static void ReadEntry(ZipArchive zip, string name, Span<byte> bytes)
    {
        using var stream = Open(zip, name);
        stream.ReadExactly(bytes);
        // Damaged music could throw, or never return, where it is decoded: on the thread that feeds the device.
        if (Crc32.HashToUInt32(bytes) != zip.GetEntry(name)!.Crc32) throw new InvalidDataException($"The bank's '{name}' is damaged.");
    }

    void Add(XElement element, ZipArchive zip, Func<string, SoundClip> clip)
    {
        switch (element.Name.LocalName)
        {
            case "Song" when Songs.Count == 0:
                Songs.Add(ReadSong(element, ReadMusic(zip), new(ReadEntry<float>(zip, Levels))));
                break;
            case "Event":
                Events.Add(SoundId.Of(Text(element, "name")), element.Elements()
                    .Select(action => SoundAction.Read(action, clip)).ToArray());
                break;
            case "Parameter":
                // Parameters without a measurement are set by the game.
                if ((string?)element.Attribute("measures") is { } measures)
                    Measured.Add(SoundId.Of(Text(element, "name")),
                        measures == "playing" ? MusicPlaying : int.Parse(measures, CultureInfo.InvariantCulture));
                break;
            case "Switch":
                // A name for a state, which only the game's settings need.
                break;
            default:
                throw new InvalidDataException($"A bank can't hold a '{element.Name}'.");
        }
    }

    static BankSong ReadSong(XElement element, Music music, BandLevels levels)
    {
        var bpm = (double?)element.Attribute("bpm") ?? 0;
        if (bpm is not (> 0 and < 1000)) throw new InvalidDataException("A song needs a tempo.");
        var metre = Metre.Read((string?)element.Attribute("metre"));
        var bar = metre.BeatsPerBar * ISoundOutput.Rate * 60 / bpm;
        var segments = element.Elements("Segment").ToDictionary(segment => Text(segment, "name"), segment => new SongSegment(
            Frame(segment, "from"), (bool?)segment.Attribute("loop") == true ? Frame(segment, "to") : 0));
        return new BankSong(Text(element, "id"), music, levels, bpm, metre, segments);

        long Frame(XElement segment, string attribute) => (long)Math.Round(((double?)segment.Attribute(attribute) ?? 0) * bar);
    }

    static string MusicOf(XElement song) => Text(song.Element("Files") ?? song, "music");

    internal static string Text(XElement element, string attribute) =>
        (string?)element.Attribute(attribute) ?? throw new InvalidDataException($"'{element.Name}' lacks '{attribute}'.");

    static Stream Open(ZipArchive zip, string name) =>
        zip.GetEntry(name)?.Open() ?? throw new InvalidDataException($"The bank lacks '{name}'.");
}
