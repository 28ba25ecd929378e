using System.Globalization;
using System.Xml;
using System.Xml.Linq;
using Composer.Charts;
using Composer.Scores;
using Vantor.Sound;

namespace Composer;

/// <summary>
/// Reads what song.xml says about the music, and checks that this agrees with the score. The game finds the song's bars and segments by
/// song.xml.
/// </summary>
static class SongSheet
{
    public static XElement Read(string folder) => XDocument.Load(Path.Combine(folder, "song.xml"), LoadOptions.SetLineInfo).Root!;

    /// <summary>Throws where song.xml and the score differ, with the line and with what belongs there.</summary>
    public static void Check(string folder, Score score)
    {
        var song = Read(folder);
        foreach (var (name, wanted) in new[] { ("bpm", score.Tempo), ("bars", score.Bars) })
        {
            var value = wanted.ToString(CultureInfo.InvariantCulture);
            if (song.Attribute(name) is not { } found) throw Wrong(song, $"The song needs {name}=\"{value}\", as its score has it");
            if (found.Value != value) throw Wrong(found, $"The score has {name}=\"{value}\", and here stands {found}");
        }
        if (Metre.Read((string?)song.Attribute("metre")).BeatsPerBar != score.BeatsPerBar)
            throw Wrong(song, "The score is in another metre: write the same one in both");
        foreach (var chart in song.Elements("Chart"))
            if (!Difficulty.All.Any(known => known.Name + ".chart" == (string?)chart.Attribute("file")))
                throw Wrong(chart, "Nobody writes this chart."
                    + $" There are {string.Join(", ", Difficulty.All.Select(static known => known.Name + ".chart"))}");

        FormatException Wrong(XObject place, string text) =>
            new($"{Path.Combine(folder, "song.xml")}:{((IXmlLineInfo)place).LineNumber}: {text}");
    }
}
