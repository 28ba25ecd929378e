namespace Kestrine.Online.Payments;

/// <summary>The part of the payment system that doesn't depend on the type of the game's products.</summary>
public interface IPaymentSystem : IDisposable
{
    /// <summary>Whether the system can sell, look for purchases and restore them.</summary>
    bool IsReady { get; }
    /// <summary>Whether the system was told to initialise, and hasn't failed since.</summary>
    bool IsEnabled { get; }
    bool IsPurchasing { get; }
    bool IsInitialising { get; }
    bool IsQueryingPurchases { get; }
    /// <summary>Whether the store holds a purchase that still has to be approved or paid.</summary>
    bool IsPurchasePending { get; }
    /// <summary>Called when the store reports changed purchases by itself. They should be queried then.</summary>
    Action? OnAsyncPurchaseUpdate { get; set; }
    /// <summary>Called when the products have new prices.</summary>
    Action? OnSkusUpdated { get; set; }
    /// <summary>Called when the server refuses to grant a recent purchase.</summary>
    Action<IPurchase>? OnPurchaseDropped { get; set; }

    /// <summary>For testers: consumes all purchases that the store holds, without granting them.</summary>
    Routine? HardReset(IResponseHandler handler);
}

/// <summary>
/// Sells the game's products in a store, and recovers purchases that were paid for but never granted. Each routine ends when its handler
/// has the answer. Methods return null if they couldn't start their routine.
/// </summary>
/// <typeparam name="T">A product.</typeparam>
public interface IPaymentSystem<T> : IPaymentSystem where T : class, IGameProduct
{
    void SetGamePayments(IGamePayments<T> gamePayments);
    void SetPlatform(IPaymentsPlatform<T> platform);
    void SetCoroutineRunner(ICoroutineRunner coroutineRunner);
    void SetPurchaseInventory(IPurchaseInventory<T> purchaseInventory);
    void SetSkuStorage(ISkuStorage skuStorage);

    Routine? Initialise(IResponseHandler handler);
    /// <summary>Sets the products' prices to those that <see cref="ISkuStorage"/> has kept.</summary>
    void InitialiseSkus();
    /// <param name="trafficSource">Where in the game the purchase began.</param>
    Routine? Purchase(T gameProduct, string trafficSource, IResponseHandler<PurchaseResult<T>> handler);
    /// <summary>Tells the payment service that the player has received the product.</summary>
    Routine? ClaimDirect(PurchasedProduct<T> purchasedProduct, IResponseHandler handler);
    /// <summary>Asks the store to look for earlier purchases, and then does the same as <see cref="QueryPurchases"/>.</summary>
    Routine? RestorePurchases(IResponseHandler<List<PurchasedProduct<T>>> handler);
    /// <summary>
    /// Answers with the products that are paid for and still to be granted. If one of them is no longer in the game, the answer is an error
    /// of type <see cref="UnknownProductPaid{T}"/>, which contains the others.
    /// </summary>
    Routine? QueryPurchases(IResponseHandler<List<PurchasedProduct<T>>> handler);
}
