using System.Globalization;
using System.IO.Compression;
using System.IO.Hashing;
using System.Runtime.InteropServices;
using System.Xml.Linq;

namespace Vantor.Sound;

/// <summary>
/// Events, songs and measured parameters that are loaded together. The file is a zip archive: "bank.xml" describes the bank, and the sounds
/// that it names are beside it.
/// </summary>
public sealed class SoundBank : Asset
{
    const string Description = "bank.xml", Decoded = ".samples", Music = "music", Levels = "levels";

    static SoundBank() => Assets.RegisterStreamed<SoundBank>(Read, "baked/sounds", ".bank");

    internal Dictionary<uint, SoundAction[]> Events { get; } = [];
    internal List<BankSong> Songs { get; } = [];

    /// <summary>
    /// The parameters that the engine measures itself, by id. The value is the index of a frequency band of the music, or
    /// <see cref="MusicPlaying"/>.
    /// </summary>
    internal Dictionary<uint, int> Measured { get; } = [];

    internal const int MusicPlaying = -1;

    /// <summary>
    /// Creates a bank's file from its description and the sound files beside it. The description is an XML file with a Bank element, which
    /// may contain one song, or with only a Song element.
    /// </summary>
    public static byte[] Pack(string description)
    {
        var root = XElement.Load(description);
        using var image = new MemoryStream();
        using (var zip = new ZipArchive(image, ZipArchiveMode.Create, leaveOpen: true))
        {
            Write(Description, File.ReadAllBytes(description));
            var music = root.DescendantsAndSelf("Song").Select(MusicOf).FirstOrDefault();
            // Some sounds occur under several names. They are decoded only once, since decoding takes most of the time.
            List<(byte[] Ogg, SoundClip Clip)> decoded = [];
            foreach (var sound in SoundsOf(root))
            {
                var ogg = File.ReadAllBytes(Path.Combine(Path.GetDirectoryName(description)!, sound));
                var known = decoded.FindIndex(earlier => earlier.Ogg.AsSpan().SequenceEqual(ogg));
                var clip = known >= 0 ? decoded[known].Clip : SoundClip.Decode(ogg);
                if (known < 0) decoded.Add((ogg, clip));
                // Short sounds are stored decoded, since every start needs them all. A song is stored compressed: decoded, it would take
                // fifteen times the space.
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
                // The date is fixed, so that the same sounds always result in the same file.
                entry.LastWriteTime = new DateTime(1980, 1, 1);
                using var stream = entry.Open();
                stream.Write(bytes);
            }
        }
        return image.ToArray();
    }

    /// <summary>Returns the names of the sound files that a bank's description uses.</summary>
    public static IEnumerable<string> SoundsOf(XElement description) =>
        description.DescendantsAndSelf().SelectMany(element => element.Name.LocalName switch
    {
        "Song" => [MusicOf(element)],
        "Play" => PlayClip.FilesOf(element),
        _ => Array.Empty<string>(),
    }).Distinct();

    /// <summary>Reads a bank, whose file isn't needed afterwards. Any thread may call this.</summary>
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
        // The checksum is tested now: decoding damaged music could throw or never return, on the thread that supplies the device.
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
                // This element names a switch's state for the game's configuration. The engine doesn't need it.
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
