using System.Collections;

namespace Kestrine.Game.Delivery;

public enum SongArtworkLoadState { Unknown, InDownloadQueue, Downloading, LoadingArtwork, ArtworkLoaded }

public readonly record struct SongArtworkLoadData(SongTemplate SongTemplate, Sprite? Artwork, float Progress);

public interface iSongArtworkLoadListener
{
    void SongArtworkLoadUpdate(SongArtworkLoadState loadState, SongArtworkLoadData loadData);
}

public enum SongAudioLoadState { Unknown, NotDownloading, InDownloadQueue, Downloading, AudioAvailable }

public readonly record struct SongAudioLoadData(SongTemplate SongTemplate, float Progress);

public interface iSongAudioDownloadListener
{
    void SongAudioLoadUpdate(SongAudioLoadState loadState, SongAudioLoadData loadData);
}

/// <summary>
/// Loads each song's cover once for all screens that show it, and lets go of it with the last of them. It also knows whose audio is there.
/// </summary>
public sealed class SongAssetLoader(TesselAssetLoader tesselAssetLoader, GameConfig gameConfig)
{
    readonly Dictionary<uint, SongArtworkLoader> songArtworkLoadDataBySongTemplateId = [];
    TesselAssetObjectWrapper<Sprite>? unloadedSongArtworkSpriteWrapper;

    /// <summary>Loads the picture that stands for covers which aren't there yet.</summary>
    public IEnumerator Initialise()
    {
        if (gameConfig.SongSettings.SongNotLoadedSprite is { } sprite)
            yield return tesselAssetLoader.LoadObjectAsyncCoroutine<Sprite>(
                sprite, result => unloadedSongArtworkSpriteWrapper = result.Object);
    }

    /// <summary>The listener hears of every change until it stops caring.</summary>
    public void RequestSongArtwork(SongTemplate? song, iSongArtworkLoadListener listener, bool notifyImmediately = false)
    {
        if (song == null) return;
        if (!songArtworkLoadDataBySongTemplateId.TryGetValue(song.id, out var loader))
            songArtworkLoadDataBySongTemplateId[song.id] = loader = new(song, unloadedSongArtworkSpriteWrapper?.Object);
        loader.LoadSongArtwork(listener, notifyImmediately, tesselAssetLoader, gameConfig);
    }

    public void StopCaringAboutSongArtwork(SongTemplate? song, iSongArtworkLoadListener listener)
    {
        if (song == null || !songArtworkLoadDataBySongTemplateId.TryGetValue(song.id, out var loader) || loader.Remove(listener)) return;
        songArtworkLoadDataBySongTemplateId.Remove(song.id);
        loader.Dispose();
    }

    /// <summary>
    /// All audio comes with the game, so there is nothing to wait for: the listener hears at once whether the song has any.
    /// </summary>
    public void RequestSongAudioDownloadUpdates(SongTemplate? song, iSongAudioDownloadListener listener)
    {
        if (song == null) return;
        listener.SongAudioLoadUpdate(
            HasDownloadedAudioForSong(song) ? SongAudioLoadState.AudioAvailable : SongAudioLoadState.Unknown, new(song, 1));
    }

    public static bool HasDownloadedAudioForSong(SongTemplate? song) => song?.audioAsset != null;
}

/// <summary>One song's cover, for everybody who shows it.</summary>
sealed class SongArtworkLoader(SongTemplate songTemplate, Sprite? defaultSprite) : IDisposable
{
    readonly List<iSongArtworkLoadListener> loadNotifiers = [];
    TesselAssetObjectWrapper<Sprite>? loadedArtworkWrapper;
    SongArtworkLoadState loadState;
    bool hasStarted, isDisposed;

    public void LoadSongArtwork(
        iSongArtworkLoadListener listener, bool notifyImmediately, TesselAssetLoader tesselAssetLoader, GameConfig gameConfig)
    {
        loadNotifiers.Add(listener);
        if (notifyImmediately || hasStarted) Notify(listener);
        if (hasStarted) return;
        hasStarted = true;
        // Some songs may be played, but their covers not shown.
        var cover = songTemplate.banGroup is { hideCoverArt: true }
            ? gameConfig.SongDisableSettings?.disabledCoverArt : songTemplate.CoverArtAsset;
        if (cover == null)
        {
            Tell(SongArtworkLoadState.Unknown);
            return;
        }
        Tell(SongArtworkLoadState.LoadingArtwork);
        tesselAssetLoader.LoadObjectAsync<Sprite>(cover, result =>
        {
            loadedArtworkWrapper = result.Object;
            // All have stopped caring meanwhile.
            if (isDisposed) loadedArtworkWrapper?.Dispose();
            else Tell(result.IsError ? SongArtworkLoadState.Unknown : SongArtworkLoadState.ArtworkLoaded);
        });
    }

    /// <summary>True while others care.</summary>
    public bool Remove(iSongArtworkLoadListener listener)
    {
        loadNotifiers.Remove(listener);
        return loadNotifiers.Count > 0;
    }

    void Tell(SongArtworkLoadState now)
    {
        loadState = now;
        foreach (var listener in loadNotifiers.ToArray()) Notify(listener);
    }

    void Notify(iSongArtworkLoadListener listener) =>
        listener.SongArtworkLoadUpdate(
            loadState, new(songTemplate, loadedArtworkWrapper != null ? loadedArtworkWrapper.Object : defaultSprite, 1));

    public void Dispose()
    {
        isDisposed = true;
        loadedArtworkWrapper?.Dispose();
    }
}
