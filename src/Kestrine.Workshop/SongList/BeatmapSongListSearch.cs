using Kestrine.Rules.Authoring;

namespace Kestrine.Workshop.SongList;

/// <summary>Finds charts by what players call them. What is found by its artist comes first, then by title, then by its label.</summary>
public sealed class BeatmapSongListSearch
{
    readonly List<(string Text, BeatmapVariant Variant)> artists = [], titles = [];
    BeatmapVariant[] songsToPlay = [];

    public BeatmapSongListSearch(SongConfig songConfig, GameConfig gameConfig) =>
        SongsToPlay = [.. BeatmappingContentUtils.GetAllWIPBeatmapVariants(songConfig, gameConfig)];

    public BeatmapVariant[] SongsToPlay
    {
        get => songsToPlay;
        set
        {
            songsToPlay = value;
            CacheSongs();
        }
    }

    /// <summary>Reads the names in the present language.</summary>
    public void CacheSongs()
    {
        artists.Clear();
        titles.Clear();
        foreach (var variant in songsToPlay)
        {
            if (variant.Song?.SongArtistLoc is { } artist) artists.Add((Lang.Tran(artist) ?? "", variant));
            if (variant.Song?.SongTitleLoc is { } title) titles.Add((Lang.Tran(title) ?? "", variant));
        }
    }

    /// <summary>Returns the charts that contain the text; all charts for a blank text.</summary>
    public BeatmapVariant[] FindSongsContainingText(string? text, bool checkIdLabel)
    {
        if (string.IsNullOrWhiteSpace(text)) return songsToPlay;
        var found = artists.Concat(titles).Where(name => Contains(name.Text)).Select(name => name.Variant);
        if (checkIdLabel) found = found.Concat(songsToPlay.Where(variant => Contains(variant.idLabel)));
        return [.. found.Distinct()];

        bool Contains(string name) => name.Contains(text, StringComparison.CurrentCultureIgnoreCase);
    }

    /// <summary>Leaves out charts that have no song, or whose song has no title.</summary>
    public static BeatmapVariant[] CreateSafeList(IEnumerable<BeatmapVariant>? variants) =>
        [.. (variants ?? []).Where(variant => variant.Song?.SongTitleLoc != null)];
}
