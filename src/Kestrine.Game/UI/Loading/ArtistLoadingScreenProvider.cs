namespace Kestrine.Game.UI.Loading;

/// <summary>Provides a special loading screen for songs whose artist has pictures for it.</summary>
public sealed class ArtistLoadingScreenProvider : LoadingScreenProvider
{
    [Inject] readonly AppContextFeatureFlags flags = null!;
    [Inject] readonly TesselAssetLoader assetLoader = null!;
    [Inject] readonly ConfigHandle<GameConfig> gameConfigHandle = null!;

    public override int Priority => 1;

    public override bool CanShowLoadingScreenForType(LoadingScreenType type) =>
        type == LoadingScreenType.RhythmGame && flags.FeatureFlags.ArtistLoadingScreenEnabled && GetTemplate(type) is not null;

    public override bool ShouldShowLoadingScreen(LoadingScreenType type, LoadingScreenDataProvider data) =>
        CanShowLoadingScreenForType(type) && CanSongBeUsedForArtistLoadingScreen(data.Song);

    /// <summary>
    /// Whether the song can be shown on this loading screen: with its cover, or with a picture of its artist that is on the device.
    /// </summary>
    public bool CanSongBeUsedForArtistLoadingScreen(SongTemplate? song) => song?.artist is { } artist
        && (artist.albumArtSuitableForLoadingScreen || GetPromoImageForLoadingScreen(song, flags.FeatureFlags, assetLoader) is not null
            || Array.Find(artist.promoImages, Suits) is { } first && IsOnDevice(first, assetLoader));

    protected override VantorAsset? GetTemplate(LoadingScreenType type) => gameConfigHandle.Data.UIConfig.LoadingScreens?.ArtistRhythmGame;

    /// <summary>Returns the picture that the loading screen shows instead of the song's cover.</summary>
    public static SongArtistPromoImageTemplate? GetPromoImageForLoadingScreen(
        SongTemplate? song, FeatureFlags? featureFlags, TesselAssetLoader assetLoader) =>
        featureFlags is { ArtistLoadingScreenEnabled: true, ArtistPromoArtEnabled: true } && song?.artist is { } artist
            ? Array.Find(artist.promoImages, promo => Suits(promo) && IsOnDevice(promo, assetLoader)) : null;

    static bool Suits(SongArtistPromoImageTemplate promo) => promo is { image: not null, suitableForLoadingScreen: true };

    /// <summary>Whether the picture is on the device. No download is started for a loading screen.</summary>
    static bool IsOnDevice(SongArtistPromoImageTemplate promo, TesselAssetLoader assetLoader) =>
        promo.image!.bundle is not { } bundle || assetLoader.AssetBundleManager.HasAssetBundleBeenDownloaded(bundle, true);
}
