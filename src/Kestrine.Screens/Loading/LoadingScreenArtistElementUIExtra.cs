using Kestrine.Game.UI.Images;
using Kestrine.Game.UI.Loading;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Loading;

/// <summary>Shows the song that is loaded, with a picture of its artist in place of the cover when there is one.</summary>
public sealed class LoadingScreenArtistElementUIExtra : LoadingScreenUIExtra
{
    /// <summary>The app's: the screen is kept while sessions and configurations come and go.</summary>
    [Inject(Optional = true)] readonly AppContextFeatureFlags? featureFlags = null;
    [Inject] readonly TesselAssetLoader assetLoader = null!;

    [Authored] SongInfoElement? songInfoElement = null;
    [Authored] SceneObject? songArtworkRoot = null;
    /// <summary>For a cover apart from what names the song.</summary>
    [Authored] SongArtworkElement? songArtworkElement = null;
    [Authored] TamberFlowImage? artistPromoImage = null;
    /// <summary>What goes with the picture; the picture alone without it.</summary>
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
