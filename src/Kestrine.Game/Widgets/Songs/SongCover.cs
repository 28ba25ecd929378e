namespace Kestrine.Game.Widgets.Songs;

/// <summary>Shows songs' covers on one image. An answer that comes too late, for an earlier song, changes nothing.</summary>
public sealed class SongCover(SongAssetLoader songAssetLoader, Image? image) : iSongArtworkLoadListener, IDisposable
{
    Action? loaded;
    /// <summary>None once it was given up.</summary>
    SongTemplate? requested;

    public SongTemplate? Song { get; private set; }

    /// <param name="onLoaded">Called within this call when somebody else shows the same cover, and also when the song has none.</param>
    public void Show(SongTemplate? song, Action? onLoaded = null)
    {
        var previous = requested;
        (Song, requested, loaded) = (song, song, onLoaded);
        if (image) image.Enabled = false;
        songAssetLoader.RequestSongArtwork(song, this);
        songAssetLoader.StopCaringAboutSongArtwork(previous, this);
    }

    /// <summary>Whoever still waits for the cover goes on waiting.</summary>
    public void ShowAgain() => Show(Song, loaded);

    public void SongArtworkLoadUpdate(SongArtworkLoadState loadState, SongArtworkLoadData loadData)
    {
        if (!image || loadData.SongTemplate.id != Song?.id) return;
        image.Sprite = loadData.Artwork;
        // The stand-in is for covers that take long.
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
