namespace Kestrine.Rules.Songs;

/// <summary>Finds the campaign for where the player is.</summary>
public sealed class LocalisedCampaignSystem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserLocalisedCampaigns userLocalisedCampaigns = null!;

    public LocalisedCampaignTemplate? GetCurrentCampaign() => userLocalisedCampaigns.GetCurrentCampaign();
    public LocalisedCampaignMapping? GetDefaultCampaignMapping() => gameConfig.LocalisedCampaignSettings.DefaultCampaignMapping;
    public LocalisedCampaignTemplate? GetDefaultCampaign() => GetDefaultCampaignMapping()?.Campaign;

    // empty yet: all of these
    public LocalisedCampaignMapping? GetLocalisedCampaignMappingForLocation(string? locationCode, bool fallbackToDefault) => null;
    public LocalisedCampaignTemplate? GetCampaignForLocation(string? locationCode) => null;
    /// <param name="campaignChanged">Whether the player plays another campaign now.</param>
    public MorvicResult InitialiseLocalisedCampaign(string? countryCode, string? updatedCountryCode, out bool campaignChanged)
    {
        campaignChanged = false;
        return MorvicResult.SuccessfulResult;
    }
}
