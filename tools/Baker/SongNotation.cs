using System.Xml.Linq;

namespace Kestrine.Baker;

/// <summary>
/// Lists what a song.xml can contain, and reports everything else. The game would ignore it, so that a mistyped chart would be missing
/// without an error.
/// </summary>
static class SongNotation
{
    static readonly Dictionary<string, string[]> attributes = new()
    {
        ["Song"] = ["id", "title", "artist", "genre", "key", "bpm", "bars", "seconds", "metre", "availability"],
        ["Colours"] = ["first", "second"],
        ["Files"] = ["music", "cover"],
        ["Segment"] = ["name", "from", "to", "loop"],
        ["Chart"] = ["difficulty", "file", "version"],
    };

    static readonly string[] elements = [.. attributes.Keys.Skip(1), nameof(SongWeightingScore)];

    /// <summary>Whether an element can be read as a song. Reports every unknown name in it.</summary>
    public static bool IsSong(ContentSet content, RecordReader reader, XElement song)
    {
        if (song.Name != "Song")
        {
            content.Add(Finding.At(song, $"A song.xml holds a Song, and {song.Name} is none"));
            return false;
        }
        CheckNames(content, reader, song, elements);
        return true;
    }

    static void CheckNames(ContentSet content, RecordReader reader, XElement element, string[] inside)
    {
        var known = attributes[element.Name.LocalName];
        foreach (var attribute in element.Attributes().Where(attribute => !known.Contains(attribute.Name.LocalName)))
            reader.FailUnknown(attribute, attribute.Name.LocalName, $"{element.Name} has no attribute {attribute.Name.LocalName}", known);
        foreach (var child in element.Elements())
            if (child.Name.LocalName is var name && known.Contains(name))
                content.AddUnread(child, $"{name} is a single value: write it as an attribute", []);
            else if (!inside.Contains(name))
                reader.FailUnknown(child, name, $"{element.Name} has no element {name}", [.. inside, .. known]);
            else if (attributes.ContainsKey(name))
                CheckNames(content, reader, child, []);
    }
}
