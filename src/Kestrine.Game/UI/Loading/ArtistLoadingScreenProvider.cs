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
        CanShowLoadingScreenForType(type) && CanSongBeUsedForArtistLoadingScreen(data.Song);

    /// <summary>Even if artists' pictures are disabled, it is enough that the first suitable one is on the device.</summary>
    public bool CanSongBeUsedForArtistLoadingScreen(SongTemplate? song) => song?.artist is { } artist
        && (artist.albumArtSuitableForLoadingScreen || GetPromoImageForLoadingScreen(song, flags.FeatureFlags, assetLoader) is not null
            || Array.Find(artist.promoImages, Suits) is { } first && IsOnDevice(first, assetLoader));

    protected override VantorAsset? GetTemplate(LoadingScreenType type) => gameConfigHandle.Data.UIConfig.LoadingScreens?.ArtistRhythmGame;

    /// <summary>The picture that the screen shows instead of the song's cover.</summary>
    public static SongArtistPromoImageTemplate? GetPromoImageForLoadingScreen(
        SongTemplate? song, FeatureFlags? featureFlags, TesselAssetLoader assetLoader) =>
        featureFlags is { ArtistLoadingScreenEnabled: true, ArtistPromoArtEnabled: true } && song?.artist is { } artist
            ? Array.Find(artist.promoImages, promo => Suits(promo) && IsOnDevice(promo, assetLoader)) : null;

    static bool Suits(SongArtistPromoImageTemplate promo) => promo is { image: not null, suitableForLoadingScreen: true };

    /// <summary>Whether the picture is on the device. A loading screen is no time to begin a download.</summary>
    static bool IsOnDevice(SongArtistPromoImageTemplate promo, TesselAssetLoader assetLoader) =>
        promo.image!.bundle is not { } bundle || assetLoader.AssetBundleManager.HasAssetBundleBeenDownloaded(bundle, true);
}
