using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Elements;
using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Screens.Shop;

/// <summary>Gives an offer the look that the configuration names. What isn't configured stays as it is in the template.</summary>
public sealed class ShopItemLook : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;

    /// <summary>The offer's picture. It replaces the covers, and also the rewards if there is no room for them beside it.</summary>
    [Authored] StreamableImageUI? picture = null;
    [Authored] StreamableImageUI? previewPicture = null;
    /// <summary>Layers behind the picture, the farthest one first.</summary>
    [Authored] StreamableImageUI? multiplyBackground = null, additiveBackground = null, shadow = null;
    [Authored] GradientCore[] bannerGradients = [];
    [Authored] GradientCore? background = null;
    /// <summary>Seconds in which the gradients take on the colours of the carousel's next song.</summary>
    [Authored] float animateBannerGradientDuration = 0.5f;
    [Authored] SceneObject? specialBanner = null;
    [Authored] TamberText? specialBannerText = null;
    [Authored] SongTagElement? songTag = null;
    /// <summary>A light in the colours of the offer's songs. Hidden if a bundle has an opaque background of its own.</summary>
    [Authored] GradientCore? songColours = null;
    /// <summary>Lists the rewards that have already been drawn, for the people who create offers.</summary>
    [Authored] TamberText? debug_flatListOfRewards = null;
    /// <summary>Shows the tour that the offer's boosters are for.</summary>
    [Authored] TotaliserEvent_InfoElement? tour = null;

    /// <summary>
    /// The gradient that takes on the colours of the carousel's songs. Null if a bundle's own background has to stay as it is.
    /// </summary>
    GradientCore? litBySongs;
    /// <summary>The template's colours. They are restored for each offer, since a dialog shows one after another.</summary>
    Gradient?[]? plainBanners;
    Gradient? plainSongColours;
    string shownItem = "";

    public bool CanShowPicture => picture;
    public bool IsLoading => IsOnItsWay(picture) || IsOnItsWay(previewPicture)
        || IsOnItsWay(multiplyBackground) || IsOnItsWay(additiveBackground) || IsOnItsWay(shadow);

    static bool IsOnItsWay(StreamableImageUI? image) => image && image.IsLoading;

    /// <returns>True if a picture shows what the offer contains.</returns>
    public bool Setup(IShopItem item)
    {
        Tweens.KillAll(this);
        var visuals = (item as LegacyShopItem)?.GetVisuals();
        var bundle = (item as LiveOpsBundleShopItem)?.Template;
        var image = item switch
        {
            LegacyShopItem => visuals?.BundleBoxImage ?? visuals?.DefaultImage,
            ThemedBoxShopItem { Template: { } box } => box.shopImage,
            LeaderboardEventBundleShopItem => gameConfig.ShopSettings.LeaderboardEventBundleSettings?.shopImage,
            _ => null,
        };
        Show(picture, bundle?.shopImage, image);
        Show(previewPicture, bundle?.shopPreviewImage, null);
        Show(multiplyBackground, null, visuals?.MultiplyBackground);
        Show(additiveBackground, null, visuals?.AdditiveBackground);
        Show(shadow, null, visuals?.BundleBoxShadowImage);

        if (plainBanners == null)
        {
            plainBanners = [.. bannerGradients.Select(static banner => banner.Gradient)];
            plainSongColours = songColours ? songColours.Gradient : null;
        }
        foreach (var (banner, plain) in bannerGradients.Zip(plainBanners))
            if ((visuals?.BannerGradient?.ToGradient() ?? plain) is { } colours) banner.Gradient = colours;
        var packColours = visuals?.BundleGradient?.ToGradient();
        Show(background, packColours ?? FindFill(bundle));
        litBySongs = bundle != null && IsSolid(bundle) ? null
            : songColours ? songColours
            : FindFill(bundle) == null ? background
            : null;
        if (songColours)
        {
            songColours.Object.Active = litBySongs == songColours;
            // Shown until the carousel presents the first song.
            if (item.UniqueShopId != shownItem && (packColours ?? plainSongColours) is { } light) songColours.Gradient = light;
        }
        shownItem = item.UniqueShopId;
        GameObjectUtils.SetActiveIfExists(specialBanner, visuals?.SpecialDisplayBannerTextLoc != null);
        UIUtils.TrySetLoc(specialBannerText, visuals?.SpecialDisplayBannerTextLoc);

        var genre = (item as LegacyShopItem)?.GetSongTag().GetGenreTemplate(gameConfig);
        if (songTag) songTag.Object.Active = genre != null;
        if (songTag && genre != null) songTag.Setup(genre);
        if (debug_flatListOfRewards)
            debug_flatListOfRewards.SetLocalisedText((item as LegacyShopItem)?.DescribePrecalculatedRewards() ?? "");
        var tourEvent = (item as TotaliserEvtBoosterShopItem)?.Event;
        if (tour) tour.Object.Active = tourEvent != null;
        if (tour && tourEvent != null) tour.Setup(tourEvent);
        return picture && (image != null || bundle?.shopImage != null);
    }

    public void HandleSongCarouselSongChanged(BeatmapTemplate beatmap)
    {
        if (!litBySongs || beatmap.Song?.ColorGradient?.ToGradient() is not { } to) return;
        Tweens.KillAll(this);
        GradientExtensions.Blend(litBySongs.Gradient ?? to, to, animateBannerGradientDuration, blend =>
        {
            Show(litBySongs, blend);
            foreach (var gradient in bannerGradients) gradient.Gradient = blend;
        }).SetOwner(this);
    }

    static void Show(StreamableImageUI? place, StreamableImage? streamed, VantorAsset? image)
    {
        if (!place) return;
        place.Object.Active = streamed != null || image != null;
        place.Load(streamed, image, priority: AssetLoadingPriority.SHOP_IMAGE_SELECTED_PRIORITY);
    }

    static void Show(GradientCore? place, Gradient? gradient)
    {
        if (!place) return;
        place.Object.Active = gradient != null;
        if (gradient != null) place.Gradient = gradient;
    }

    static bool IsSolid(BaseLiveOpsBundleTemplate bundle) =>
        Math.Min(Color.FromRgba((uint)bundle.backgroundFillBottomColor).A, Color.FromRgba((uint)bundle.backgroundFillTopColor).A) >= 1;

    /// <summary>Returns the gradient of a bundle's background, from the bottom to the top. Null if its colours are transparent.</summary>
    static Gradient? FindFill(BaseLiveOpsBundleTemplate? bundle)
    {
        if (bundle == null) return null;
        var bottom = Color.FromRgba((uint)bundle.backgroundFillBottomColor);
        var top = Color.FromRgba((uint)bundle.backgroundFillTopColor);
        return bottom.A > 0 || top.A > 0 ? GradientExtensions.CreateBlendGradient(bottom, top) : null;
    }
}
