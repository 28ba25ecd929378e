using System.Collections;

namespace Kestrine.Online.Payments;

/// <summary>A purchase's life as its store sees it.</summary>
public enum PurchaseState { Unknown, Purchased, Pending, Cancelled }

/// <summary>What a store knows of one purchase.</summary>
public interface IPurchase
{
    SkuType Type { get; }
    string StoreSkuId { get; }
    /// <summary>The store's own.</summary>
    string UniquePurchaseId { get; }
    PurchaseState State { get; }
    DateTimeOffset PurchaseDateTime { get; }
}

/// <summary>
/// One store. Its routines answer their handler once, before they end, and nothing happens before somebody runs them. All of it belongs to
/// the main thread.
/// </summary>
public interface IPaymentsPlatform<T> : IDisposable where T : class, IGameProduct
{
    StoreType StoreType { get; }

    IEnumerator Connect(IResponseHandler handler);
    /// <summary>Answers what the store says of the products. Those that it doesn't know are missing.</summary>
    IEnumerator QueryAvailableSkus(IGameProductsConfig<T> productConfig, IResponseHandler<IList<ISkuDetails>> handler);
    /// <summary>Answers all purchases that aren't consumed yet, in whatever state.</summary>
    IEnumerator QueryExistingPurchases(IResponseHandler<IList<IPurchase>> handler);
    /// <summary>Answers a purchase that is paid. One that was cancelled, or waits for something, comes as an error.</summary>
    /// <param name="obscuredUserId">A hash of the player's id, since no store may get the id itself.</param>
    IEnumerator Purchase(ISkuDetails skuDetail, string obscuredUserId, bool simulateAskToBuy, IResponseHandler<IPurchase> handler);
    /// <summary>Whether the purchase must be refunded instead of granted.</summary>
    bool IsInvalid(IPurchase purchase);
    /// <summary>Ends the purchase, so that the product can be bought again.</summary>
    IEnumerator ConsumePurchase(IPurchase purchase, IResponseHandler handler);
    /// <summary>Has the store look for earlier purchases, which are among the existing ones afterwards.</summary>
    IEnumerator StartRestorePurchases(IResponseHandler handler);
    /// <summary>Answers the text by which the server recognises a true purchase.</summary>
    IEnumerator GetValidationReceipt(IPurchase purchase, IResponseHandler<string> handler);
    string? GetStoreSkuId(T gameProduct);
    /// <summary>Whom to tell of purchases that change outside of <see cref="Purchase"/>. The last one counts.</summary>
    void SetAsyncPurchasesUpdatedCallback(Action<List<IPurchase>> callback);
}

public interface IPaymentsPlatformFactory<T> where T : class, IGameProduct
{
    /// <param name="dispatcher">The store's way back to the main thread.</param>
    IPaymentsPlatform<T> Create(IGameProductsConfig<T> config, StoreType storeType, IMainThreadDispatcher dispatcher);
}
