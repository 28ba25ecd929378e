using Kestrine.Rules.Authoring;

namespace Kestrine.Workshop.SongList;

/// <summary>Finds charts by text. Songs found by their artist come first, then those found by title, then those found by label.</summary>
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

    /// <summary>Reads the songs' names in the present language, for the searches that follow.</summary>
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

    /// <summary>Returns the charts whose song has the text in its artist or title. Returns all charts for a blank text.</summary>
    /// <param name="checkIdLabel">Whether to search the charts' labels, too.</param>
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
