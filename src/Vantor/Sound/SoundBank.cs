using System.Globalization;
using System.IO.Compression;
using System.Runtime.InteropServices;
using System.Xml.Linq;

namespace Vantor.Sound;

/// <summary>
/// Events, songs and parameters that are loaded together. A bank is a zip file: "bank.xml" says what it holds, and the
/// Ogg files that it names lie beside it.
/// </summary>
public sealed class SoundBank
{
    public const string Description = "bank.xml";

    internal Dictionary<uint, SoundAction[]> Events { get; } = [];
    internal List<Song> Songs { get; } = [];

    /// <summary>Parameters that the engine itself measures: a band's number, or <see cref="MusicPlaying"/>.</summary>
    internal Dictionary<uint, int> Measured { get; } = [];

    internal const int MusicPlaying = -1;

    public uint Id { get; private init; }

    /// <summary>Reads and decodes a bank; no byte of the image is needed afterwards. Any thread may do this.</summary>
    public static SoundBank Read(ReadOnlyMemory<byte> image)
    {
        using var zip = new ZipArchive(AsStream(image), ZipArchiveMode.Read);
        XElement root;
        using (Stream description = Open(zip, Description)) root = XElement.Load(description);

        var bank = new SoundBank { Id = SoundId.Of((string?)root.Attribute("name") ?? throw new InvalidDataException("The bank has no name.")) };
        var clips = new Dictionary<string, SoundClip>();
        foreach (XElement element in root.Elements())
        {
            string name = (string?)element.Attribute("name") ?? throw new InvalidDataException($"'{element.Name}' has no name.");
            switch (element.Name.LocalName)
            {
                case "Event":
                    bank.Events.Add(SoundId.Of(name), element.Elements().Select(e => SoundAction.Read(e, Clip)).ToArray());
                    break;
                case "Song":
                    bank.Songs.Add(ReadSong(name, element, Clip));
                    break;
                case "Parameter":
                    string measures = (string?)element.Attribute("measures") ?? "";
                    bank.Measured.Add(SoundId.Of(name), measures == "playing" ? MusicPlaying : int.Parse(measures, CultureInfo.InvariantCulture));
                    break;
                default:
                    throw new InvalidDataException($"Unknown element '{element.Name}'.");
            }
        }
        return bank;

        SoundClip Clip(string file)
        {
            if (clips.TryGetValue(file, out SoundClip? clip)) return clip;
            using Stream ogg = Open(zip, file + ".ogg");
            using var whole = new MemoryStream();
            ogg.CopyTo(whole);
            whole.Position = 0;
            return clips[file] = SoundClip.Decode(whole);
        }
    }

    static Song ReadSong(string name, XElement element, Func<string, SoundClip> clip)
    {
        double bpm = (double?)element.Attribute("bpm") ?? 0;
        if (bpm is not (> 0 and < 1000)) throw new InvalidDataException($"Song '{name}' has no sensible tempo.");
        double framesPerBeat = ISoundOutput.Rate * 60 / bpm;
        var segments = element.Elements("Segment").ToDictionary(
            e => (string)e.Attribute("name")!, e => new SongSegment(Beat(e, "from"), Beat(e, "to")));
        return new Song(name, clip((string?)element.Attribute("sound") ?? name), bpm, segments);

        long Beat(XElement e, string attribute) => (long)Math.Round(((double?)e.Attribute(attribute) ?? 0) * framesPerBeat);
    }

    static Stream Open(ZipArchive zip, string name) =>
        zip.GetEntry(name)?.Open() ?? throw new InvalidDataException($"The bank lacks '{name}'.");

    static MemoryStream AsStream(ReadOnlyMemory<byte> image) =>
        MemoryMarshal.TryGetArray(image, out ArraySegment<byte> array)
            ? new MemoryStream(array.Array!, array.Offset, array.Count, writable: false)
            : new MemoryStream(image.ToArray(), writable: false);
}
