namespace Kestrine.Rules.Songs;

/// <summary>Groups of countries, for offers and conditions. The player's country is that of their campaign.</summary>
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
