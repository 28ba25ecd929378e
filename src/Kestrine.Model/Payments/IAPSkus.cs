/*
 * Maps a product to its store ids; IAPPromotion.sku finds it by id.
 */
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
