namespace Kestrine.Model.Payments;

/// <summary>The products that the stores sell, for services that have no game configuration.</summary>
[Database]
public partial class PaymentConfig : TesselDatabase
{
    // Serves = false, since references to products are looked up in GameConfig.
    [Table(1, Serves = false)] public IAPSkuTemplate[] IAPs;
    [Table(2)] public IAPPromotion[] Promotions;
    [F(1000)] public string version;
}

[Record]
public partial class IAPPromotion : TesselItem
{
    [F(1, Always)] public string id;
    [F(2, Always)] public string sku_id;
    [F(3, Always)] public string productId;
    [F(4, Always)] public string productDescr;

    IAPSkuTemplate? held;

    public IAPSkuTemplate? sku
    {
        get => held ??= sku_id == "" ? null : GetDb<PaymentConfig>().GetIAPById(sku_id);
        set
        {
            held = value;
            sku_id = value?.id ?? "";
        }
    }
}
