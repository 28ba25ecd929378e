namespace Kestrine.Model.Player;

public partial class IAPPurchaseData : IGameProduct
{
    public SkuType Type => iapSku?.skuType ?? SkuType.Unknown;
    public string? PlayStoreSkuId => iapSku?.PlayStoreSkuId;
    public string? AppStoreSkuId => iapSku?.AppStoreSkuId;
    public string GameProductId => id;
    public int USDReportingCents => iapSku?.usdReportingCents ?? 0;

    /// <summary>The store's description of the product. It isn't saved, since the store sends it again in each session.</summary>
    public ISkuDetails? SkuDetails { get; set; }
}

public static class IAPPurchaseDataExtensions
{
    /// <summary>Returns a deep copy that keeps the store's description of the product.</summary>
    public static IAPPurchaseData? Clone(this IAPPurchaseData? iapPurchaseData)
    {
        var copy = (IAPPurchaseData?)iapPurchaseData?.DeepCopy();
        if (copy is not null)
            copy.SkuDetails = iapPurchaseData!.SkuDetails;
        return copy;
    }
}
