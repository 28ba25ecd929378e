using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Elements;
using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Screens.Shop;

/// <summary>
/// Applies the look that the configuration defines for an offer. Everything that isn't configured stays as it is in the template.
/// </summary>
public sealed class ShopItemLook : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;

    /// <summary>
    /// The offer's picture. It is shown instead of the songs' covers. The rewards are hidden, too, unless the template has room for them
    /// beside the picture.
    /// </summary>
    [Authored] StreamableImageUI? picture = null;
    [Authored] StreamableImageUI? previewPicture = null;
    /// <summary>Layers behind the picture, starting with the one furthest away.</summary>
    [Authored] StreamableImageUI? multiplyBackground = null, additiveBackground = null, shadow = null;
    [Authored] GradientCore[] bannerGradients = [];
    [Authored] GradientCore? background = null;
    /// <summary>How many seconds it takes to change the gradients to the colours of the carousel's next song.</summary>
    [Authored] float animateBannerGradientDuration = 0.5f;
    [Authored] SceneObject? specialBanner = null;
    [Authored] TamberText? specialBannerText = null;
    [Authored] SongTagElement? songTag = null;
    /// <summary>Light in the colours of the offer's songs. It is hidden if a bundle has its own opaque background.</summary>
    [Authored] GradientCore? songColours = null;
    /// <summary>Lists the rewards that are determined before the offer is bought, for developers who create offers.</summary>
    [Authored] TamberText? debug_flatListOfRewards = null;
    /// <summary>Shows the tour in which the offer's boosters can be used.</summary>
    [Authored] TotaliserEvent_InfoElement? tour = null;

    /// <summary>
    /// The gradient that changes to the colours of the carousel's songs. Null if a bundle has its own background, which mustn't change.
    /// </summary>
    GradientCore? litBySongs;
    /// <summary>
    /// The template's colours. They are restored for each offer, since a dialog may show several offers, one after another.
    /// </summary>
    Gradient?[]? plainBanners;
    Gradient? plainSongColours;
    string shownItem = "";

    public bool CanShowPicture => picture;
    public bool IsLoading => IsStillLoading(picture) || IsStillLoading(previewPicture)
        || IsStillLoading(multiplyBackground) || IsStillLoading(additiveBackground) || IsStillLoading(shadow);

    static bool IsStillLoading(StreamableImageUI? image) => image && image.IsLoading;

    /// <summary>Applies the look of an item.</summary>
    /// <returns>Whether there is a picture that shows the offer's contents.</returns>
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
            // These colours are used until the carousel shows its first song.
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

    /// <summary>Returns the gradient of a bundle's background, from bottom to top. Null if both colours are transparent.</summary>
    static Gradient? FindFill(BaseLiveOpsBundleTemplate? bundle)
    {
        if (bundle == null) return null;
        var bottom = Color.FromRgba((uint)bundle.backgroundFillBottomColor);
        var top = Color.FromRgba((uint)bundle.backgroundFillTopColor);
        return bottom.A > 0 || top.A > 0 ? GradientExtensions.CreateBlendGradient(bottom, top) : null;
    }
}
