namespace Kestrine.Model.Payments;

// This using is inside the namespace, so that names from Analytics take precedence over those from Commands.
using Kestrine.Model.Analytics;

/// <summary>The data of a purchase in analytics events.</summary>
[Record]
public partial class InAppPurchase : ProtoItem
{
    [F(1, Always)] public StoreType store_type;
    /// <summary>The store's own id of the order.</summary>
    [F(2, Always)] public string order_id;
    [F(3, Always)] public string purchase_id;
    /// <summary>Where in the game the purchase was started.</summary>
    [F(4, Always)] public string purchase_source;
    [F(5, Always)] public string product_id;
    [F(7, Always)] public string currency_code;
    [F(8, Always)] public double price;
    [F(9, Always)] public string sku_id;
    [F(10, Always)] public SkuType sku_type;
}

[Kind(125)]
public partial class IapAttempt : AnalyticsEventBaseTO
{
    [F(17)] public InAppPurchase? iap;
}

[Kind(126)]
public partial class IapSuccess : AnalyticsEventBaseTO
{
    [F(17)] public InAppPurchase? iap;
}

[Kind(127)]
public partial class IapDeferred : AnalyticsEventBaseTO
{
    [F(17)] public InAppPurchase? iap;
}
