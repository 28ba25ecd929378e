namespace Kestrine.Model.Payments;

[Record]
public partial class IAPSkuTemplate : TesselItem
{
    [F(1, Always)] public string id;
    [F(2, Always)] public string PlayStoreSkuId;
    [F(3, Always)] public string AppStoreSkuId;
    [F(5)] public SkuType skuType;
    [F(6)] public int usdReportingCents;
}

[Record]
public partial class IAPPromotion : TesselItem
{
    [F(1, Always)] public string id;
    [F(2, Always)] public partial IAPSkuTemplate? sku { get; set; }
    [F(3, Always)] public string productId;
    [F(4, Always)] public string productDescr;
}

[Record]
public partial class PaymentConfig : TesselItem
{
    [F(1)] public IAPSkuTemplate[] IAPs;
    [F(2)] public IAPPromotion[] Promotions;
    [F(1000)] public string version;
}
