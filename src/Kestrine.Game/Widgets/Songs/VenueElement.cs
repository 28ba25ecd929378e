using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Currencies;
using Quillon.UI.Flow;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>A venue: its name in its colour, the stars that it requires and the songs that it brings. Every part can be left out.</summary>
public sealed class VenueElement : UIElement
{
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] TamberText[] venueNameLabels = [];
    [Authored] CurrencyTotalizerElement? starsRequiredForVenue = null;
    [Authored] Graphic[] imagesToColorForVenue = [];
    [Authored] GradientCore[] gradientsToColorForVenue = [], bannerGradientsToColorForVenue = [];
    [Authored] TamberFlowImage? smallIconImage = null;
    [Authored] TamberFlowImage? backgroundImage = null;
    /// <summary>The venue's large icon.</summary>
    [Authored] TamberFlowImage? visualImage = null;
    /// <summary>Further images of the venue's large and small icon.</summary>
    [Authored] TamberFlowImage[] largeVenueIconImages = [], smallVenueIconImages = [];
    /// <summary>The parent of the venue's own background. Hidden if the venue has none.</summary>
    [Authored] UIRect? backgroundParent = null;
    [Authored] BadgeElement? badgeElement = null;
    [Authored] SceneObject? smallIconFallback = null;
    [Authored] TamberText? numSongsUnlockedWithVenue = null;

    VenueTemplate? venueTemplate;
    SceneObject? background;

    /// <summary>Raised when another venue is shown, so that parts added by other features can show it, too.</summary>
    public event Action<VenueTemplate>? VenueChanged;

    public void Setup(VenueTemplate? venue)
    {
        if (venue == null) return;
        // Updated even for the same venue, since the player may have won some of its songs.
        ShowSongsToWin(venue);
        if (venue == venueTemplate) return;

        venueTemplate = venue;
        VenueChanged?.Invoke(venue);
        foreach (var label in venueNameLabels) label.SetLoc(venue.nameLoc);
        if (venue.visualsColour.Length > 0)
            foreach (var graphic in imagesToColorForVenue)
                graphic.Color = GradientStringExtensions.GetColorFromHexString(venue.visualsColour);
        Colour(gradientsToColorForVenue, venue.visualsGradient);
        Colour(bannerGradientsToColorForVenue, venue.visualsGradientBanner);

        ShowStarsRequired(venue);
        ShowImage(smallIconImage, venue.smallIconAsset);
        ShowImage(visualImage, venue.colourLogo);
        foreach (var image in largeVenueIconImages) ShowImage(image, venue.colourLogo);
        foreach (var image in smallVenueIconImages) ShowImage(image, venue.smallIconAsset);
        ShowBackground(venue);
        if (badgeElement && venue.badge != null) badgeElement.Setup(venue.badge);

        if (backgroundImage)
        {
            // Only the image is disabled, not its object, which may contain the whole venue.
            backgroundImage.Enabled = venue.backgroundImage != null;
            backgroundImage.LoadImage(venue.backgroundImage);
        }
        GameObjectUtils.SetActiveIfExists(smallIconFallback, venue.smallIconAsset == null);
    }

    void ShowSongsToWin(VenueTemplate venue)
    {
        if (!numSongsUnlockedWithVenue) return;
        var songs = campaignSongs.CountSongsToWinInVenue(venue);
        numSongsUnlockedWithVenue.Object.Active = songs > 0;
        numSongsUnlockedWithVenue.SetLoc(TamberLang.GetTranslator("venue-details-num-songs-unlocked").Bind("num", songs));
    }

    static void Colour(GradientCore[] cores, GradientTO? gradient)
    {
        if (gradient != null)
            foreach (var core in cores) core.Gradient = gradient.ToGradient();
    }

    static void ShowImage(TamberFlowImage? image, VantorAsset? asset)
    {
        if (!image) return;
        image.Object.Active = asset != null;
        image.LoadImage(asset);
    }

    void ShowBackground(VenueTemplate venue)
    {
        if (!backgroundParent) return;
        if (background) background.Destroy();
        // The old background exists until the end of the frame. If the variable still referred to it, a new background that is loaded
        // before then would be destroyed as a duplicate.
        background = null;
        backgroundParent.Object.Active = false;

        if (venue.venueElementBackgroundPrefab is { } asset) vantorFactory.InstantiateFromVantorAssetAsync<SceneObject>(asset, made =>
        {
            // Another venue may have been set meanwhile, or the same one may have been shown again.
            if (venue != venueTemplate || background)
            {
                if (made) made.Destroy();
                return;
            }

            background = made;
            backgroundParent.Object.Active = made;
        }, backgroundParent.Object);
    }

    void ShowStarsRequired(VenueTemplate venue)
    {
        if (!starsRequiredForVenue) return;
        var milestone = starMilestonesSystem.GetStarMilestoneTemplateForVenue(venue);
        starsRequiredForVenue.Object.Active = milestone != null;
        if (milestone != null && userCurrencies.StarCurrencyDefinition is { } stars)
            starsRequiredForVenue.Populate(stars, milestone.starsRequired);
    }
}
