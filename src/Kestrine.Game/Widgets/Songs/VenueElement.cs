using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>A venue: its name in its colour, and what it takes and brings. Every part can be left out.</summary>
public sealed class VenueElement : UIElement
{
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;

    [Authored] TamberText[] venueNameLabels = [];
    [Authored] CurrencyTotalizerElement? starsRequiredForVenue = null;
    [Authored] Graphic[] imagesToColorForVenue = [];
    [Authored] TamberFlowImage? smallIconImage = null;
    [Authored] TamberFlowImage? backgroundImage = null;
    [Authored] SceneObject? smallIconFallback = null;
    [Authored] TamberText? numSongsUnlockedWithVenue = null;

    VenueTemplate? venueTemplate;

    public void Setup(VenueTemplate? venue)
    {
        if (venue == null || venue == venueTemplate) return;
        venueTemplate = venue;
        foreach (var label in venueNameLabels) label.SetLoc(venue.nameLoc);
        if (venue.visualsColour.Length > 0)
            foreach (var graphic in imagesToColorForVenue)
                graphic.Color = GradientStringExtensions.GetColorFromHexString(venue.visualsColour);
        ShowStarsRequired(venue);
        if (smallIconImage)
        {
            smallIconImage.Object.Active = venue.smallIconAsset != null;
            smallIconImage.LoadImage(venue.smallIconAsset);
        }
        if (backgroundImage) backgroundImage.LoadImage(venue.backgroundImage);
        GameObjectUtils.SetActiveIfExists(smallIconFallback, venue.smallIconAsset == null);
        if (!numSongsUnlockedWithVenue) return;
        var newSongs = campaignSongs.GetNumberOfNewBeatmapsUnlockedInVenue(venue);
        if (newSongs < 1) numSongsUnlockedWithVenue.ClearLoc();
        else numSongsUnlockedWithVenue.SetLoc(TamberLang.GetTranslator("venue-details-num-songs-unlocked").Bind("num", newSongs));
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
