/*
 * Turns the JSON answers of the App Store library into objects that the rest of the payment code
 * can use. Result.Read parses an answer into one of the Result types, and reports unreadable text
 * as an error in the result instead of throwing. Product and Transaction hold the raw JSON values,
 * and also offer them through ISkuDetails and IPurchase with nulls replaced. ResultError brings
 * the error codes of several domains together in one PaymentResponseCode.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kestrine.Online.Payments.AppStore;

// The answers of the store's library. Properties are named as in its JSON.

public class Result
{
    /// <summary>
    /// Reads enums such as TransactionState by name. Property names are matched with their case, so
    /// renaming a property here leaves it unset. The object is shared because the serializer caches
    /// its type information in it.
    /// </summary>
    static readonly JsonSerializerOptions options = new() { Converters = { new JsonStringEnumConverter() } };

    /// <summary>Set if the whole request failed.</summary>
    public ResultError? error { get; set; }

    /// <summary>
    /// Parses an answer. If that fails, the error only mentions the answer's length, since the answer may contain data that only the server
    /// may see.
    /// </summary>
    public static T Read<T>(string? json) where T : Result, new()
    {
        // A null answer is parsed as empty text, which isn't valid JSON and so gives an error. The
        // JSON text null does parse, and gives an empty result without an error.
        try { return JsonSerializer.Deserialize<T>(json ?? "", options) ?? new(); }
        catch (JsonException e)
        {
            // Logs only the exception's type, since its message can quote characters from the
            // answer.
            IAPLog.Warn(PaymentResponseCode.ResultJsonError, "Unreadable answer: ", e.GetType().Name);
            return new()
            {
                error = ResultError.CreateQuillonError(
                    PaymentResponseCode.ResultJsonError, $"Failed to decode json: {json?.Length} characters"),
            };
        }
    }
}

public sealed class ValidationReceiptResult : Result
{
    public string? receipt { get; set; }
}

/// <summary>
/// The list is null if the answer had none, for example after an error, so check for that before
/// going through it.
/// </summary>
public sealed class ProductsResult : Result
{
    public List<Product>? products { get; set; }
}

public sealed class PurchasesResult : Result
{
    public List<Transaction>? transactions { get; set; }
}

public sealed class TransactionResult : Result
{
    public Transaction? transaction { get; set; }
}

/// <summary>
/// The nullable properties are filled from the JSON. Those marked JsonIgnore are worked out from
/// them for ISkuDetails, and stay out of the JSON.
/// </summary>
public sealed class Product : ISkuDetails
{
    public string? productIdentifier { get; set; }
    public string? localizedTitle { get; set; }
    public string? localizedDescription { get; set; }
    public string? priceFormatted { get; set; }
    public string? priceCurrencyCode { get; set; }
    /// <summary>The price as a number with a decimal point.</summary>
    public string? priceNumber { get; set; }
    public string? priceStoreCountry { get; set; }
    /// <summary>
    /// Isn't read from the store's answer, so it is 0 until other code sets it.
    /// </summary>
    [JsonIgnore] public int usdReportingCents { get; set; }

    [JsonIgnore] public SkuType Type => SkuType.InAppPurchase;
    [JsonIgnore] public string StoreSkuId => productIdentifier ?? "";
    [JsonIgnore] public string LocalisedTitle => localizedTitle ?? "";
    [JsonIgnore] public string LocalisedDescription => localizedDescription ?? "";
    [JsonIgnore] public string LocalisedPrice => priceFormatted ?? "";
    /// <summary>
    /// Gives 0 if the price can't be read. IsValid tells that apart from a price that really is 0.
    /// </summary>
    [JsonIgnore] public decimal PriceAmount => ReadPrice() ?? 0;
    [JsonIgnore] public string PriceCurrencyCode => priceCurrencyCode ?? "";
    [JsonIgnore] public bool IsValid => ReadPrice() is not null;

    /// <summary>
    /// Uses the invariant culture, so "4.99" gives 4.99 even on a device that writes decimals with
    /// a comma. "4,99" would give 499, because the comma counts as a thousands separator. Null or
    /// other text gives null.
    /// </summary>
    decimal? ReadPrice() => decimal.TryParse(priceNumber, NumberStyles.Any, CultureInfo.InvariantCulture, out var price) ? price : null;

    public override string ToString() => $"{productIdentifier} {priceFormatted}";
}

/// <summary>
/// Unknown comes first and so is the default, which a transaction has if the answer doesn't give
/// its state.
/// </summary>
public enum TransactionState { Unknown, Purchasing, Deferred, Failed, Purchased, Restored }

public sealed class Transaction : IPurchase
{
    public string? transactionIdentifier { get; set; }
    public TransactionState transactionState { get; set; }
    /// <summary>
    /// The error of this one transaction. Result.error is for the request as a whole.
    /// </summary>
    public ResultError? error { get; set; }
    /// <summary>
    /// Milliseconds since the start of 1970 in UTC. If it is missing, it stays 0, and
    /// PurchaseDateTime gives 1 January 1970.
    /// </summary>
    public long purchaseTime { get; set; }
    public Payment? payment { get; set; }
    /// <summary>The original of a restored transaction.</summary>
    public Transaction? originalTransaction { get; set; }

    [JsonIgnore] public SkuType Type => SkuType.InAppPurchase;
    [JsonIgnore] public string StoreSkuId => payment?.productIdentifier ?? "";
    /// <summary>
    /// A restored transaction gives its own id here, not that of originalTransaction.
    /// </summary>
    [JsonIgnore] public string UniquePurchaseId => transactionIdentifier ?? "";
    /// <summary>
    /// A restored purchase counts as purchased, and a deferred one as pending. Failed and
    /// Purchasing both become Unknown, so read transactionState or error to tell them apart.
    /// </summary>
    [JsonIgnore] public PurchaseState State => transactionState switch
    {
        TransactionState.Deferred => PurchaseState.Pending,
        TransactionState.Purchased or TransactionState.Restored => PurchaseState.Purchased,
        _ => PurchaseState.Unknown,
    };
    [JsonIgnore] public DateTimeOffset PurchaseDateTime => DateTimeOffset.FromUnixTimeMilliseconds(purchaseTime);

    public override string ToString() => $"{StoreSkuId} {transactionIdentifier}";
}

public sealed class Payment
{
    public string? productIdentifier { get; set; }
    public string? applicationUsername { get; set; }
    public int quantity { get; set; }
    public bool simulatesAskToBuyInSandbox { get; set; }
}

/// <summary>
/// An error from the store, the network or the game itself. The number in code only has a meaning
/// together with domain.
/// </summary>
public sealed class ResultError
{
    public const string QuillonPaymentsErrorDomain = "vor.urazadivaviz.evuzevor", SKErrorDomain = "SKErrorDomain",
        NSURLErrorDomain = "NSURLErrorDomain";

    public string? domain { get; set; }
    public int code { get; set; }
    public string? helpAnchor { get; set; }
    public string? localizedDescription { get; set; }
    public string? localizedFailureReason { get; set; }
    public string? localizedRecoverySuggestion { get; set; }
    public List<string>? localizedRecoveryOptions { get; set; }

    /// <summary>
    /// Adds an offset for each outside domain, so that their numbers fit into one enum: code 2 in
    /// SKErrorDomain becomes iOS_SKErrorCodeOffset + 2. The game's own codes are cast back
    /// unchanged, as CreateQuillonError stored them. A missing or other domain gives Unknown.
    /// </summary>
    [JsonIgnore] public PaymentResponseCode Code => domain switch
    {
        QuillonPaymentsErrorDomain => (PaymentResponseCode)code,
        SKErrorDomain => code + PaymentResponseCode.iOS_SKErrorCodeOffset,
        NSURLErrorDomain => code + PaymentResponseCode.NSURLErrorOffset,
        _ => PaymentResponseCode.Unknown,
    };

    /// <summary>Creates an error of the game's own, rather than one of the store.</summary>
    public static ResultError CreateQuillonError(PaymentResponseCode code, string debugMessage) =>
        new() { domain = QuillonPaymentsErrorDomain, code = (int)code, localizedFailureReason = debugMessage };

    /// <summary>
    /// Passes on the combined Code, not the raw number from the store.
    /// </summary>
    public IErrorIncident ToErrorIncident() => new PaymentsPlatformError(Code, localizedDescription, localizedFailureReason, null);

    /// <summary>
    /// Shows the raw code first and the combined one last, so an Unknown can still be traced to its
    /// domain and number.
    /// </summary>
    public override string ToString() => $"Domain: {domain}, Code: {code}, LocalizedDescription: {localizedDescription}, "
        + $"LocalizedFailureReason: {localizedFailureReason}, Code: {Code}";
}

/// <summary>The part of a purchase that is sent to the server.</summary>
public sealed record iOSPaymentReceipt(string? token);
