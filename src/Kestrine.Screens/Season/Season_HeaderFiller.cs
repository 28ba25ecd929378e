/*
 * Puts the configured header prefab into a container and fills it with a season's picture and
 * songs. Setup of the filler has its ShownAsset load the prefab, Show turns the template into a
 * Season_HeaderElement, and the load callback then hands that element the season, the options and
 * the click handler. Until a header exists, the filler's carousel methods do nothing, so work that
 * needs the carousel belongs in onLoaded.
 */
using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.UI.Images;
using Kestrine.Screens.SongCarousels;

namespace Kestrine.Screens.Season;

public sealed class SeasonHeaderElementState : TypedFlowMultiToggle<ShownAssetState>;

/// <summary>Determines which parts of the season's header are visible on a screen.</summary>
public sealed class Season_HeaderOptions : Component
{
    [Authored] bool showSongArtist = false, showSongTitle = false, seasonBoxButtonEnabled = false;

    public bool ShowSongArtist => showSongArtist;
    public bool ShowSongTitle => showSongTitle;
    public bool SeasonBoxButtonEnabled => seasonBoxButtonEnabled;
}

/// <summary>Loads the header that all seasons share, if the configuration has one, and shows the season's content in it.</summary>
public sealed class Season_HeaderFiller : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly SeasonSettingsTemplate seasonSettings = null!;
    [Inject] readonly VantorAssetAssetLoader assetLoader = null!;

    [Authored] UIRect? container = null;
    [Authored] Season_HeaderOptions? options = null;
    [Authored] SeasonHeaderElementState? states = null;
    [Authored] KestrineVantorAssetLoaderProgressElement? downloadProgressElement = null;

    ShownAsset<Template>? asset;
    Season_HeaderElement? header;

    public SongCarouselView? SongCarousel => header ? header.SongCarousel : null;

    /// <param name="onLoaded">Called when the header has been loaded. If it was loaded before, the callback is called at once.</param>
    public void Setup(LiveOpsSeasonTemplate season, Action? onSeasonBoxClicked = null, Action<Season_HeaderElement>? onLoaded = null)
    {
        if (!container) return;
        // Created on the first call and reused afterwards, so a later Setup with another season
        // goes through the same loader and header.
        asset ??= new(Object, assetLoader, states, Show, downloadProgressElement, AssetLoadingPriority.SEASON_THEME_PRIORITY);
        asset.Load(seasonSettings.sharedHeaderPrefab, () =>
        {
            // This relies on Show having set the header already. A configured prefab that yielded
            // no header is rejected; with no prefab configured, the callback just ends and
            // onLoaded isn't called.
            if (!header && seasonSettings.sharedHeaderPrefab != null) asset.Reject();
            if (!header) return;
            header.Setup(season, options, onSeasonBoxClicked);
            onLoaded?.Invoke(header);
        });
    }

    void Show(Template? template)
    {
        // The old header goes first, so the container never holds two. A null template leaves the
        // header null.
        if (header) header.Object.Destroy();
        header = template ? vantorFactory.InstantiateFromPrefab<Season_HeaderElement>(template.Original, container!.Object) : null;
        if (header) header.Rect.Fill();
    }

    public void CleanupLoadedAsset() => asset?.Release();

    public void ToggleSongCarouselAudio(bool previewActiveSong)
    {
        if (SongCarousel is { } carousel && carousel) carousel.PreviewActiveSongs = previewActiveSong;
    }

    public void PauseSongCarouselBehaviour(bool pause)
    {
        if (header) header.PauseSongCarouselBehaviour(pause);
    }
}

/// <summary>The header of a season, with a picture and a carousel of the season's songs.</summary>
public sealed class Season_HeaderElement : UIElement
{
    [Authored] SongCarouselView? songCarousel = null;
    [Authored] SceneObject? songTitle = null, songArtist = null;
    [Authored] UIButton? seasonBoxButton = null;
    [Authored] StreamableImageUI? streamableImage = null;
    [Authored] FlowMotion? loopingAnimation = null;

    /// <summary>
    /// The season last passed to Setup, kept to tell whether the carousel needs new songs.
    /// </summary>
    LiveOpsSeasonTemplate? shown;
    Action? onSeasonBoxClicked;

    public SongCarouselView? SongCarousel => songCarousel;

    [Inject]
    void Listen() => seasonBoxButton.TryAddListener(() => onSeasonBoxClicked?.Invoke());

    protected override void OnEnabled()
    {
        if (loopingAnimation) loopingAnimation.PlayFromStart();
    }

    public void Setup(LiveOpsSeasonTemplate season, Season_HeaderOptions? options, Action? onSeasonBoxClicked = null)
    {
        this.onSeasonBoxClicked = onSeasonBoxClicked;
        // Setting up the same season object again leaves the carousel untouched, while the picture
        // and the options below are applied on each call.
        if (songCarousel && season != shown && season.beatmaps.Length > 0) songCarousel.Setup(season.beatmaps);
        shown = season;
        if (streamableImage) streamableImage.Load(season.headerImage);
        // Without options the button can't be clicked, and the title and artist keep their current
        // visibility.
        if (seasonBoxButton) seasonBoxButton.Interactable = options && options.SeasonBoxButtonEnabled;
        if (!options) return;
        GameObjectUtils.SetActiveIfExists(songTitle, options.ShowSongTitle);
        GameObjectUtils.SetActiveIfExists(songArtist, options.ShowSongArtist);
    }

    public void PauseSongCarouselBehaviour(bool pause)
    {
        if (songCarousel) songCarousel.PauseBehaviour(pause);
    }
}
