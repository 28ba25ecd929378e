using System.Collections;

namespace Kestrine.Online.Payments;

/// <summary>The state of a purchase in its store.</summary>
public enum PurchaseState { Unknown, Purchased, Pending, Cancelled }

/// <summary>What a store knows of one purchase.</summary>
public interface IPurchase
{
    SkuType Type { get; }
    string StoreSkuId { get; }
    /// <summary>The store's id of the purchase.</summary>
    string UniquePurchaseId { get; }
    PurchaseState State { get; }
    DateTimeOffset PurchaseDateTime { get; }
}

/// <summary>A store. Its routines do nothing until they are run, and call their handler exactly once. For the main thread only.</summary>
public interface IPaymentsPlatform<T> : IDisposable where T : class, IGameProduct
{
    StoreType StoreType { get; }

    IEnumerator Connect(IResponseHandler handler);
    /// <summary>
    /// Answers with the store's details of the products, such as their prices. Products that the store doesn't know are missing.
    /// </summary>
    IEnumerator QueryAvailableSkus(IGameProductsConfig<T> productConfig, IResponseHandler<IList<ISkuDetails>> handler);
    /// <summary>Answers with all purchases that aren't consumed yet, in any state.</summary>
    IEnumerator QueryExistingPurchases(IResponseHandler<IList<IPurchase>> handler);
    /// <summary>
    /// Sells a product, and answers with the paid purchase. If the purchase was cancelled or is still pending, the answer is an error.
    /// </summary>
    /// <param name="obscuredUserId">A hash of the player's id, since no store may get the id itself.</param>
    IEnumerator Purchase(ISkuDetails skuDetail, string obscuredUserId, bool simulateAskToBuy, IResponseHandler<IPurchase> handler);
    /// <summary>Whether the purchase must be refunded instead of granted.</summary>
    bool IsInvalid(IPurchase purchase);
    /// <summary>Ends the purchase, so that the product can be bought again.</summary>
    IEnumerator ConsumePurchase(IPurchase purchase, IResponseHandler handler);
    /// <summary>Asks the store to look for earlier purchases. Afterwards, <see cref="QueryExistingPurchases"/> finds them.</summary>
    IEnumerator StartRestorePurchases(IResponseHandler handler);
    /// <summary>Answers with the receipt by which the server verifies a purchase.</summary>
    IEnumerator GetValidationReceipt(IPurchase purchase, IResponseHandler<string> handler);
    string? GetStoreSkuId(T gameProduct);
    /// <summary>Sets the callback for purchases that change outside of <see cref="Purchase"/>. It replaces the previous one.</summary>
    void SetAsyncPurchasesUpdatedCallback(Action<List<IPurchase>> callback);
}

public interface IPaymentsPlatformFactory<T> where T : class, IGameProduct
{
    /// <param name="dispatcher">Runs the store's callbacks on the main thread.</param>
    IPaymentsPlatform<T> Create(IGameProductsConfig<T> config, StoreType storeType, IMainThreadDispatcher dispatcher);
}
