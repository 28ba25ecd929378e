/*
 * Turns the store's JSON for purchases and product details into objects that the payment system
 * can read through IPurchase and ISkuDetails. The lower-case properties hold the raw values, and
 * the computed ones translate them on each read, with defaults for missing values. JsonIgnore
 * keeps the computed ones out of the JSON in both directions.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kestrine.Online.Payments.GooglePlay;

/// <summary>A purchase. Its properties are named as in the library's JSON.</summary>
public sealed class AndroidPurchase : IPurchase
{
    /// <summary>
    /// Any other number, including the 0 of a missing field, is read as PurchaseState.Unknown.
    /// </summary>
    const int Purchased = 1, Pending = 2;

    public List<string>? skus { get; set; }
    public int quantity { get; set; }
    public string? orderId { get; set; }
    public string? originalJson { get; set; }
    public string? packageName { get; set; }
    public long purchaseTime { get; set; }
    public string? purchaseToken { get; set; }
    public string? signature { get; set; }
    public bool autoRenewing { get; set; }
    public int purchaseState { get; set; }

    [JsonIgnore] public SkuType Type => SkuType.InAppPurchase;
    /// <summary>
    /// A purchase can list several skus, but only the first counts here. A null or empty list gives
    /// "".
    /// </summary>
    [JsonIgnore] public string StoreSkuId => skus is [var first, ..] ? first : "";
    [JsonIgnore] public string UniquePurchaseId => orderId ?? "";
    [JsonIgnore] public PurchaseState State => purchaseState switch
    {
        Purchased => PurchaseState.Purchased, Pending => PurchaseState.Pending, _ => PurchaseState.Unknown,
    };
    /// <summary>
    /// The raw time is in milliseconds since 1970 in UTC, so a missing time gives 1 January 1970.
    /// </summary>
    [JsonIgnore] public DateTimeOffset PurchaseDateTime => DateTimeOffset.FromUnixTimeMilliseconds(purchaseTime);

    /// <summary>Leaves out what only the server may see.</summary>
    public override string ToString() => $"{StoreSkuId} {orderId}";

    /// <summary>
    /// Null, empty text and the JSON literal null all give an empty list, but malformed JSON throws
    /// a JsonException.
    /// </summary>
    public static List<AndroidPurchase> ReadAll(string? json) =>
        string.IsNullOrEmpty(json) ? [] : JsonSerializer.Deserialize<List<AndroidPurchase>>(json) ?? [];
}

public sealed class AndroidSkuDetails : ISkuDetails
{
    /// <summary>
    /// Being a decimal, it makes PriceAmount an exact fraction: 1,990,000 gives 1.99, where a
    /// division of integers would give 1.
    /// </summary>
    const decimal Micros = 1_000_000;

    public string? sku { get; set; }
    public string? type { get; set; }
    public string? title { get; set; }
    public string? description { get; set; }
    public string? price { get; set; }
    public long priceAmountMicros { get; set; }
    public string? priceCurrencyCode { get; set; }

    /// <summary>
    /// Upper and lower case don't matter, and a missing or unfamiliar type becomes Unknown.
    /// </summary>
    [JsonIgnore] public SkuType Type => type?.ToLowerInvariant() switch
    {
        "inapp" => SkuType.InAppPurchase, "subs" => SkuType.Subscription, _ => SkuType.Unknown,
    };
    [JsonIgnore] public string StoreSkuId => sku ?? "";
    [JsonIgnore] public string LocalisedTitle => title ?? "";
    [JsonIgnore] public string LocalisedDescription => description ?? "";
    [JsonIgnore] public string LocalisedPrice => price ?? "";
    [JsonIgnore] public decimal PriceAmount => priceAmountMicros / Micros;
    [JsonIgnore] public string PriceCurrencyCode => priceCurrencyCode ?? "";
    [JsonIgnore] public bool IsValid => true;

    public override string ToString() => $"{sku} {type}";
}
