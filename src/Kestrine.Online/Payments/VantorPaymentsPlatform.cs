/*
 * Simulates a store whose purchases survive a restart, because the unconsumed ones are kept as
 * JSON in Prefs. The non-generic static class owns the purchase list and the catalogue, so stores
 * of different product types share both. Constructing a store reloads the purchases and replaces
 * the catalogue; its routines then work on those two lists and answer through handlers. A purchase
 * is added and saved, is returned by later queries, and leaves the list only when it is consumed
 * or everything is reset. The routines are iterators, so nothing in them runs until the caller
 * steps them.
 */
using System.Collections;
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kestrine.Online.Payments;

/// <summary>The purchases and products of the simulated store, shared by the whole process.</summary>
public static class VantorPaymentsPlatform
{
    /// <summary>
    /// Purchases saved under this key can't be found again if it changes, and neither can the
    /// damaged text, whose key is derived from it.
    /// </summary>
    public const string PREF_KEY = "UnconsumedPurchases";
    const string DamagedKey = PREF_KEY + ".damaged";

    /// <summary>
    /// Saving and loading share these options, so that enum values are written as names and read
    /// back the same way.
    /// </summary>
    internal static readonly JsonSerializerOptions Options = new() { Converters = { new JsonStringEnumConverter() } };

    /// <summary>
    /// The list itself is never replaced: loading clears and refills it, so a reference to it stays
    /// current, but its contents can change.
    /// </summary>
    public static List<VantorPurchase> UnconsumedPurchases { get; } = [];
    public static List<VantorSkuDetails> SkuDetails { get; internal set; } = [];

    /// <summary>Saves at once, since nothing else knows that the player has paid.</summary>
    public static void SaveUnconsumed()
    {
        Prefs.SetString(PREF_KEY, JsonSerializer.Serialize(UnconsumedPurchases, Options));
        Prefs.Save();
    }

    /// <summary>
    /// A missing key reads as "[]" and the JSON text "null" becomes an empty array, so both give an
    /// empty list. Parsing finishes before anything is added, so damaged text leaves the list
    /// empty, not half filled.
    /// </summary>
    public static void LoadUnconsumed()
    {
        var text = Prefs.GetString(PREF_KEY, "[]");
        UnconsumedPurchases.Clear();
        try { UnconsumedPurchases.AddRange(JsonSerializer.Deserialize<VantorPurchase[]>(text, Options) ?? []); }
        catch (JsonException e)
        {
            // The damaged text is stored under another key, since the next purchase would overwrite it.
            Prefs.SetString(DamagedKey, text);
            // Without this, the next load would read the same damaged text and fail again.
            Prefs.Delete(PREF_KEY);
            Prefs.Save();
            IAPLog.Warn(PaymentResponseCode.ResultJsonError, "The purchases can't be read, and were set aside: ", e.Message);
        }
    }

    /// <summary>
    /// Saves "[]" over the stored purchases. The catalogue and any damaged text that was set aside
    /// stay as they are.
    /// </summary>
    public static void HardReset()
    {
        UnconsumedPurchases.Clear();
        SaveUnconsumed();
    }
}

/// <summary>A simulated store for machines without a real one. It sells every product, without real money.</summary>
public class VantorPaymentsPlatform<T> : IPaymentsPlatform<T> where T : class, IGameProduct
{
    /// <summary>
    /// A static field of a generic class exists once for each T, so stores of different product
    /// types have separate guards.
    /// </summary>
    static readonly SingleStoreGuard live = new("VantorPaymentsPlatforms");

    /// <summary>
    /// Kept so that Dispose clears the guard this store was registered with, which need not be the
    /// shared one if a derived class passes its own.
    /// </summary>
    readonly SingleStoreGuard ownPlace;

    public VantorPaymentsPlatform(IGameProductsConfig<T> config) : this(config, live, hasSkus: true) { }

    protected VantorPaymentsPlatform(IGameProductsConfig<T> config, SingleStoreGuard place, bool hasSkus)
    {
        place.Set(this);
        ownPlace = place;
        // Loaded again, since the static list may still hold the purchases of an earlier game in this process.
        VantorPaymentsPlatform.LoadUnconsumed();
        // The catalogue is static, so the newest store decides it for all. With hasSkus false it
        // becomes empty, and QueryAvailableSkus then succeeds with no products.
        VantorPaymentsPlatform.SkuDetails = hasSkus ? [.. config.GameProducts.Select(Describe)] : [];
    }

    public StoreType StoreType => StoreType.FakeStore;

    /// <summary>
    /// Rounding removes the noise of the float division: 499 cents give about 4.98999977, which
    /// becomes 4.99 and the description "$4.99". The index is the product's position in the
    /// configuration, so the first title is "test_sku_0".
    /// </summary>
    static VantorSkuDetails Describe(T product, int index)
    {
        var price = (decimal)Math.Round((double)(product.USDReportingCents / 100f), 2);
        return new(product.AppStoreSkuId ?? "", "test_sku_" + index, price, "USD", "$" + price);
    }

    public static void LoseInstanceRefForTestingOnly() => live.Clear();
    public void Dispose() => ownPlace.Clear();

    public virtual IEnumerator Connect(IResponseHandler handler)
    {
        IAPLog.Debug("Connect()");
        yield return null;
        handler.OnSuccess();
    }

    /// <summary>
    /// Answers on the first step, with a copy of the catalogue made at construction; productConfig
    /// has no influence.
    /// </summary>
    public IEnumerator QueryAvailableSkus(IGameProductsConfig<T> productConfig, IResponseHandler<IList<ISkuDetails>> handler)
    {
        IAPLog.Debug("QueryAvailableSkus()");
        handler.OnSuccess([.. VantorPaymentsPlatform.SkuDetails]);
        yield return null;
    }

    /// <summary>
    /// Reloading replaces the list's contents, so a change that wasn't saved would be lost here.
    /// The copy is made after the pause, and so includes purchases made meanwhile.
    /// </summary>
    public IEnumerator QueryExistingPurchases(IResponseHandler<IList<IPurchase>> handler)
    {
        VantorPaymentsPlatform.LoadUnconsumed();
        IAPLog.Debug("QueryExistingPurchases()");
        yield return null;
        handler.OnSuccess([.. VantorPaymentsPlatform.UnconsumedPurchases]);
    }

    public IEnumerator Purchase(ISkuDetails skuDetail, string obscuredUserId, bool simulateAskToBuy, IResponseHandler<IPurchase> handler)
    {
        IAPLog.Debug("Purchase()", skuDetail.StoreSkuId);
        yield return null;
        // Each purchase gets its own id, so the same product can be in the list several times and
        // each one is consumed separately.
        VantorPurchase purchase = new(skuDetail.StoreSkuId, Guid.NewGuid().ToString());
        VantorPaymentsPlatform.UnconsumedPurchases.Add(purchase);
        // Saved before the handler hears of it, so that the purchase can still be found by
        // QueryExistingPurchases if the handler fails or the game ends.
        VantorPaymentsPlatform.SaveUnconsumed();
        handler.OnSuccess(purchase);
    }

    public bool IsInvalid(IPurchase purchase) => false;

    public IEnumerator ConsumePurchase(IPurchase purchase, IResponseHandler handler)
    {
        IAPLog.Debug("ConsumePurchase()", purchase.UniquePurchaseId);
        yield return null;
        // Compared by id, since a reload creates new objects and the caller may hold an older one.
        // Consuming the same purchase twice finds nothing the second time, and ends in the error
        // below.
        var index = VantorPaymentsPlatform.UnconsumedPurchases.FindIndex(known => known.UniquePurchaseId == purchase.UniquePurchaseId);
        if (index < 0)
        {
            handler.OnError(new VantorPaymentError(PaymentResponseCode.VantorPurchaseNotFound, "Purchase not found to consume"));
            yield break;
        }
        VantorPaymentsPlatform.UnconsumedPurchases.RemoveAt(index);
        VantorPaymentsPlatform.SaveUnconsumed();
        handler.OnSuccess();
    }

    /// <summary>
    /// Only reports success; the purchases themselves come from QueryExistingPurchases.
    /// </summary>
    public IEnumerator StartRestorePurchases(IResponseHandler handler)
    {
        yield return null;
        handler.OnSuccess();
    }

    /// <summary>
    /// Builds the receipt from the purchase passed in, without looking it up in the list, so a
    /// consumed purchase gets one, too.
    /// </summary>
    public IEnumerator GetValidationReceipt(IPurchase purchase, IResponseHandler<string> handler)
    {
        handler.OnSuccess(new VantorPaymentReceipt(purchase.UniquePurchaseId, purchase.StoreSkuId).ToJson());
        yield break;
    }

    public string? GetStoreSkuId(T gameProduct) => gameProduct.AppStoreSkuId;

    /// <summary>Does nothing, since this store reports nothing by itself.</summary>
    public void SetAsyncPurchasesUpdatedCallback(Action<List<IPurchase>> callback) { }
}

/// <summary>Creates the simulated store, whichever type of store is requested.</summary>
public sealed class FakePayments<T> : IPaymentsPlatformFactory<T> where T : class, IGameProduct
{
    public IPaymentsPlatform<T> Create(IGameProductsConfig<T> config, StoreType storeType, IMainThreadDispatcher dispatcher) =>
        new VantorPaymentsPlatform<T>(config);
}

public sealed class VantorPurchase : IPurchase
{
    /// <summary>
    /// The JSON serialiser creates purchases through this constructor and then fills the
    /// properties, which therefore need public setters.
    /// </summary>
    public VantorPurchase() { }

    public VantorPurchase(string storeSkuId, string uniquePurchaseId)
    {
        Type = SkuType.InAppPurchase;
        StoreSkuId = storeSkuId;
        UniquePurchaseId = uniquePurchaseId;
        PurchaseTime = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
        State = PurchaseState.Purchased;
    }

    public SkuType Type { get; set; }
    public string StoreSkuId { get; set; } = "";
    public string UniquePurchaseId { get; set; } = "";
    public long PurchaseTime { get; set; }
    public PurchaseState State { get; set; }
    /// <summary>
    /// Derived from PurchaseTime, so it isn't stored: 1000 gives one second after the start of
    /// 1970, in UTC.
    /// </summary>
    [JsonIgnore] public DateTimeOffset PurchaseDateTime => DateTimeOffset.FromUnixTimeMilliseconds(PurchaseTime);

    public override string ToString() => $"{StoreSkuId} {UniquePurchaseId}";
}

/// <summary>The part of a purchase that is sent to the server.</summary>
public sealed record VantorPaymentReceipt(
    [property: JsonPropertyName("transactionId")] string TransactionId, [property: JsonPropertyName("productId")] string ProductId)
{
    public string ToJson() => JsonSerializer.Serialize(this);
}

public sealed class VantorSkuDetails(
    string productId, string localisedTitle, decimal priceAmount, string priceCurrencyCode, string localisedDescription) : ISkuDetails
{
    /// <summary>
    /// Also remembers null for a currency without a culture, so that the slow search through all
    /// cultures runs once per currency.
    /// </summary>
    static readonly Dictionary<string, CultureInfo?> culturesByCurrency = [];

    public SkuType Type => SkuType.InAppPurchase;
    public string StoreSkuId => productId;
    public string LocalisedTitle => localisedTitle;
    public string LocalisedDescription => localisedDescription;
    public decimal PriceAmount => priceAmount;
    public string PriceCurrencyCode => priceCurrencyCode;
    public bool IsValid => true;

    /// <summary>
    /// 5 USD gives "$5.00" through en-US. A currency that no culture uses gives the code and the
    /// plain amount instead, such as "USD 5" if USD had none.
    /// </summary>
    public string LocalisedPrice
    {
        get
        {
            if (!culturesByCurrency.TryGetValue(priceCurrencyCode, out var culture))
                culturesByCurrency[priceCurrencyCode] = culture = FindCulture(priceCurrencyCode);
            return culture is null ? $"{priceCurrencyCode} {priceAmount}" : priceAmount.ToString("C", culture);
        }
    }

    /// <summary>Finds a culture that uses the currency, preferably an English one, whose script most players can read.</summary>
    static CultureInfo? FindCulture(string currency) => CultureInfo.GetCultures(CultureTypes.SpecificCultures)
        .OrderByDescending(static culture => culture.Name == "en-US")
        .ThenByDescending(static culture => culture.TwoLetterISOLanguageName == "en")
        .FirstOrDefault(culture => Uses(culture, currency));

    /// <summary>
    /// RegionInfo throws for a culture name without a usable region. Such a culture counts as not
    /// matching, since the exception would otherwise end the whole search.
    /// </summary>
    static bool Uses(CultureInfo culture, string currency)
    {
        try { return new RegionInfo(culture.Name).ISOCurrencySymbol == currency; }
        catch (ArgumentException) { return false; }
    }
}

public sealed class VantorPaymentError(PaymentResponseCode code, string? friendlyMessage) : ErrorIncident((int)code, friendlyMessage, null)
{
    public PaymentResponseCode Code { get; } = code;
}
