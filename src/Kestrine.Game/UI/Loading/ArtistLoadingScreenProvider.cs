namespace Kestrine.Game.UI.Loading;

/// <summary>Has a screen of its own for songs whose artist has pictures for it.</summary>
public sealed class ArtistLoadingScreenProvider : LoadingScreenProvider
{
    [Inject] readonly AppContextFeatureFlags flags = null!;
    [Inject] readonly TesselAssetLoader assetLoader = null!;
    [Inject] readonly ConfigHandle<GameConfig> gameConfigHandle = null!;

    public override int Priority => 1;

    public override bool CanShowLoadingScreenForType(LoadingScreenType type) =>
        type == LoadingScreenType.RhythmGame && flags.FeatureFlags.ArtistLoadingScreenEnabled && GetTemplate(type) is not null;

    public override bool ShouldShowLoadingScreen(LoadingScreenType type, LoadingScreenDataProvider data) =>
        CanShowLoadingScreenForType(type) && data.Song?.artist is { } artist
            && (artist.albumArtSuitableForLoadingScreen || GetPromoImage(artist, assetLoader) is not null);

    protected override VantorAsset? GetTemplate(LoadingScreenType type) => gameConfigHandle.Data.UIConfig.LoadingScreens?.ArtistRhythmGame;

    /// <summary>The picture that the screen shows instead of the song's cover.</summary>
    public static SongArtistPromoImageTemplate? GetPromoImageForLoadingScreen(
        SongTemplate? song, FeatureFlags? featureFlags, TesselAssetLoader assetLoader) =>
        featureFlags is { ArtistLoadingScreenEnabled: true, ArtistPromoArtEnabled: true } && song?.artist is { } artist
            ? GetPromoImage(artist, assetLoader) : null;

    /// <summary>A loading screen is no time to begin a download.</summary>
    static SongArtistPromoImageTemplate? GetPromoImage(SongArtistTemplate artist, TesselAssetLoader assetLoader) =>
        Array.Find(artist.promoImages, promo => promo is { image: { } image, suitableForLoadingScreen: true }
            && (image.bundle is not { } bundle || assetLoader.AssetBundleManager.HasAssetBundleBeenDownloaded(bundle, true)));
}
