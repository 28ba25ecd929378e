using Kestrine.Game.Commands;
using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Journey;

/// <summary>A part of the game that is unlocked on the star road.</summary>
public sealed class CampaignFeatureElement : UIElement
{
    [Authored] TamberText? featureNameLabel = null;
    [Authored] TamberText? featureDescriptionLabel = null;
    [Authored] TamberFlowImage? featureIconImage = null;

    public void Setup(CampaignFeature? feature)
    {
        if (feature == null) return;
        if (featureNameLabel) featureNameLabel.SetLoc(feature.Template.name);
        if (featureDescriptionLabel) featureDescriptionLabel.SetLoc(feature.Template.description);
        // If the feature has no picture, the default one stays visible.
        if (featureIconImage && feature.Template.icon is { } icon) featureIconImage.LoadImage(icon);
    }
}

/// <summary>Lists the features that a venue unlocks.</summary>
public sealed class CampaignFeatureListElement : UIElement
{
    [Inject] readonly CampaignFeaturesClientSystem campaignFeaturesClientSystem = null!;
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] CampaignFeatureElement? template = null;
    /// <summary>The venue's card that the list is part of, if any. The list changes with its venue.</summary>
    [Authored] VenueElement? venueElement = null;
    /// <summary>The parent of the listed features. If null, they are placed beside their prefab.</summary>
    [Authored] SceneObject? container = null;
    [Authored] bool hideWhenNoFeatures = true;
    /// <summary>Objects outside the list that are hidden while it is empty.</summary>
    [Authored] SceneObject[] hideWhenNoFeaturesGOs = [];

    readonly List<CampaignFeatureElement> elements = [];

    [Inject]
    void Listen()
    {
        GameObjectUtils.SetActiveIfExists(template, false);
        if (venueElement) venueElement.VenueChanged += venue => Setup(venue, isNew: false);
    }

    /// <param name="isNew">
    /// Whether the venue has just been unlocked. If so, features that open without an announcement are left out.
    /// </param>
    public void Setup(VenueTemplate venue, bool isNew) => Setup(
        starMilestonesSystem.GetStarMilestoneTemplateForVenue(venue) is not { } milestone ? []
        : campaignFeaturesClientSystem.GetCampaignFeaturesForMilestone(milestone)
            .Where(feature => !isNew || !feature.Template.disableFeatureUnlockAnimation));

    public void Setup(IEnumerable<CampaignFeature?>? features)
    {
        foreach (var element in elements) element.Object.Destroy();
        elements.Clear();
        if (template)
            foreach (var feature in features?.OfType<CampaignFeature>() ?? [])
            {
                var element = vantorFactory.InstantiateFromPrefab(template, container ? container : template.Object.Parent)!;
                element.Object.Active = true;
                element.Setup(feature);
                elements.Add(element);
            }
        Object.Active = !hideWhenNoFeatures || elements.Count > 0;
        foreach (var companion in hideWhenNoFeaturesGOs) companion.Active = elements.Count > 0;
    }
}

/// <summary>Shows in one sentence which features a venue unlocks, where there is no space for a list.</summary>
public sealed class CampaignFeaturesInfoElement : UIElement
{
    static readonly string[] texts =
    [
        "star-road-no-features-unlocked", "star-road-single-feature-unlocked", "star-road-two-features-unlocked",
        "star-road-three-features-unlocked", "star-road-four-features-unlocked", "star-road-five-features-unlocked",
    ];

    [Inject] readonly CampaignFeaturesClientSystem campaignFeaturesSystem = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;

    /// <summary>The title above <see cref="campaignFeaturesUnlockedLabel"/>, if the template has one.</summary>
    [Authored] TamberText? campaignFeaturesUnlockedTitle = null;
    [Authored] TamberText? campaignFeaturesUnlockedLabel = null;

    public void Setup(StarMilestoneTemplate? milestone)
    {
        List<CampaignFeature> features = milestone == null ? [] : [.. campaignFeaturesSystem.GetCampaignFeaturesForMilestone(milestone)];
        if (features.Count >= texts.Length)
        {
            Logger.WarnWithCode("UI", ErrorCodes.StarMilestonesScreen_MilestoneHasTooManyFeatures,
                "Milestone has too many features for UI to display. Only supports 5 - ", milestone!.idLabel);
            features.RemoveRange(texts.Length - 1, features.Count - texts.Length + 1);
        }
        var venue = milestone.GetVenue();
        ShowTitle(features.Count > 0, venue);
        var bringsNothing = features.Count == 0 && !campaignSongs.GetNewBeatmapsUnlockedInVenueEnumerable(venue).Any();
        UIUtils.TrySetLoc(campaignFeaturesUnlockedLabel,
            GenerateDescription(bringsNothing ? "star-road-no-features-unlocked-no-songs" : texts[features.Count], features));
    }

    public static TamberLangTranslator GenerateDescription(string descriptionLocId, IReadOnlyList<CampaignFeature> campaignFeatures)
    {
        var text = TamberLang.GetTranslator(descriptionLocId);
        for (var i = 0; i < campaignFeatures.Count; i++) text.Bind($"feature{i + 1}", campaignFeatures[i].Template.name);
        return text;
    }

    void ShowTitle(bool hasFeatures, VenueTemplate? venue)
    {
        if (!campaignFeaturesUnlockedTitle) return;
        if (hasFeatures) campaignFeaturesUnlockedTitle.SetLoc("star-road_venue-unlocks-features-title");
        else if (venue?.badge is { } badge)
            campaignFeaturesUnlockedTitle.SetLoc(
                TamberLang.GetTranslator("star-road_venue-unlocks-nofeatures-title").Bind("num", badge.BadgeNumber));
        else campaignFeaturesUnlockedTitle.SetLoc("star-road_venue-unlocks-nofeatures-fallback-title");
    }
}
