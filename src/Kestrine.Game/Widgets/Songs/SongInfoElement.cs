using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>A song on a card: its cover, names, difficulty and genre, and what is coloured like it. Every part can be left out.</summary>
public sealed class SongInfoElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] SongArtworkElement? SongArtwork = null;
    /// <summary>In place of the other, where songs follow each other.</summary>
    [Authored] SmoothSwitchSongArtworkElement? SmoothSwitchSongArtwork = null;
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
    [Authored] SongTypeElementState? typeState = null;
    [Authored] SongDownloadProgressElement? downloadProgress = null;

    public SongTemplate? DrawnSong { get; private set; }

    public void Setup(BeatmapTemplate beatmap) => Setup(beatmap.Song, beatmap.BeatmapVariantReference);

    public void Setup(SongTemplate? song, BeatmapVariant? variant)
    {
        ShowArtwork(song);
        if (downloadProgress) downloadProgress.Setup(song, variant);
        // A row that showed another song keeps nothing of it.
        if (ArtistName) ArtistName.SetLoc(song?.SongArtistLoc);
        if (SongName) SongName.SetLoc(song?.SongTitleLoc);
        if (Difficulty) Difficulty.Setup(variant?.Difficulty);
        var genre = song?.GenreTags.Select(tag => tag.GetGenreTemplate(gameConfig))
            .FirstOrDefault(row => row is { showInSongCollectionList: true });
        if (songTagElement) songTagElement.Object.Active = genre != null;
        if (songTagElement && genre != null) songTagElement.Setup(genre);
        foreach (var part in deluxeSongElements) part.Active = variant?.BeatmapType == BeatmapVariantType.Promode;
        if (typeState && variant != null)
        {
            typeState.Setup();
            typeState[SongTypeElementState.State.IsRegular] = variant.BeatmapType == BeatmapVariantType.Regular;
            typeState[SongTypeElementState.State.IsDeluxe] = variant.BeatmapType == BeatmapVariantType.Promode;
        }
        ShowColours(song);
    }

    void ShowArtwork(SongTemplate? song)
    {
        DrawnSong = song;
        if (SmoothSwitchSongArtwork) SmoothSwitchSongArtwork.Setup(song);
        if (SongArtwork) SongArtwork.Setup(song);
    }

    /// <summary>The next set-up with this song shows its cover at once.</summary>
    public void PreloadImage(SongTemplate? song)
    {
        if (SmoothSwitchSongArtwork) SmoothSwitchSongArtwork.Preload(song);
    }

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
