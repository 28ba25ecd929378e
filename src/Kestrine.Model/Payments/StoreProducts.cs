namespace Kestrine.Model.Payments;

public enum StoreType { Unknown, GooglePlay, AppStore, FakeStore }

public enum SkuType { Unknown, InAppPurchase, Subscription }

/// <summary>Something that the game sells through a store.</summary>
public interface IGameProduct
{
    SkuType Type { get; }
    string? PlayStoreSkuId { get; }
    string? AppStoreSkuId { get; }
    /// <summary>The id by which the game and its server know the product.</summary>
    string GameProductId { get; }
    /// <summary>The price that the server is told.</summary>
    int USDReportingCents { get; }
    /// <summary>Set by the payment system once the store has answered.</summary>
    ISkuDetails? SkuDetails { get; set; }
}

/// <summary>How a store describes and prices one product to this player.</summary>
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
