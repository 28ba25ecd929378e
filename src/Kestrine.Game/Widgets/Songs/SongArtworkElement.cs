namespace Kestrine.Game.Widgets.Songs;

/// <summary>Shows a song's cover on a screen.</summary>
public sealed class SongArtworkElement : UIElement
{
    [Authored] Image? artworkImage = null;

    SongCover? cover;
    /// <summary>
    /// The song that was set before this element was injected. Screens may do that, since they are injected before their parts.
    /// </summary>
    (SongTemplate? Song, Action? OnLoaded) early;

    public Image? ArtworkImage => artworkImage;

    [Inject]
    void Listen(SongAssetLoader songAssetLoader)
    {
        cover = new(songAssetLoader, artworkImage);
        Object.Destroyed += _ => CleanupArtwork();
        if (early.Song != null) cover.Show(early.Song, early.OnLoaded);
    }

    /// <param name="onLoaded">Called once, perhaps within this call, and also when the song has no cover.</param>
    public void Setup(SongTemplate? song, Action? onLoaded = null)
    {
        if (cover == null) early = (song, onLoaded);
        else cover.Show(song, onLoaded);
    }

    /// <summary>Shows the cover again after <see cref="CleanupArtwork"/> has released it.</summary>
    public void ActivateImage() => cover?.ShowAgain();

    public void CleanupArtwork() => cover?.Dispose();
}
