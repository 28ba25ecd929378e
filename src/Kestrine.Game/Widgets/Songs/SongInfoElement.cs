using Kestrine.Game.Widgets.Music;
using Kestrine.Game.Widgets.Pictures;
using Quillon.UI.Flow;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>Shows a song on a card, with its cover, names, difficulty, genre and colours. The template can leave out every part.</summary>
public sealed class SongInfoElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject(Optional = true)] readonly DeluxeBeatmaps? deluxeBeatmaps = null;
    [Inject(Optional = true)] readonly UserBeatmaps? userBeatmaps = null;

    [Authored] SongArtworkElement? SongArtwork = null;
    /// <summary>Shows the cover, with a smooth change from one song to the next.</summary>
    [Authored] SmoothSwitchSongArtworkElement? SmoothSwitchSongArtwork = null;
    [Authored] DynamicContextImage? SongArtworkImage = null;
    [Authored] TamberText? ArtistName = null;
    [Authored] TamberText? SongName = null;
    /// <summary>A text about the song, set by the surrounding screen. Cleared for the next song.</summary>
    [Authored] TamberText? DescriptionLabel = null;
    [Authored] SongDifficultyElement? Difficulty = null;
    /// <summary>The song's first genre. <see cref="songTagElements"/> shows all of them.</summary>
    [Authored] SongTagElement? songTagElement = null;
    [Authored] SongTagElements? songTagElements = null;
    [Authored] GradientCore[] gradientCores = [];
    [Authored] GradientExtension[] gradientExtensions = [];
    [Authored] Graphic[] baseColorTintables = [];
    [Authored] Graphic[] darkColorTintables = [];
    [Authored] Graphic[] fxColorTintables = [];
    /// <summary>Graphics in the glow colour of the song's highest streak.</summary>
    [Authored] Graphic[] lastStreakGlowColorTintables = [];
    [Authored] SceneObject[] deluxeSongElements = [];
    /// <summary>Shown when the song has a deluxe version.</summary>
    [Authored] SceneObject[] deluxeHasFutureDeluxeVersion = [];
    /// <summary>Shown when the player already had the song, in another version.</summary>
    [Authored] SceneObject? newVersion = null;
    /// <summary>Shown when the player didn't have the song before, in any version.</summary>
    [Authored] SceneObject? newSong = null;
    /// <summary>Equalisers that move while this song plays.</summary>
    [Authored] AudioEqualizerElement[] audioEqualizerElements = [];
    [Authored] SongTypeElementState? typeState = null;
    [Authored] SongDownloadProgressElement? downloadProgress = null;

    public SongTemplate? DrawnSong { get; private set; }
    public SongDifficultyElement? DifficultyElement => Difficulty;
    public bool HasArtwork => SongArtwork || SmoothSwitchSongArtwork || SongArtworkImage;
    public Image? ArtworkImage =>
        SongArtworkImage ? SongArtworkImage.Image
        : SongArtwork ? SongArtwork.ArtworkImage
        : null;

    public void Setup(BeatmapTemplate beatmap, bool hideCoverArt = false)
    {
        Setup(beatmap.Song, beatmap.BeatmapVariantReference, hideCoverArt);
        if (newVersion) newVersion.Active = userBeatmaps?.IsNewVersion(beatmap) == true;
        if (newSong) newSong.Active = userBeatmaps?.IsNewVersion(beatmap) == false;
    }

    /// <param name="hideCoverArt">Leaves the cover as it is, for callers that show it in another way.</param>
    public void Setup(SongTemplate? song, BeatmapVariant? variant, bool hideCoverArt = false)
    {
        Setup(song, song?.GenreTags.Where(GenreTagsToShowPredicate) ?? [], hideCoverArt);
        if (downloadProgress) downloadProgress.Setup(song, variant);
        if (Difficulty) Difficulty.Setup(variant);
        if (DescriptionLabel) DescriptionLabel.ClearLoc();

        foreach (var part in deluxeSongElements) part.Active = variant?.BeatmapType == BeatmapVariantType.Promode;
        if (deluxeHasFutureDeluxeVersion.Length > 0)
        {
            var hasDeluxe = deluxeBeatmaps != null && deluxeBeatmaps.IsDeluxeFeatureUnlocked()
                && deluxeBeatmaps.GetDeluxeVersion(variant) != null;
            foreach (var part in deluxeHasFutureDeluxeVersion) part.Active = hasDeluxe;
        }

        if (typeState && variant != null)
        {
            typeState.Setup();
            typeState[SongTypeElementState.State.IsRegular] = variant.BeatmapType == BeatmapVariantType.Regular;
            typeState[SongTypeElementState.State.IsDeluxe] = variant.BeatmapType == BeatmapVariantType.Promode;
        }

        foreach (var equaliser in audioEqualizerElements) equaliser.Setup(song);
        ShowColours(song);
    }

    /// <summary>Shows only the song's cover and names, with genres of the caller's choice.</summary>
    public void Setup(SongTemplate? song, IEnumerable<SongTag> songTags, bool hideCoverArt = false)
    {
        DrawnSong = song;
        if (!hideCoverArt) ShowArtwork(song);
        // Set even if they are empty, so that no texts of the previous song are left.
        if (ArtistName) ArtistName.SetLoc(song?.SongArtistLoc);
        if (SongName) SongName.SetLoc(song?.SongTitleLoc);
        ShowGenres(songTags);
    }

    bool GenreTagsToShowPredicate(SongTag tag) => tag.GetGenreTemplate(gameConfig) is { showInSongCollectionList: true };

    void ShowGenres(IEnumerable<SongTag> songTags)
    {
        if (!songTagElement && !songTagElements) return;
        SongGenreTemplate[] genres = [.. songTags.Select(tag => tag.GetGenreTemplate(gameConfig)).OfType<SongGenreTemplate>()];
        if (songTagElement) songTagElement.Object.Active = genres.Length > 0;
        if (songTagElement && genres.Length > 0) songTagElement.Setup(genres[0]);
        if (songTagElements) songTagElements.Setup(genres);
    }

    void ShowArtwork(SongTemplate? song)
    {
        if (SmoothSwitchSongArtwork) SmoothSwitchSongArtwork.Setup(song);
        if (SongArtwork) SongArtwork.Setup(song);
        if (SongArtworkImage) SongArtworkImage.SetImage(song);
    }

    /// <summary>Releases the cover.</summary>
    public void Cleanup()
    {
        if (SongArtwork) SongArtwork.CleanupArtwork();
    }

    /// <summary>Loads the cover of a song, so that the next set-up with this song shows it at once.</summary>
    public void PreloadImage(SongTemplate? song)
    {
        if (SmoothSwitchSongArtwork) SmoothSwitchSongArtwork.Preload(song);
        else Logger.WarnCh("UI", "SongInfoElement cannot preload image without a SmoothSwitchSongArtwork");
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
        if (song.GetLastStreakConfig() is not { } streak) return;
        foreach (var graphic in lastStreakGlowColorTintables)
            graphic.Color = GradientStringExtensions.GetColorFromHexString(streak.GlowColor);
    }
}
