/*
 * Describes shop items that turn interstitial ads off, and tiers of countries. An item is either a
 * legacy one, which points to a ShopItemTemplate, or a season one, which adds no data, so code
 * that walks a group must tell them apart by class.
 */
namespace Kestrine.Model.Ads;

public enum CountryTierType : byte { Standard, AdHoc }

[Kind(2)]
public partial class DisableInterstitialAds_LegacyShopItemTemplate : DisableInterstitialAds_ShopItemTemplate
{
    [F(1)] public partial ShopItemTemplate? shopItemTemplate { get; set; }
}

[Kind(3)]
public partial class DisableInterstitialAds_SeasonShopItemTemplate : DisableInterstitialAds_ShopItemTemplate;

[Family]
public partial class DisableInterstitialAds_ShopItemTemplate : TesselItem;

[Record]
public partial class DisableInterstitialAds_ShopItemGroup : TesselItem
{
    [F(1, Repeated)] public DisableInterstitialAds_ShopItemTemplate[] items;
}

[Record]
public partial class CountryTierTemplate : TesselItem
{
    [F(1, Always)] public string id;
    [F(2), Unread] public CountryTierType tierType;
}

[Record]
public partial class CountryTierCountryTemplate : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public partial CountryTierTemplate[] tiers { get; set; }
}

[Record]
public partial class CountryTierSettings : TesselItem
{
    /// <summary>
    /// Meant for a country that matches no CountryTierCountryTemplate; being nullable, it can
    /// itself be absent.
    /// </summary>
    [F(1)] public partial CountryTierCountryTemplate? unmatchedDefaultCountry { get; set; }
}
