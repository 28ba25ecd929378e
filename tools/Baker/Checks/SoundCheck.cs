using System.Globalization;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using Vantor.Sound;

namespace Kestrine.Baker.Checks;

/// <summary>
/// Finds mistakes in the sound project. Some of them would make a play wait for ever, since it waits for cues of the music.
/// </summary>
sealed class SoundCheck : ContentCheck
{
    static readonly string[] cues = ["GAME_START", "GACH_START", "PREV_START", "RESU_START", "GLUE_START"];

    /// <summary>The play finds these events by their names. No setting refers to them.</summary>
    static readonly string[] judgements = ["HitPerfectPlus", "HitPerfect", "HitGreat", "HitGood", "Miss"];

    /// <summary>
    /// Seconds by which a song's music may differ from the length that its file states: some songs end with their last bar, others when it
    /// has faded.
    /// </summary>
    const double LongestEcho = 4;

    public override void Run(ContentSet content)
    {
        var banks = content.Banks.Where(bank => bank.Name == "Bank").ToList();
        if (banks.Count == 0) return;
        foreach (var bank in content.Banks)
        {
            var before = content.Findings.Count;
            foreach (var element in bank.Descendants()) CheckValues(content, element);
            if (bank.Name == "Bank" && content.Findings.Count == before) CheckLoads(content, bank);
        }

        var segments = banks.Descendants("Segment").ToList();
        foreach (var cue in cues)
            if (!segments.Any(segment => (string?)segment.Attribute("cue") == cue))
                content.Add(Finding.At(banks[0], $"No event of the sound project gives the cue {cue}"));
        if (!banks.Elements("Event").Any(element => (string?)element.Attribute("name") == "GLOBAL_SYSTEM_KILL"))
            content.Add(Finding.At(banks[0], "The sound project needs the event GLOBAL_SYSTEM_KILL, which ends a session's sounds"));

        var audio = content.Game.Audio;
        if (audio.MusicSystemStart is null || audio.GameplayFlowEnter is null || audio.IsMusicPlayingRtpc is null)
            content.Error(audio, "Without MusicSystemStart, GameplayFlowEnter and IsMusicPlayingRtpc no song could be played");
        CheckEvents(content);

        foreach (var song in content.Banks.Where(bank => bank.Name == "Song"))
        {
            CheckMusic(content, song);
            CheckSegments(content, song, segments.Attributes("name").Select(static name => name.Value));
        }
    }

    /// <summary>
    /// Finds events that nothing plays, and that have nearly the name of a setting without a sound: the author probably misspelt it.
    /// </summary>
    static void CheckEvents(ContentSet content)
    {
        var settings = SoundFiles.GetSettings(content)
            .Where(static setting => setting.Field.Type == typeof(AudioTrigger) || setting.Field.Type == typeof(AudioEvent)).ToList();
        var known = settings.Select(static setting => setting.Field.Name).ToHashSet(StringComparer.OrdinalIgnoreCase);
        known.UnionWith(judgements);
        var sounds = content.Get<AudioConfig>().AudioEvents;
        string[] silent = [.. settings.Where(static setting => !setting.Field.IsUnread && setting.Field.Get(setting.Record) is null)
            .Select(static setting => setting.Field.Name),
            .. judgements.Except(sounds.Select(static sound => sound.idLabel), StringComparer.OrdinalIgnoreCase)];
        foreach (var sound in sounds.Where(sound => !known.Contains(sound.idLabel)))
            if (Typos.FindNearest(sound.idLabel, silent) is { } meant && !IsNamed(content, sound.idLabel))
                content.Warn(sound, $"Nothing plays {sound.idLabel}; did you mean {meant}?");
    }

    static bool IsNamed(ContentSet content, string sound) =>
        Directory.EnumerateFiles(content.Folder, "*.xml", SearchOption.AllDirectories)
            .Any(file => Regex.IsMatch(File.ReadAllText(file), $@"@{Regex.Escape(sound)}\b"));

    /// <summary>
    /// Checks that a song has exactly one segment with each of these names. Otherwise, the song can't be loaded.
    /// </summary>
    static void CheckSegments(ContentSet content, XElement song, IEnumerable<string> names)
    {
        // A segment in a mistyped element or attribute isn't missing: the mistake has been reported already.
        Queue<string> missing = new(names.Except(song.Descendants().Attributes().Select(static attribute => attribute.Value)));
        HashSet<string?> known = [null];
        foreach (var segment in song.Elements("Segment"))
        {
            var name = (string?)segment.Attribute("name");
            if (known.Add(name) || content.IsUnread(segment, "name")) continue;
            var problem = name == null ? "Segment needs the attribute name" : $"There are two segments called {name}";
            if (missing.TryDequeue(out var meant)) problem += $"; did you mean {meant}?";
            content.Add(Finding.At(segment, problem));
        }
        foreach (var name in missing)
            content.Add(Finding.At(song, $"This song has no segment {name}, which the music system plays"));
    }

    /// <summary>
    /// Checks the format and the length of a song's music: the game decodes it during a play, and can't convert it then. Music that isn't
    /// rendered yet is reported elsewhere.
    /// </summary>
    static void CheckMusic(ContentSet content, XElement song)
    {
        if (song.Element("Files")?.Attribute("music") is null) return;

        foreach (var file in SoundBank.SoundsOf(song)
            .Select(name => Path.Combine(Path.GetDirectoryName(new Uri(song.BaseUri).LocalPath)!, name)))
            try
            {
                if (!File.Exists(file)) continue;
                var seconds = (double)new Music(File.ReadAllBytes(file)).Frames / ISoundOutput.Rate;
                if (song.Attribute("seconds") is { } written
                    && !(double.TryParse(written.Value, CultureInfo.InvariantCulture, out var said)
                        && Math.Abs(said - seconds) < LongestEcho))
                    content.Add(Finding.At(written, string.Create(
                        CultureInfo.InvariantCulture, $"{Path.GetFileName(file)} lasts {seconds:0.0} seconds, and not {written.Value}")));
            }
            catch (InvalidDataException e)
            {
                content.Add(new(file, 1, 1, e.Message));
            }
    }

    /// <summary>Reports values with which a bank or song couldn't be loaded, at the place where they stand.</summary>
    static void CheckValues(ContentSet content, XElement element)
    {
        switch (element.Name.LocalName)
        {
            case "Parameter" when element.Attribute("measures") is { Value: not "playing" } measures
                && !(int.TryParse(measures.Value, out var octave) && octave is >= 0 and < BandLevels.Bands):
                content.Add(Finding.At(
                    measures, $"measures: \"{measures.Value}\" should be playing, or an octave from 0 to {BandLevels.Bands - 1}"));
                break;
            case "Segment" when element.Attribute("loop") is { } loop:
                try
                {
                    _ = (bool)loop;
                }
                catch (FormatException)
                {
                    content.Add(Finding.At(loop, $"loop: \"{loop.Value}\" should be true or false"));
                }
                break;
            case "Play" when SongFiles.Has(content, element, "sound"):
            case "Song" when SongFiles.Has(content, element.Element("Files") ?? element, "music"):
                var folder = Path.GetDirectoryName(new Uri(element.BaseUri).LocalPath)!;
                var there = Directory.GetFiles(folder, "*.ogg", SearchOption.AllDirectories)
                    .Select(file => Path.GetRelativePath(folder, file).Replace('\\', '/'));
                foreach (var sound in SoundBank.SoundsOf(element).Where(sound => !File.Exists(Path.Combine(folder, sound))))
                    content.Add(Finding.At(element, $"There is no file {sound}{Typos.Suggest(sound, there)}"));
                break;
        }
    }

    /// <summary>Loads the bank as the game will, with every sound.</summary>
    static void CheckLoads(ContentSet content, XElement bank)
    {
        try
        {
            SoundBank.Read(SoundBank.Pack(new Uri(bank.BaseUri).LocalPath));
        }
        catch (Exception e) when (e is InvalidDataException or FormatException or ArgumentException)
        {
            content.Add(Finding.At(bank, e.Message));
        }
    }
}
