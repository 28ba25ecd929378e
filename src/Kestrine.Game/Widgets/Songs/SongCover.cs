namespace Kestrine.Game.Widgets.Songs;

/// <summary>Shows songs' covers on an image. A cover that is loaded late, when another song is already set, is ignored.</summary>
public sealed class SongCover(SongAssetLoader songAssetLoader, Image? image) : iSongArtworkLoadListener, IDisposable
{
    Action? loaded;
    /// <summary>The song whose cover is in use. Null after <see cref="Dispose"/>.</summary>
    SongTemplate? requested;

    public SongTemplate? Song { get; private set; }

    /// <param name="onLoaded">
    /// Called when the cover is shown, or if the song has none. If the cover is loaded already, that happens within this call.
    /// </param>
    public void Show(SongTemplate? song, Action? onLoaded = null)
    {
        var previous = requested;
        Song = song;
        requested = song;
        loaded = onLoaded;
        if (image) image.Enabled = false;
        songAssetLoader.RequestSongArtwork(song, this);
        songAssetLoader.StopCaringAboutSongArtwork(previous, this);
    }

    /// <summary>Requests the cover again. A callback that hasn't been called yet is kept.</summary>
    public void ShowAgain() => Show(Song, loaded);

    public void SongArtworkLoadUpdate(SongArtworkLoadState loadState, SongArtworkLoadData loadData)
    {
        if (!image || loadData.SongTemplate.id != Song?.id) return;
        image.Sprite = loadData.Artwork;
        // The placeholder is only shown during a download. While the cover is loaded from the device, which is quick, the image is hidden.
        image.Enabled = loadData.Artwork != null && loadState != SongArtworkLoadState.LoadingArtwork;
        if (loadState == SongArtworkLoadState.LoadingArtwork) return;
        var callback = loaded;
        loaded = null;
        callback?.Invoke();
    }

    public void Dispose()
    {
        songAssetLoader.StopCaringAboutSongArtwork(requested, this);
        requested = null;
    }
}
