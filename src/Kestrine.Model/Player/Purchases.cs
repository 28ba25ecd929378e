/*
 * Stores purchases made with real money or game currency, and those still in progress. Purchases
 * in progress keep their rewards and creation date with them, so that both are still known when
 * the store answers in a later session.
 */
namespace Kestrine.Model.Player;

[Record]
public partial class IAPPurchaseData : TesselItem
{
    [F(1, Always)] public string id;
    /// <summary>
    /// The product's type, store ids and price are read through this. When it is null, the type is
    /// Unknown, the price is 0 cents and both store ids are null.
    /// </summary>
    [F(6, Always)] public partial IAPSkuTemplate? iapSku { get; set; }
    [F(7)] public BaseRewardCollectionTemplate? rewards;
    [F(8)] public BasePurchaseDataPayload? data;
}

[Record]
public partial class GameCurrencyPurchaseData : TesselItem
{
    [F(1)] public BasePurchaseDataPayload? data;
    [F(2, Always)] public string id;
    [F(3)] public CurrencyAmountTO? cost;
}

[Record]
public partial class PlayerPurchasingItemTO : TesselItem
{
    [F(1)] public IAPPurchaseData? Purchase;
    [F(2)] public BaseRewardCollectionTO? PreCalculatedRewards;
    [F(3)] public partial DateTime DateCreated { get; set; }
}

[Record]
public partial class ShopIAPStateTO : TesselItem
{
    [F(1)] public List<ShopIAPStateItemTO> stateItems;
}

[Record]
public partial class ShopIAPStateItemTO : TesselItem
{
    [F(1)] public BaseRewardCollectionTO? IAPPurchasingPreCalculatedRewards;
    [F(2)] public partial ShopItemTemplate? IAPPurchasingShopItem { get; set; }
    /// <summary>
    /// A string rather than a whole IAPPurchaseData, unlike PlayerPurchasingItemTO.
    /// </summary>
    [F(3)] public string IAPProductId;
    [F(4)] public partial DateTime DateCreated { get; set; }
}
