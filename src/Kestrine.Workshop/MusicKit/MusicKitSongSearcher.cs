using System.Collections;
using Kestrine.Screens.MusicKit;

namespace Kestrine.Workshop.MusicKit;

/// <param name="Error">Empty if the search succeeded, even if it found nothing.</param>
public readonly record struct SongSearcher_SearchResults(IReadOnlyList<Song> Songs, string Error)
{
    public bool Success => Error.Length == 0;
    public bool HasSongs => Songs.Count > 0;
}

/// <summary>The catalogue's entries for one of the game's songs, by country.</summary>
/// <param name="IsWhole">Whether every country has answered.</param>
public sealed record SongSearcher_SongInAllStorefrontsForGameSong(
    SongTemplate SongTemplate, IReadOnlyDictionary<string, IReadOnlyList<Song>> SongByStorefronts, bool IsWhole);

/// <summary>Finds the game's songs in the music service's catalogue, by their ISRC (the recording's international number).</summary>
public sealed class MusicKitSongSearcher(IMusicKitAPI musicKitApi, SongConfig songConfig)
{
    public IEnumerator SearchByISRCCoroutine(string isrc, string storefrontId, Action<SongSearcher_SearchResults> onComplete)
    {
        if (string.IsNullOrEmpty(isrc))
        {
            onComplete(new([], "Blank ISRC"));
            yield break;
        }
        MusicKitRequestResult<Song>? result = null;
        yield return musicKitApi.GetSongByISRC(storefrontId, isrc, answer => result = answer);
        onComplete(result is { Success: true } ? new(result.Results, "") : new([], result?.Error ?? "Error getting song"));
    }

    /// <summary>Searches the catalogue of the player's own country.</summary>
    public IEnumerator SearchByISRCCoroutine(string isrc, Action<SongSearcher_SearchResults> onComplete)
    {
        MusicKitRequestResult<Storefront>? result = null;
        yield return musicKitApi.GetStorefront(answer => result = answer);
        if (result?.SingleResult?.id is { } own)
        {
            yield return SearchByISRCCoroutine(isrc, own, onComplete);
            yield break;
        }
        var error = result is not { Success: true } ? result?.Error ?? "getting storefront"
            : result.HasResults ? "Multiple storefronts in the results" : "No storefront in the results";
        onComplete(new([], error));
    }

    public IEnumerator SearchAllGameSongsInAllStorefronts(
        IReadOnlyList<Storefront>? storefronts, Action<IReadOnlyList<SongSearcher_SongInAllStorefrontsForGameSong>> onComplete,
        Action<float>? onProgress) => SearchGameSongsInAllStorefronts(songConfig.Songs, storefronts, onComplete, onProgress);

    /// <param name="storefronts">The countries to search. Null for all.</param>
    /// <param name="onComplete">Receives all songs that have an ISRC, also those that weren't found.</param>
    /// <param name="onProgress">Receives the progress, from 0 to 1.</param>
    public IEnumerator SearchGameSongsInAllStorefronts(IReadOnlyList<SongTemplate> songTemplates, IReadOnlyList<Storefront>? storefronts,
        Action<IReadOnlyList<SongSearcher_SongInAllStorefrontsForGameSong>> onComplete, Action<float>? onProgress)
    {
        List<SongSearcher_SongInAllStorefrontsForGameSong> found = [];
        if (storefronts == null)
        {
            onProgress?.Invoke(0);
            yield return musicKitApi.GetStorefronts(
                answer => storefronts = answer is { Success: true, HasResults: true } ? answer.Results : null);
            if (storefronts == null)
            {
                onComplete(found);
                yield break;
            }
        }

        var done = 0;
        var total = songTemplates.Count * storefronts.Count;
        foreach (var song in songTemplates)
        {
            if (string.IsNullOrEmpty(song.ISRC)) continue;

            OrderedDictionary<string, IReadOnlyList<Song>> byStorefront = [];
            var isWhole = true;
            foreach (var storefront in storefronts)
            {
                yield return SearchByISRCCoroutine(song.ISRC, storefront.id!, results =>
                {
                    isWhole &= results.Success;
                    if (results.HasSongs) byStorefront[storefront.id!] = results.Songs;
                });
                onProgress?.Invoke((float)++done / total);
            }
            found.Add(new(song, byStorefront, isWhole));
        }

        onProgress?.Invoke(1);
        onComplete(found);
    }
}
