namespace Kestrine.Model.Economy;

/// <summary>A product of the game that players can buy.</summary>
[Family]
public partial class BasePurchasableTemplate : TesselItem
{
    [F(3, Always)] public uint id;
    [F(4, Always)] public string idLabel;
}

[Kind(2)]
public partial class IAPPurchasableTemplate : BasePurchasableTemplate
{
    [F(1)] public partial IAPTemplate? IAPTemplate { get; set; }
}

[Kind(3)]
public partial class InGameCurrencyPurchasableTemplate : BasePurchasableTemplate
{
    /// <summary>The price. If null, the product is free.</summary>
    [F(1)] public CurrencyAmountTO? Cost;
    [F(2)] public BaseRewardCollectionTemplate? Rewards;
}

/// <summary>A price, in money or in the game's currency.</summary>
[Family]
public partial class BaseSkuMapping : TesselItem
{
    [F(3, Always)] public uint id;
    [F(4)] public string idLabel;
}

[Kind(2)]
public partial class SkuMappingIAP : BaseSkuMapping
{
    [F(1)] public partial IAPSkuTemplate? defaultIAPSku { get; set; }
}

[Kind(3)]
public partial class SkuMappingGameCurrency : BaseSkuMapping
{
    [F(1)] public CurrencyAmountTO? currency;
}

[Record]
public partial class IAPTemplate : TesselItem
{
    [F(1, Always)] public string id;
    [F(6, Always)] public partial IAPSkuTemplate? iapSku { get; set; }
    [F(7)] public BaseRewardCollectionTemplate? rewards;
}

[Record]
public partial class IAPSettings : TesselItem
{
    [F(1)] public int recentIAPHistorySize;
}

[Record]
public partial class CountAndPrice : TesselItem
{
    [F(1)] public int count;
    /// <summary>The total price for the given count.</summary>
    [F(2)] public int price;
}
