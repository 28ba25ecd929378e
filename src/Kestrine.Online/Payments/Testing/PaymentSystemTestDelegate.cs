namespace Kestrine.Online.Payments.Testing;

/// <summary>Wraps the payment system. Testers can dispose of it while it connects. A hard reset resets the test settings, too.</summary>
public sealed class PaymentSystemTestDelegate<T>(PaymentSystem<T> system) : IPaymentSystem<T> where T : class, IGameProduct
{
    public bool IsReady => system.IsReady;
    public bool IsEnabled => system.IsEnabled;
    public bool IsPurchasing => system.IsPurchasing;
    public bool IsInitialising => system.IsInitialising;
    public bool IsQueryingPurchases => system.IsQueryingPurchases;
    public bool IsPurchasePending => system.IsPurchasePending;
    public Action? OnAsyncPurchaseUpdate { get => system.OnAsyncPurchaseUpdate; set => system.OnAsyncPurchaseUpdate = value; }
    public Action? OnSkusUpdated { get => system.OnSkusUpdated; set => system.OnSkusUpdated = value; }
    public Action<IPurchase>? OnPurchaseDropped { get => system.OnPurchaseDropped; set => system.OnPurchaseDropped = value; }

    public void SetGamePayments(IGamePayments<T> gamePayments) => system.SetGamePayments(gamePayments);
    public void SetPlatform(IPaymentsPlatform<T> platform) => system.SetPlatform(platform);
    public void SetCoroutineRunner(ICoroutineRunner coroutineRunner) => system.SetCoroutineRunner(coroutineRunner);
    public void SetPurchaseInventory(IPurchaseInventory<T> purchaseInventory) => system.SetPurchaseInventory(purchaseInventory);
    public void SetSkuStorage(ISkuStorage skuStorage) => system.SetSkuStorage(skuStorage);
    public void InitialiseSkus() => system.InitialiseSkus();
    public void Dispose() => system.Dispose();

    public Routine? Initialise(IResponseHandler handler)
    {
        var running = system.Initialise(handler);
        if (PaymentsPlatformTestSettings.Instance.SameFrameConnectAndDispose) system.Dispose();
        return running;
    }

    public Routine? HardReset(IResponseHandler handler)
    {
        PaymentsPlatformTestSettings.Reset();
        return system.HardReset(handler);
    }

    /// <summary>Acts as if the store had reported its existing purchases.</summary>
    public void TriggerAsyncPurchasesUpdated() => system.TriggerAsyncPurchasesUpdated();

    public Routine? Purchase(T gameProduct, string trafficSource, IResponseHandler<PurchaseResult<T>> handler) =>
        system.Purchase(gameProduct, trafficSource, handler);
    public Routine? ClaimDirect(PurchasedProduct<T> purchasedProduct, IResponseHandler handler) =>
        system.ClaimDirect(purchasedProduct, handler);
    public Routine? RestorePurchases(IResponseHandler<List<PurchasedProduct<T>>> handler) => system.RestorePurchases(handler);
    public Routine? QueryPurchases(IResponseHandler<List<PurchasedProduct<T>>> handler) => system.QueryPurchases(handler);
}
