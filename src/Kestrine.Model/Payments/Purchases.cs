namespace Kestrine.Model.Payments;

/// <summary>A purchase that is about to be made.</summary>
[Record]
public partial class PurchaseTO : ProtoItem
{
    [F(1)] public Sku? sku;
    [F(3, Always)] public string localPrice;
    [F(4, Always)] public string currencyCode;
    [F(5, Always)] public string productId;
    [F(6, Always)] public string productDescr;
    [F(8, Always)] public string trafficSource;
    /// <summary>In dollars.</summary>
    [F(9, Always)] public double usdTierPrice;
}

/// <summary>A purchase that the server knows.</summary>
[Record]
public partial class PurchasedProductTO : ProtoItem
{
    [F(1, Always)] public string purchaseId;
    [F(2, Always)] public string productId;
    /// <summary>In cents, unlike the price in <see cref="PurchaseTO"/>.</summary>
    [F(3, Always)] public double usdTierPrice;
}

/// <summary>What a store gave for a purchase, for the server to verify.</summary>
[Record]
public partial class ReceiptTO : ProtoItem
{
    [F(2, Always)] public string jsonPayload;
    [F(4, Always)] public string transactionId;
    [F(5)] public Sku? sku;
    [F(6, Always)] public partial DateTime purchaseDate { get; set; }
}

[Record]
public partial class Sku : ProtoItem
{
    [F(1, Always)] public string skuId;
    [F(2, Always)] public StoreType storeType;
}
