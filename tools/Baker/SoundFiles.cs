using System.Xml.Linq;
using Vantor.Sound;

namespace Kestrine.Baker;

/// <summary>
/// Reads the sound project: sounds/*.xml and each song's song.xml. Its events become rows of the audio database. An event, parameter or
/// switch with the same name as a field of the audio settings, or of the boxes' settings, is assigned to that field: the event
/// "MainMenuFlowEnter" is played when the menu opens.
/// </summary>
public static class SoundFiles
{
    public static void Read(ContentSet content, RecordReader reader)
    {
        content.Banks.AddRange(Load(content, "sounds", "*.xml"));
        content.Banks.AddRange(Load(content, "songs", "song.xml"));

        var audio = content.Get<AudioConfig>();
        audio.AudioEvents = [.. Elements(content, "Event").Select(element => MakeEvent(content, element))];
        audio.AudioTriggers = [.. Elements(content, "Event").Select(element => MakeTrigger(content, element))];
        audio.EQEntries = [.. Elements(content, "Parameter").Where(element => int.TryParse((string?)element.Attribute("measures"), out _))
            .Select(element => MakeBand(content, element))];
        foreach (var row in audio.AudioTriggers)
        {
            reader.AddRow(typeof(AudioEvent), row.idLabel, row.id);
            reader.AddRow(typeof(AudioTrigger), row.idLabel, row.id);
        }
    }

    /// <summary>
    /// Fills the settings' fields that no file sets: each gets the event, parameter or switch with the field's name, if there is one.
    /// </summary>
    public static void Connect(ContentSet content)
    {
        var audio = content.Get<AudioConfig>();
        foreach (var (record, field) in GetSettings(content))
            if (field.Get(record) is null && Find(content, audio, field) is { } found)
                field.Set(record, found);
    }

    /// <summary>Returns the settings that get the event, parameter or switch with the same name.</summary>
    public static IEnumerable<(ProtoItem Record, RecordField Field)> GetSettings(ContentSet content) =>
        new ProtoItem?[] { content.Game.Audio, content.Game.GachaBoxSettings, content.Get<AudioConfig>().Settings }.OfType<ProtoItem>()
            .SelectMany(static record => RecordSchema.Of(record.GetType()).Values.Select(field => (record, field)));

    /// <summary>Packs each bank with its sounds. A song whose music isn't rendered yet stays silent.</summary>
    public static void Write(ContentSet content, string folder)
    {
        List<(string File, string Target)> whole = [];
        foreach (var bank in content.Banks)
        {
            var file = new Uri(bank.BaseUri).LocalPath;
            if (SoundBank.SoundsOf(bank).Any(sound => !File.Exists(Path.Combine(Path.GetDirectoryName(file)!, sound)))) continue;

            // The game refers to a bank by its path below "sounds" or "songs", so the baked file has the same path.
            var kind = Path.GetRelativePath(content.Folder, file).Split(Path.DirectorySeparatorChar)[0];
            var target = Path.Combine(
                folder, "sounds", Path.ChangeExtension(Path.GetRelativePath(Path.Combine(content.Folder, kind), file), ".bank"));
            whole.Add((file, target));
        }

        // Deletes banks without a source, such as the music of a removed song: every file in this folder would be shipped.
        var old = Directory.GetFiles(folder, "*.bank", SearchOption.AllDirectories).Except(whole.Select(static bank => bank.Target));
        foreach (var bank in old) File.Delete(bank);

        // Runs in parallel, since decoding and measuring a song takes half a second.
        Parallel.ForEach(whole, static bank => BakedFile.Write(bank.Target, SoundBank.Pack(bank.File)));
    }

    static IEnumerable<XElement> Load(ContentSet content, string kind, string pattern)
    {
        var folder = Path.Combine(content.Folder, kind);
        if (!Directory.Exists(folder))
            yield break;
        foreach (var file in Directory.EnumerateFiles(folder, pattern, SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            if (AuthoredXml.Load(content, file) is { } root)
                yield return root;
        }
    }

    static IEnumerable<XElement> Elements(ContentSet content, string name) =>
        content.Banks.Where(bank => bank.Name == "Bank").Elements(name).Where(element => element.Attribute("name") is not null);

    static string NameOf(XElement element) => element.Attribute("name")!.Value;

    static AudioEvent MakeEvent(ContentSet content, XElement element) => Locate(content, element, new AudioEvent(content.Root)
    {
        id = SoundId.Of(NameOf(element)),
        idLabel = NameOf(element),
        wwiseEvent = new(content.Root) { eventId = SoundId.Of(NameOf(element)) },
    });

    static AudioTrigger MakeTrigger(ContentSet content, XElement element) => Locate(content, element, new AudioTrigger(content.Root)
    {
        id = SoundId.Of(NameOf(element)),
        idLabel = NameOf(element),
        audioEvent_id = SoundId.Of(NameOf(element)),
    });

    static EQTemplate MakeBand(ContentSet content, XElement element) => Locate(content, element, new EQTemplate(content.Root)
    {
        id = SoundId.Of(NameOf(element)),
        idLabel = NameOf(element),
        order = (int)element.Attribute("measures")!,
        amountOfEQ = 1,
        rtpc = new(content.Root) { rtpcId = SoundId.Of(NameOf(element)) },
    });

    static T Locate<T>(ContentSet content, XElement element, T row) where T : ProtoItem
    {
        content.Locate(row, element);
        content.SetLabel(row, NameOf(element));
        return row;
    }

    static object? Find(ContentSet content, AudioConfig audio, RecordField field)
    {
        if (field.Type == typeof(AudioTrigger)) return audio.GetAudioTriggerById(SoundId.Of(field.Name));
        if (field.Type == typeof(AudioEvent)) return audio.GetAudioEventById(SoundId.Of(field.Name));
        if (field.Type == typeof(WwiseRtpc) && Elements(content, "Parameter").Any(element => NameOf(element) == field.Name))
            return new WwiseRtpc(content.Root) { rtpcId = SoundId.Of(field.Name) };
        if (field.Type == typeof(WwiseSwitch)
            && Elements(content, "Switch").FirstOrDefault(element => NameOf(element) == field.Name) is { } change)
            return MakeSwitch(content, change);
        return null;
    }

    static WwiseSwitch MakeSwitch(ContentSet content, XElement element)
    {
        var pair = (string?)element.Attribute("to") ?? "";
        var colon = pair.IndexOf(':');
        if (colon < 0)
            content.Add(Finding.At(element, "A switch needs a state, as in to=\"song:none\""));
        return new(content.Root)
        {
            switchId = SoundId.Of(pair.AsSpan(0, Math.Max(0, colon))), switchState = SoundId.Of(pair.AsSpan(colon + 1)),
        };
    }
}
