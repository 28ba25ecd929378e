using System.Collections;
using Kestrine.Game.Delivery.Queue;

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
/// Loads each song's cover once for all screens that show it, and unloads it when the last listener is removed. It also reports the
/// progress of the songs' audio downloads, and downloads the selected song's audio first.
/// </summary>
public sealed class SongAssetLoader(TesselAssetLoader tesselAssetLoader, AppAssetBundleQueue queue)
{
    readonly Dictionary<uint, SongArtworkLoader> songArtworkLoadDataBySongTemplateId = [];
    readonly Dictionary<uint, SongAudioLoader> songAudioLoadDataBySongTemplateId = [];
    TesselAssetObjectWrapper<Sprite>? unloadedSongArtworkSpriteWrapper;

    /// <summary>Loads the placeholder for covers that aren't loaded yet.</summary>
    public IEnumerator Initialise()
    {
        if (Config.GameConfig.SongSettings.SongNotLoadedSprite is not { } sprite) yield break;
        yield return tesselAssetLoader.LoadObjectAsyncCoroutine<Sprite>(sprite, result =>
        {
            // The previous session's placeholder is released, since it would keep its bundle open.
            unloadedSongArtworkSpriteWrapper?.Dispose();
            unloadedSongArtworkSpriteWrapper = result.Object;
        });
    }

    /// <summary>Loads the song's cover. The listener is called after every change until <see cref="StopCaringAboutSongArtwork"/>.</summary>
    public void RequestSongArtwork(SongTemplate? song, iSongArtworkLoadListener? listener, bool notifyImmediately = false)
    {
        if (song == null) return;
        if (!songArtworkLoadDataBySongTemplateId.TryGetValue(song.id, out var loader))
            songArtworkLoadDataBySongTemplateId[song.id] = loader =
                new(song, unloadedSongArtworkSpriteWrapper?.Object, tesselAssetLoader, queue);
        loader.LoadSongArtwork(listener, notifyImmediately);
    }

    public void StopCaringAboutSongArtwork(SongTemplate? song, iSongArtworkLoadListener listener)
    {
        if (song == null || !songArtworkLoadDataBySongTemplateId.TryGetValue(song.id, out var loader) || loader.Remove(listener)) return;
        songArtworkLoadDataBySongTemplateId.Remove(song.id);
        loader.Dispose();
    }

    /// <summary>
    /// Reports the download state of the song's audio to the listener, until <see cref="StopCaringAboutSongAudioDownload"/>.
    /// </summary>
    /// <param name="activateDownload">Whether to download the audio before all others, for the song that the player has selected.</param>
    /// <param name="notifyImmediately">
    /// If false, only the song's first listener is called at once, and further ones at the next change.
    /// </param>
    public void RequestSongAudioDownloadUpdates(
        SongTemplate? song, iSongAudioDownloadListener? listener, bool activateDownload, bool notifyImmediately = true)
    {
        if (listener == null && activateDownload) FetchSongAudio(song);
        if (song == null || listener == null) return;
        if (!songAudioLoadDataBySongTemplateId.TryGetValue(song.id, out var loader))
            songAudioLoadDataBySongTemplateId[song.id] = loader = new(song, queue);
        loader.UpdateForSongAudioDownload(listener, activateDownload, notifyImmediately);
    }

    /// <summary>Downloads the song's audio before other bundles, if it isn't on the device yet. No listener is needed.</summary>
    public void FetchSongAudio(SongTemplate? song)
    {
        if (song != null) (songAudioLoadDataBySongTemplateId.GetValueOrDefault(song.id) ?? new(song, queue)).TryDownload();
    }

    /// <summary>Reports the download state of the song's audio to one listener.</summary>
    public void NotifyCurrentSongAudioDownloadUpdate(SongTemplate? song, iSongAudioDownloadListener listener)
    {
        if (song != null) new SongAudioLoader(song, queue).Notify(listener);
    }

    public void StopCaringAboutSongAudioDownload(SongTemplate? song, iSongAudioDownloadListener listener)
    {
        if (song == null || !songAudioLoadDataBySongTemplateId.TryGetValue(song.id, out var loader) || loader.Remove(listener)) return;
        songAudioLoadDataBySongTemplateId.Remove(song.id);
        loader.Dispose();
    }

    public bool HasDownloadedAudioForSong(SongTemplate? song) => song != null && AreAllAudioBundlesOnDevice(song);

    public static bool AnyAudioAssetsBroken(SongTemplate? song) => song?.audioAsset == null;

    /// <summary>Whether the song's audio is on the device. True for null, and false for a song that has no audio.</summary>
    public bool AreAllAudioBundlesOnDevice(SongTemplate? song) =>
        song == null || song.audioAsset is { } audio && (audio.bundle == null || queue.IsAssetBundleOnDevice(audio.bundle));
}

/// <summary>Reports the download state of one song's audio to its listeners. The queue does the download.</summary>
sealed class SongAudioLoader(SongTemplate song, AppAssetBundleQueue queue) : iAppAssetBundleQueueListener, IDisposable
{
    readonly List<iSongAudioDownloadListener> loadNotifiers = [];

    VantorAssetBundle? Bundle => song.audioAsset?.bundle;

    public void UpdateForSongAudioDownload(iSongAudioDownloadListener listener, bool activateDownload, bool notifyImmediately)
    {
        var isFirst = loadNotifiers.Count == 0;
        if (isFirst) queue.ListenForAssetBundleUpdates(Bundle, this, false);
        if (!loadNotifiers.Contains(listener)) loadNotifiers.Add(listener);
        if (activateDownload && TryDownload()) return;
        if (isFirst || notifyImmediately) Notify(listener);
    }

    /// <summary>Queues the audio's download. Returns false if there is nothing to download.</summary>
    public bool TryDownload()
    {
        if (Bundle is not { } bundle || queue.IsAssetBundleOnDevice(bundle)) return false;
        Logger.LogCh("SongAssets", "SongAudioLoadState::StartLoad", song.idLabel, "audio in bundle that needs downloading");
        queue.DownloadAndListenForSelectedSongDownload(bundle);
        // Listeners are called here, since the queue reports nothing before the download begins.
        NotifyAll();
        return true;
    }

    public void AppAssetBundleQueueBundleDownloadUpdated(AppAssetBundleDownloadData data) => NotifyAll();

    void NotifyAll()
    {
        foreach (var listener in loadNotifiers.ToArray()) Notify(listener);
    }

    public void Notify(iSongAudioDownloadListener listener)
    {
        if (SongAssetLoader.AnyAudioAssetsBroken(song))
        {
            listener.SongAudioLoadUpdate(SongAudioLoadState.Unknown, new(song, 1));
            return;
        }
        if (Bundle == null)
        {
            listener.SongAudioLoadUpdate(SongAudioLoadState.AudioAvailable, new(song, 1));
            return;
        }

        var data = queue.GetDownloadDataForAssetBundle(Bundle);
        var (state, progress) = data.State switch
        {
            AppAssetBundleDownloadState.DownloadComplete => (SongAudioLoadState.AudioAvailable, 1),
            AppAssetBundleDownloadState.Downloading => (SongAudioLoadState.Downloading, data.Progress),
            AppAssetBundleDownloadState.QueuedForDownload => (SongAudioLoadState.InDownloadQueue, 0),
            _ => (SongAudioLoadState.NotDownloading, 1),
        };

        listener.SongAudioLoadUpdate(state, new(song, progress));
    }

    /// <summary>Removes a listener. Returns true if others are left.</summary>
    public bool Remove(iSongAudioDownloadListener listener)
    {
        loadNotifiers.Remove(listener);
        return loadNotifiers.Count > 0;
    }

    public void Dispose() => queue.StopListeningForAssetBundleUpdates(Bundle, this);
}

/// <summary>Loads one song's cover for all listeners.</summary>
sealed class SongArtworkLoader : iVantorAssetLoadProgressListener, IDisposable
{
    readonly List<iSongArtworkLoadListener> loadNotifiers = [];
    readonly SongTemplate songTemplate;
    readonly Sprite? defaultSprite;
    readonly VantorAssetLoader<Sprite>? loader;
    SongArtworkLoadData loadData;
    SongArtworkLoadState loadState;
    bool hasStarted;

    public SongArtworkLoader(
        SongTemplate songTemplate, Sprite? defaultSprite, TesselAssetLoader tesselAssetLoader, AppAssetBundleQueue queue)
    {
        this.songTemplate = songTemplate;
        this.defaultSprite = defaultSprite;
        loadData = new(songTemplate, defaultSprite, 1);
        if (songTemplate.CoverArtAsset != null && songTemplate.GetCover() is { } cover) loader = new(tesselAssetLoader, queue, cover);
    }

    public void LoadSongArtwork(iSongArtworkLoadListener? listener, bool notifyImmediately)
    {
        if (listener != null) loadNotifiers.Add(listener);
        if (notifyImmediately || hasStarted || loader == null) listener?.SongArtworkLoadUpdate(loadState, loadData);
        if (hasStarted) return;
        hasStarted = true;
        loader?.Load(this, AssetLoadingPriority.ARTWORK_FOR_SHOWING_DOWNLOAD_PRIORITY, false);
    }

    public void AssetBundleLoadUpdate(VantorAssetLoadState state, VantorAssetLoadProgressData data)
    {
        loadState = state switch
        {
            VantorAssetLoadState.InDownloadQueue => SongArtworkLoadState.InDownloadQueue,
            VantorAssetLoadState.Downloading => SongArtworkLoadState.Downloading,
            VantorAssetLoadState.LoadingObject => SongArtworkLoadState.LoadingArtwork,
            VantorAssetLoadState.ObjectLoaded => SongArtworkLoadState.ArtworkLoaded,
            _ => SongArtworkLoadState.Unknown,
        };
        loadData = new(songTemplate, data.LoadedObject is Sprite loaded ? loaded : defaultSprite, data.Progress);
        foreach (var listener in loadNotifiers.ToArray()) listener.SongArtworkLoadUpdate(loadState, loadData);
    }

    /// <summary>Removes a listener. Returns true if others are left.</summary>
    public bool Remove(iSongArtworkLoadListener listener)
    {
        loadNotifiers.Remove(listener);
        return loadNotifiers.Count > 0;
    }

    public void Dispose() => loader?.Dispose();
}
