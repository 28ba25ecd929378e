namespace Kestrine.Screens.SongList;

public static class BeatmapSongListSearch
{
    /// <summary>Everything for a blank text. What is found by its artist comes first, then by title, then by its label.</summary>
    public static IEnumerable<BeatmapTemplate> FindSongsContainingText(IReadOnlyList<BeatmapTemplate> songs, string? text)
    {
        if (string.IsNullOrWhiteSpace(text)) return songs;
        return songs.Where(beatmap => Contains(beatmap.Song?.SongArtistLoc))
            .Concat(songs.Where(beatmap => Contains(beatmap.Song?.SongTitleLoc)))
            .Concat(songs.Where(beatmap => beatmap.idLabel.Contains(text, StringComparison.CurrentCultureIgnoreCase)))
            .Distinct();

        bool Contains(Translation? name) => name is not null && Lang.Tran(name)?.Contains(text, StringComparison.CurrentCultureIgnoreCase) == true;
    }
}
