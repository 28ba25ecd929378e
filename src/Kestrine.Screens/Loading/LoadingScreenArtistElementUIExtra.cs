using Kestrine.Game.UI.Images;
using Kestrine.Game.UI.Loading;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Loading;

/// <summary>Shows the song that is being loaded, with a picture of its artist instead of the cover if there is one.</summary>
public sealed class LoadingScreenArtistElementUIExtra : LoadingScreenUIExtra
{
    /// <summary>The app's feature flags, since this screen outlives sessions and configurations.</summary>
    [Inject(Optional = true)] readonly AppContextFeatureFlags? featureFlags = null;
    [Inject] readonly TesselAssetLoader assetLoader = null!;

    [Authored] SongInfoElement? songInfoElement = null;
    [Authored] SceneObject? songArtworkRoot = null;
    /// <summary>The cover, for a template that shows it apart from the song's info.</summary>
    [Authored] SongArtworkElement? songArtworkElement = null;
    [Authored] TamberFlowImage? artistPromoImage = null;
    /// <summary>Shown together with the artist's picture. Null if the picture stands alone.</summary>
    [Authored] SceneObject? artistPromoRoot = null;

    public override void AboutToOpen(LoadingScreen loadingScreen)
    {
        var beatmap = loadingScreen.LoadingScreenDataProvider?.Beatmap;
        Object.Active = beatmap != null;
        if (beatmap == null) return;
        if (songInfoElement) songInfoElement.Setup(beatmap);
        var promo = artistPromoImage
            ? ArtistLoadingScreenProvider.GetPromoImageForLoadingScreen(beatmap.Song, featureFlags?.FeatureFlags, assetLoader)?.image
            : null;
        GameObjectUtils.SetActiveIfExists(songArtworkRoot, promo == null);
        if (songArtworkElement && promo == null) songArtworkElement.Setup(beatmap.Song);
        if (artistPromoRoot) artistPromoRoot.Active = promo != null;
        else GameObjectUtils.SetActiveIfExists(artistPromoImage, promo != null);
        if (artistPromoImage) artistPromoImage.LoadImage(promo);
    }

    public override void CloseComplete(LoadingScreen loadingScreen)
    {
        if (artistPromoImage) artistPromoImage.CleanupLoadedAsset();
        if (songArtworkElement) songArtworkElement.CleanupArtwork();
        if (songInfoElement) songInfoElement.Cleanup();
    }
}
