using System.Globalization;

namespace Kestrine.Screens.Collection;

/// <summary>Finds songs by a part of their title or artist, as they are written in the player's language.</summary>
public sealed class ClientSongListSearch(CampaignSongsSystem campaignSongsSystem)
{
    readonly List<(string Artist, string Title, BeatmapTemplate Beatmap)> names = [];
    string? language;

    IReadOnlyList<BeatmapTemplate> AllBeatmaps => campaignSongsSystem.AllUserPlayableBeatmaps.Beatmaps;

    /// <summary>Returns null for a blank text, which means that nothing is searched for.</summary>
    public List<BeatmapTemplate>? FindBeatmapsContainingText(string? text)
    {
        if (string.IsNullOrWhiteSpace(text)) return null;
        if (language != Lang.Language || names.Count != AllBeatmaps.Count) CacheSongs();
        return [.. names.Where(name => Contains(name.Artist) || Contains(name.Title)).Select(static name => name.Beatmap)];

        // A search for "ole" also finds "Olé".
        bool Contains(string name) =>
            CultureInfo.CurrentCulture.CompareInfo
                .IndexOf(name, text.Trim(), CompareOptions.IgnoreCase | CompareOptions.IgnoreNonSpace) >= 0;
    }

    void CacheSongs()
    {
        language = Lang.Language;
        names.Clear();
        foreach (var beatmap in AllBeatmaps)
            names.Add((Lang.Tran(beatmap.Song?.SongArtistLoc) ?? "", Lang.Tran(beatmap.Song?.SongTitleLoc) ?? "", beatmap));
    }
}
