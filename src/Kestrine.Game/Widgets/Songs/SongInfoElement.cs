using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>A song on a card: its cover, names, difficulty and genre, and what is coloured like it. Every part can be left out.</summary>
public sealed class SongInfoElement : UIElement, iSongArtworkLoadListener
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SongAssetLoader songAssetLoader = null!;

    [Authored] Image? SongArtwork = null;
    [Authored] TamberText? ArtistName = null;
    [Authored] TamberText? SongName = null;
    [Authored] SongDifficultyElement? Difficulty = null;
    [Authored] SongTagElement? songTagElement = null;
    [Authored] GradientCore[] gradientCores = [];
    [Authored] GradientExtension[] gradientExtensions = [];
    [Authored] Graphic[] baseColorTintables = [];
    [Authored] Graphic[] darkColorTintables = [];
    [Authored] Graphic[] fxColorTintables = [];
    [Authored] SceneObject[] deluxeSongElements = [];

    public SongTemplate? DrawnSong { get; private set; }

    public void Setup(BeatmapTemplate beatmap) => Setup(beatmap.Song, beatmap.BeatmapVariantReference);

    public void Setup(SongTemplate? song, BeatmapVariant? variant)
    {
        ShowArtwork(song);
        if (ArtistName && song?.SongArtistLoc is { } artist) ArtistName.SetLoc(artist);
        if (SongName && song?.SongTitleLoc is { } title) SongName.SetLoc(title);
        if (Difficulty) Difficulty.Setup(variant?.Difficulty);
        var genre = song?.GenreTags.Select(tag => tag.GetGenreTemplate(gameConfig)).FirstOrDefault(row => row is { showInSongCollectionList: true });
        if (songTagElement && genre != null) songTagElement.Setup(genre);
        foreach (var part in deluxeSongElements) part.Active = variant?.BeatmapType == BeatmapVariantType.Promode;
        ShowColours(song);
    }

    void ShowArtwork(SongTemplate? song)
    {
        var previous = DrawnSong;
        DrawnSong = song;
        if (!SongArtwork) return;
        SongArtwork.Enabled = false;
        songAssetLoader.RequestSongArtwork(song, this);
        songAssetLoader.StopCaringAboutSongArtwork(previous, this);
    }

    public void SongArtworkLoadUpdate(SongArtworkLoadState loadState, SongArtworkLoadData loadData)
    {
        if (!SongArtwork || loadData.SongTemplate != DrawnSong || loadData.Artwork is not { } sprite) return;
        SongArtwork.Sprite = sprite;
        SongArtwork.Enabled = true;
    }

    protected override void OnDestroyed() => songAssetLoader.StopCaringAboutSongArtwork(DrawnSong, this);

    void ShowColours(SongTemplate? song)
    {
        var gradient = song.GetColorGradient();
        foreach (var core in gradientCores) core.Gradient = gradient;
        Color top = gradient.Evaluate(0), bottom = gradient.Evaluate(1);
        foreach (var extension in gradientExtensions) extension.SetColours(top, top, bottom, bottom);
        foreach (var graphic in baseColorTintables) graphic.Color = song.GetBaseColor();
        foreach (var graphic in darkColorTintables) graphic.Color = song.GetDarkColor();
        foreach (var graphic in fxColorTintables) graphic.Color = song.GetVFXColor();
    }
}
