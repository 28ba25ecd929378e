namespace Kestrine.Model.Payments;

public enum StoreType { Unknown, GooglePlay, AppStore, FakeStore }

public enum SkuType { Unknown, InAppPurchase, Subscription }

/// <summary>A product that the game sells through a store.</summary>
public interface IGameProduct
{
    SkuType Type { get; }
    string? PlayStoreSkuId { get; }
    string? AppStoreSkuId { get; }
    /// <summary>The product's id in the game and on its server.</summary>
    string GameProductId { get; }
    /// <summary>The price that is reported to the server, in US cents.</summary>
    int USDReportingCents { get; }
    /// <summary>The store's description of the product. Null until the store has answered.</summary>
    ISkuDetails? SkuDetails { get; set; }
}

/// <summary>A store's description of a product, with its price for this player.</summary>
public interface ISkuDetails
{
    SkuType Type { get; }
    string StoreSkuId { get; }
    string LocalisedTitle { get; }
    string LocalisedDescription { get; }
    string LocalisedPrice { get; }
    decimal PriceAmount { get; }
    string PriceCurrencyCode { get; }
    /// <summary>Whether the product has a price at which it can be bought.</summary>
    bool IsValid { get; }
}
