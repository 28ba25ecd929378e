/*
 * Brings the game's playlist at the music service up to date with the player's liked songs, and
 * looks for songs to offer as a reward. SyncLikedSongsCoroutine runs the steps in order: sign in,
 * get the storefront, list the playlists, find or create the game's playlist, add songs, scan for
 * rewards. The API answers through callbacks that fill local variables, which are checked once the
 * yield returns. An error before the playlist is known ends the run, while a song that can't be
 * added only marks the playlist as incomplete. Songs are added but not removed, so one that is no
 * longer liked stays in the playlist.
 */
using System.Collections;
using System.Net;
using static Kestrine.Screens.MusicKit.MusicKitController.SyncLikedSongsProgressType;
using static Kestrine.Screens.MusicKit.MusicKitController.SyncLikedSongsResultType;

namespace Kestrine.Screens.MusicKit;

public sealed partial class MusicKitController
{
    public enum SyncLikedSongsProgressType
    {
        SigningIn,
        GettingStorefront,
        GettingUserPlaylists,
        GetPlaylistContents,
        CreatingPlaylist,
        AddingSongsToPlaylist,
        ScanningLibraryForReward,
    }

    /// <summary>
    /// Each error belongs to a step that ends the sync early. Songs that couldn't be added, or a
    /// reward scan that ran out of time, still give Success.
    /// </summary>
    public enum SyncLikedSongsResultType { ErrorSigningIn, ErrorGettingStorefront, ErrorGettingPlaylists, ErrorCreatingPlaylist, Success }

    /// <param name="Progress">Progress within this step, from 0 to 1.</param>
    public readonly record struct SyncLikedSongsProgress(SyncLikedSongsProgressType ProgressType, float Progress = 0);

    /// <param name="LumoraPlaylist">The game's own playlist.</param>
    /// <param name="SignupRewards">Songs that the player has at the service but not in the game. Null if they weren't searched for.</param>
    public readonly record struct SyncLikedSongsResult(
        SyncLikedSongsResultType Result, Playlist? LumoraPlaylist = null, IReadOnlyList<BeatmapTemplate>? SignupRewards = null);

    public readonly record struct LikedSongToAddToPlaylist(SongTemplate SongTemplate, string AppleMusicSongId);

    public void SyncLikedSongs(Action<SyncLikedSongsResult>? onComplete, Action<SyncLikedSongsProgress>? onProgress) =>
        coroutineRunner.StartCoroutine(SyncLikedSongsCoroutine(onComplete, onProgress));

    public IEnumerator SyncLikedSongsCoroutine(Action<SyncLikedSongsResult>? onComplete, Action<SyncLikedSongsProgress>? onProgress)
    {
        // The first progress report comes only after the coroutine has been resumed from here.
        yield return null;
        Report(SigningIn);
        MusicKitResult? signedIn = null;
        yield return musicKitApi.SignInCoroutine(result => signedIn = result);
        // The result is still null if the callback was never called, and that counts as a failed
        // sign-in too.
        if (signedIn is not { Success: true })
        {
            End(ErrorSigningIn);
            yield break;
        }

        Report(GettingStorefront);
        Storefront? storefront = null;
        yield return musicKitApi.GetStorefront(result => storefront = result.SingleResult);
        if (storefront == null)
        {
            End(ErrorGettingStorefront);
            yield break;
        }

        Report(GettingUserPlaylists);
        IReadOnlyList<Playlist>? library = null;
        yield return musicKitApi.GetPlaylists(result => library = result.Success ? result.Results : null);
        // A failed listing stops the sync here, before any playlist has been created or changed.
        // An empty list isn't a failure.
        if (library == null)
        {
            End(ErrorGettingPlaylists);
            yield break;
        }

        Playlist? playlist = null;
        if (userMusicKit.HasSetAppleMusicPlaylist)
        {
            var isUnknown = false;
            yield return FindPlaylist((found, failed) =>
            {
                playlist = found;
                isUnknown = failed;
            });
            if (isUnknown)
            {
                End(ErrorGettingPlaylists);
                yield break;
            }
        }
        // Null here means that no playlist was saved, or that the saved one is gone or read-only.
        // A failed lookup has already ended the sync above.
        if (playlist == null)
        {
            Report(CreatingPlaylist);
            yield return CreateGamePlaylist(created => playlist = created);
            if (playlist == null)
            {
                End(ErrorCreatingPlaylist);
                yield break;
            }
        }

        Report(AddingSongsToPlaylist);
        // Turns false as soon as one song fails. The remaining songs are still tried, and the flag
        // ends up in SetLikedSongs below.
        var isWhole = true;
        yield return AddSongs(playlist, storefront, share => Report(AddingSongsToPlaylist, share), () => isWhole = false);

        List<BeatmapTemplate>? rewards = null;
        if (!userMusicKit.HasReceivedSyncReward)
        {
            Report(ScanningLibraryForReward);
            // From here on the result holds a list, which may be empty. It stays null only if the
            // player already has the reward.
            rewards = [];
            yield return FindRewards(library, playlist, rewards);
        }
        // An early error skips this, so the sync then leaves both flags as they were. If one of
        // five songs fails, unsynced becomes true. Songs that the storefront doesn't offer were
        // never tried, so they don't count.
        musicKitStatus.SetLikedSongs(unseen: false, unsynced: !isWhole);
        onComplete?.Invoke(new(Success, playlist, rewards));

        void Report(SyncLikedSongsProgressType step, float share = 0) => onProgress?.Invoke(new(step, share));
        void End(SyncLikedSongsResultType result) => onComplete?.Invoke(new(result));
    }

    // The game's playlist

    /// <param name="callback">Receives null and false if the player has deleted the playlist, null and true if the request failed.</param>
    IEnumerator FindPlaylist(Action<Playlist?, bool> callback)
    {
        MusicKitRequestResult<Playlist>? result = null;
        yield return musicKitApi.GetPlaylist(userMusicKit.AppleMusicPlaylistId, answer => result = answer);

        // Creating a second playlist, only because this request failed, would be worse than not syncing today.
        if (result is not { Success: true } && result?.Status is not ((int)HttpStatusCode.NotFound or (int)HttpStatusCode.Gone))
        {
            callback(null, true);
            yield break;
        }

        // Only an explicit false rejects the playlist. If the attributes or canEdit are missing,
        // it is taken as editable.
        if (result.SingleResult is { } found && found.attributes?.canEdit != false)
        {
            callback(found, false);
            yield break;
        }

        log.Write("Profile had a playlist ID saved but it was deleted, or can't be edited any more, so wiping.");
        SavePlaylistId("");
        callback(null, false);
    }

    /// <summary>
    /// Without an id in the answer the callback isn't called. The caller's playlist then stays
    /// null, which it reports as ErrorCreatingPlaylist.
    /// </summary>
    IEnumerator CreateGamePlaylist(Action<Playlist> callback)
    {
        Playlist? playlist = null;
        var name = Lang.Tran("apple-music-playlist-name", "Kestrine Loved Songs");
        var description = Lang.Tran("apple-music-playlist-description", "The songs that you love in Kestrine.");
        yield return musicKitApi.CreatePlaylist(name, description, result => playlist = result.SingleResult);
        if (playlist?.id is not { Length: > 0 } id) yield break;
        log.Write("Playlist created with ID: " + id);
        // Saved before the next request, so that a sync that is cut short there finds this
        // playlist next time and doesn't create a second one.
        SavePlaylistId(id);
        // Reads the playlist back, because AddSongs goes through its Tracks. If that gives
        // nothing, the answer to the creation is used.
        yield return musicKitApi.GetPlaylist(id, result => playlist = result.SingleResult ?? playlist);
        callback(playlist);
    }

    void SavePlaylistId(string id) => morvicClient.Execute(new SetAppleMusicPlaylistId_MorvicAudit(gameConfig.Root) { playlistId = id });

    // The playlist's songs

    /// <summary>Returns the liked songs that the storefront offers, by ISRC, in the order in which they were liked.</summary>
    public OrderedDictionary<string, LikedSongToAddToPlaylist> GetLikedSongsToAddByISRC(Storefront storefront)
    {
        OrderedDictionary<string, LikedSongToAddToPlaylist> songs = [];
        foreach (var beatmap in userLikedBeatmaps.GetLikedBeatmaps())
        {
            if (beatmap?.Song is not { MusicKitData.storefrontData: { } offers } song || string.IsNullOrEmpty(song.ISRC)) continue;
            var offer = offers.FirstOrDefault(offer => offer.storefronts.Any(other => other?.idLabel == storefront.id));
            // TryAdd keeps the first song if two liked beatmaps share an ISRC, so the song is
            // added only once.
            if (offer != null) songs.TryAdd(song.ISRC, new(song, offer.musicKitSongId));
        }
        return songs;
    }

    IEnumerator AddSongs(Playlist playlist, Storefront storefront, Action<float> report, Action onFailure)
    {
        var missing = GetLikedSongsToAddByISRC(storefront);

        // The playlist may hold the same song with another ISRC, or from another country.
        var idsOf = missing.Values.ToDictionary(static liked => liked.SongTemplate.ISRC, static liked =>
            liked.SongTemplate.MusicKitData!.storefrontData.Select(static offer => offer.musicKitSongId).ToHashSet());
        foreach (var track in playlist.Tracks.OfType<Track>())
        {
            // A matching ISRC settles the track at once. Otherwise its catalog id decides: if a
            // liked song with ISRC A has the ids 10 and 20, a track with ISRC B and id 20 still
            // removes A from the missing songs.
            if (missing.Remove(track.ISRC) || track.CatalogId == "") continue;
            // ToArray finishes the search before the first removal, since the keys can't be
            // changed while they are being enumerated.
            foreach (var isrc in missing.Keys.Where(isrc => idsOf[isrc].Contains(track.CatalogId)).ToArray()) missing.Remove(isrc);
        }

        log.Write($"Ready to add {missing.Count} songs");
        foreach (var (i, (_, liked)) in missing.Index())
        {
            // Reports the share before each song, so four songs give 0, 0.25, 0.5 and 0.75, but
            // not 1. With no songs the loop doesn't run, and nothing is divided by zero.
            report((float)i / missing.Count);
            yield return musicKitApi.AddTrackToPlaylist(liked.AppleMusicSongId, playlist.id!, result =>
            {
                log.Write($"Song {liked.SongTemplate.idLabel} add success: {result.Success}");
                if (!result.Success) onFailure();
            });
        }
    }

    // Songs that the player has at the service but not in the game

    IEnumerator FindRewards(IReadOnlyList<Playlist> library, Playlist own, List<BeatmapTemplate> rewards)
    {
        Dictionary<string, BeatmapTemplate> unowned = [];
        // Leaves out songs without an ISRC, which couldn't be matched to a track. If several
        // beatmaps share one, the first is kept.
        foreach (var beatmap in campaignSongs.AllBeatmapsInUserCampaign)
            if (beatmap?.Song?.ISRC is { Length: > 0 } isrc && !userBeatmaps.IsOwned(beatmap)) unowned.TryAdd(isrc, beatmap);

        var settings = gameConfig.AppleMusicSettings;
        var start = Time.UtcNow;
        foreach (var playlist in library)
        {
            if (rewards.Count >= settings.NumberOfSongRewards) yield break;
            // The game's playlist is filled by this sync, so its tracks say nothing about what the
            // player collected on their own.
            if (playlist.id == own.id) continue;

            yield return musicKitApi.GetPlaylist(playlist.id!, result =>
            {
                foreach (var track in result.SingleResult?.Tracks.OfType<Track>() ?? [])
                    if (rewards.Count < settings.NumberOfSongRewards && unowned.Remove(track.ISRC, out var match)) rewards.Add(match);
            });

            // Checked only between playlists, so a running request isn't cut off and at least one
            // playlist is read however short the limit is. Matches found so far are kept.
            if (Time.UtcNow - start < settings.MaxTimeForPlaylistRewardScan) continue;
            log.Write("Timed out matching beatmap from apple music playlists");
            yield break;
        }
    }
}
