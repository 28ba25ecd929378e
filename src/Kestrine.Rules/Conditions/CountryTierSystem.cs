namespace Kestrine.Rules.Conditions;

/// <summary>Countries in groups, for offers and conditions.</summary>
public sealed class CountryTierSystem
{
    // empty yet
    public CountryTierCountryTemplate? GetCountry() => null;
    public bool IsInCountryTier(CountryTierTemplate? tier) => false;
}
