/*
 * Records songs and beatmaps that a caller reports as removed, in the order of the calls, and
 * turns both lists into one line for the log; adding an entry here takes nothing out of the
 * content itself.
 */
namespace Kestrine.Baker.Stripping;

/// <summary>The songs and beatmaps that were removed, and a description for the log.</summary>
public sealed class SongRemovalResult
{
    public List<BeatmapTemplate> BeatmapsRemoved { get; } = [];
    public List<SongTemplate> SongsRemoved { get; } = [];

    public void RemoveBeatmap(BeatmapTemplate? beatmap)
    {
        // Null is skipped, since ToString reads the id of each entry.
        if (beatmap != null) BeatmapsRemoved.Add(beatmap);
    }

    public void RemoveSong(SongTemplate? song)
    {
        if (song != null) SongsRemoved.Add(song);
    }

    public override string ToString()
    {
        // An empty list adds no part, so "Nothing Removed" appears when both are empty.
        List<string> parts = [];
        if (SongsRemoved.Count > 0)
            parts.Add("Songs Removed:" + string.Join(',', SongsRemoved.Select(song => $"id:{song.id} ({song.idLabel})")));
        if (BeatmapsRemoved.Count > 0)
            parts.Add("Beatmaps Removed:" + string.Join(',', BeatmapsRemoved.Select(beatmap => $"id:{beatmap.id} ({beatmap.idLabel})")));
        return "SongRemovalResult - " + (parts.Count == 0 ? "Nothing Removed" : string.Join(' ', parts));
    }
}
