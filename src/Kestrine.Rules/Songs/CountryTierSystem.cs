namespace Kestrine.Rules.Songs;

/// <summary>Countries in groups, for offers and conditions. A player belongs where their campaign does.</summary>
public sealed class CountryTierSystem(UserLocalisedCampaigns userLocalisedCampaigns, GameConfig gameConfig)
{
    public CountryTierCountryTemplate? GetCountry()
    {
        var location = userLocalisedCampaigns.GetBaseLocation();
        var country = string.IsNullOrEmpty(location) ? null : gameConfig.GetCountryTierCountryById(location.ToLowerInvariant());
        return country ?? gameConfig.CountryTierSettings.unmatchedDefaultCountry;
    }

    public bool IsInCountryTier(CountryTierTemplate? tier) => tier != null && GetCountry()?.tiers.Contains(tier) == true;
}
