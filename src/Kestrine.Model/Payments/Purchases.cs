namespace Kestrine.Model.Payments;

/// <summary>A purchase that the player is about to make.</summary>
[Record]
public partial class PurchaseTO : ProtoItem
{
    [F(1)] public Sku? sku;
    [F(3, Always)] public string localPrice;
    [F(4, Always)] public string currencyCode;
    [F(5, Always)] public string productId;
    [F(6, Always)] public string productDescr;
    [F(8, Always)] public string trafficSource;
    /// <summary>The price in dollars.</summary>
    [F(9, Always)] public double usdTierPrice;
}

/// <summary>A purchase that is registered on the server.</summary>
[Record]
public partial class PurchasedProductTO : ProtoItem
{
    [F(1, Always)] public string purchaseId;
    [F(2, Always)] public string productId;
    /// <summary>The price in cents, unlike in <see cref="PurchaseTO"/>, where it is in dollars.</summary>
    [F(3, Always)] public double usdTierPrice;
}

/// <summary>A store's receipt for a purchase, which the server verifies.</summary>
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
