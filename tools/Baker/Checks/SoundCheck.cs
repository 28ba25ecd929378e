using System.Globalization;
using System.Xml.Linq;
using Vantor.Sound;

namespace Kestrine.Baker.Checks;

/// <summary>A play waits for cues of the music: one that never comes would hold it for ever.</summary>
sealed class SoundCheck : ContentCheck
{
    static readonly string[] cues = ["GAME_START", "GACH_START", "PREV_START", "RESU_START", "GLUE_START"];

    /// <summary>In seconds. Some songs are said to end with their last bar, and some when it has faded.</summary>
    const double LongestEcho = 4;

    public override void Run(ContentSet content)
    {
        var banks = content.Banks.Where(bank => bank.Name == "Bank").ToList();
        if (banks.Count == 0) return;
        foreach (var bank in banks)
            CheckLoads(content, bank);

        var segments = banks.Descendants("Segment").ToList();
        foreach (var cue in cues)
            if (!segments.Any(segment => (string?)segment.Attribute("cue") == cue))
                content.Add(Finding.At(banks[0], $"No event of the sound project gives the cue {cue}"));
        if (!banks.Elements("Event").Any(element => (string?)element.Attribute("name") == "GLOBAL_SYSTEM_KILL"))
            content.Add(Finding.At(banks[0], "The sound project needs the event GLOBAL_SYSTEM_KILL, which ends a session's sounds"));

        var audio = content.Game.Audio;
        if (audio.MusicSystemStart is null || audio.GameplayFlowEnter is null || audio.IsMusicPlayingRtpc is null)
            content.Error(audio, "Without MusicSystemStart, GameplayFlowEnter and IsMusicPlayingRtpc no song could be played");

        foreach (var song in content.Banks.Where(bank => bank.Name == "Song"))
        {
            CheckMusic(content, song);
            foreach (var name in segments.Select(segment => (string?)segment.Attribute("name")).Distinct())
                if (!song.Elements("Segment").Any(segment => (string?)segment.Attribute("name") == name))
                    content.Add(Finding.At(song, $"This song has no segment {name}, which the music system plays"));
        }
    }

    /// <summary>The game decodes songs while they play, and can't convert them then.
    /// Songs whose music isn't rendered yet are named elsewhere.</summary>
    static void CheckMusic(ContentSet content, XElement song)
    {
        foreach (var file in SoundBank.SoundsOf(song)
            .Select(name => Path.Combine(Path.GetDirectoryName(new Uri(song.BaseUri).LocalPath)!, name)))
            try
            {
                if (!File.Exists(file)) continue;
                var seconds = (double)new Music(File.ReadAllBytes(file)).Frames / ISoundOutput.Rate;
                if (song.Attribute("seconds") is { } written
                    && !(double.TryParse(written.Value, CultureInfo.InvariantCulture, out var said) && Math.Abs(said - seconds) < LongestEcho))
                    content.Add(Finding.At(written, string.Create(
                        CultureInfo.InvariantCulture, $"{Path.GetFileName(file)} lasts {seconds:0.0} seconds, and not {written.Value}")));
            }
            catch (InvalidDataException e)
            {
                content.Add(new(file, 1, 1, e.Message));
            }
    }

    /// <summary>As the game will load it, with every sound.</summary>
    static void CheckLoads(ContentSet content, XElement bank)
    {
        try
        {
            SoundBank.Read(SoundBank.Pack(new Uri(bank.BaseUri).LocalPath));
        }
        catch (Exception e) when (e is InvalidDataException or FileNotFoundException or FormatException or ArgumentException)
        {
            content.Add(Finding.At(bank, e.Message));
        }
    }
}
