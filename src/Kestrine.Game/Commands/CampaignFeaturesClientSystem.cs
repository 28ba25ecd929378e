namespace Kestrine.Game.Commands;

/// <summary>A feature of the game that is unlocked on the star road.</summary>
public sealed class CampaignFeature(CampaignFeatureTemplate template, Requirements requirements)
{
    public CampaignFeatureTemplate Template => template;
    /// <summary>The milestone that unlocks the feature. Null if the condition isn't exactly one milestone.</summary>
    public StarMilestoneTemplate? UnlockMilestone { get; } =
        template.unlockRequirement.FindRequirementItemExclusive<RequireStarMilestone>()?.starMilestone;
    public VenueTemplate? UnlockVenue => UnlockMilestone.GetVenue();

    public bool IsEnabled() => requirements.IsRequirementsMet(template.enabledRequirement);
    public bool TestUnlocked() => requirements.IsRequirementsMet(template.unlockRequirement);
}

/// <summary>The features that can be unlocked in this session, with their conditions.</summary>
public sealed class CampaignFeaturesClientSystem(GameConfig gameConfig, Requirements requirements)
{
    readonly Dictionary<uint, CampaignFeature> campaignFeatures = gameConfig.CampaignFeatures
        .Select(template => new CampaignFeature(template, requirements)).Where(static feature => feature.IsEnabled())
        .DistinctBy(static feature => feature.Template.id).ToDictionary(static feature => feature.Template.id);

    public IEnumerable<CampaignFeature> GetCampaignFeaturesForMilestone(StarMilestoneTemplate milestone) =>
        campaignFeatures.Values.Where(feature => feature.UnlockMilestone == milestone);

    public CampaignFeature? GetCampaignFeature(CampaignFeatureTemplate? template) =>
        template == null ? null : GetCampaignFeature(template.id);
    public CampaignFeature? GetCampaignFeature(uint id) => campaignFeatures.GetValueOrDefault(id);
}
