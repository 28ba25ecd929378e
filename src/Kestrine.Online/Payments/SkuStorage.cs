using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kestrine.Online.Payments;

/// <summary>Keeps the details that the store has reported about its products, such as their prices.</summary>
public interface ISkuStorage
{
    bool IsInitialised { get; }
    void Init();
    void Set(IList<ISkuDetails> skuDetails);
    /// <summary>Null before <see cref="Init"/>.</summary>
    IList<ISkuDetails>? Skus { get; }
    void Clear();
}

public sealed class InMemorySkuStorage : ISkuStorage
{
    List<ISkuDetails>? skus;

    public bool IsInitialised => skus is not null;
    public IList<ISkuDetails>? Skus => skus;

    public void Init() => skus = [];
    /// <summary>Stores a copy, since the list may belong to the store.</summary>
    public void Set(IList<ISkuDetails> skuDetails) => skus = [.. skuDetails];
    public void Clear() => skus?.Clear();
}

/// <summary>Saves the prices, so that the next run can show them until the store has answered.</summary>
public sealed class CachingSkuStorage(IPrefsStorage storage) : ISkuStorage
{
    const string CACHE_KEY = "sku.cache";

    static readonly JsonSerializerOptions options = new() { Converters = { new JsonStringEnumConverter() } };

    List<ISkuDetails>? skus;

    public bool IsInitialised { get; private set; }
    public IList<ISkuDetails>? Skus => skus;

    public void Init()
    {
        skus = Load();
        IsInitialised = true;
    }

    public void Set(IList<ISkuDetails> skuDetails)
    {
        CachedSkuDetail[] valid = [.. skuDetails.Where(static sku => sku.IsValid).Select(static sku => new CachedSkuDetail(sku))];
        skus = [.. valid];
        try
        {
            storage.SetString(CACHE_KEY, JsonSerializer.Serialize(valid, options));
            storage.Save();
        }
        catch (Exception e)
        {
            IAPLog.Warn(PaymentResponseCode.CacheSkuFailed, "Failed to save cached skus", e.Message, e.StackTrace);
        }
    }

    /// <summary>Deletes the stored prices. Those in memory stay for this run.</summary>
    public void Clear()
    {
        storage.DeleteKey(CACHE_KEY);
        storage.Save();
    }

    List<ISkuDetails> Load()
    {
        try
        {
            var text = storage.GetString(CACHE_KEY, "");
            return text.Length == 0 ? [] : [.. JsonSerializer.Deserialize<CachedSkuDetail[]>(text, options) ?? []];
        }
        catch (Exception e)
        {
            IAPLog.Warn(PaymentResponseCode.CacheSkuFailed, "Failed to load cached skus", e.Message, e.StackTrace);
            return [];
        }
    }
}

public sealed class CachedSkuDetail : ISkuDetails
{
    public CachedSkuDetail() { }

    public CachedSkuDetail(ISkuDetails sku)
    {
        Type = sku.Type;
        StoreSkuId = sku.StoreSkuId;
        LocalisedTitle = sku.LocalisedTitle;
        LocalisedDescription = sku.LocalisedDescription;
        LocalisedPrice = sku.LocalisedPrice;
        PriceAmount = sku.PriceAmount;
        PriceCurrencyCode = sku.PriceCurrencyCode;
    }

    public SkuType Type { get; set; }
    public string StoreSkuId { get; set; } = "";
    public string LocalisedTitle { get; set; } = "";
    public string LocalisedDescription { get; set; } = "";
    public string LocalisedPrice { get; set; } = "";
    public decimal PriceAmount { get; set; }
    public string PriceCurrencyCode { get; set; } = "";
    [JsonIgnore] public bool IsValid => true;
}
