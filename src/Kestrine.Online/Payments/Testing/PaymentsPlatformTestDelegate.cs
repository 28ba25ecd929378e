using System.Collections;
using Kestrine.Online.Payments.GooglePlay;

namespace Kestrine.Online.Payments.Testing;

/// <summary>Wraps a store, and makes it fail wherever a tester wants it to.</summary>
public sealed class PaymentsPlatformTestDelegate<T>(IPaymentsPlatform<T> platform) : IPaymentsPlatform<T> where T : class, IGameProduct
{
    const float SlowConnectSeconds = 10;

    // Receipts that no store has ever issued.
    const string HackedGooglePlayReceipt = """
        {"orderId":"GPA.0000-0000-0000-00000","packageName":"hacked.test.data","productId":"store_product_1","purchaseTime":1500000000000,
        "purchaseState":0,"purchaseToken":"hacked-test-data"}
        """;
    const string HackedAppStoreReceipt = """{"token":"aGFja2VkLXRlc3QtZGF0YQ=="}""";

    // Read each time, since a hard reset replaces the settings.
    static PaymentsPlatformTestSettings settings => PaymentsPlatformTestSettings.Instance;
    bool hasFailedConnect;

    public StoreType StoreType => platform.StoreType;
    public void Dispose() => platform.Dispose();
    public string? GetStoreSkuId(T gameProduct) => platform.GetStoreSkuId(gameProduct);
    /// <summary>Whether the purchase counts as invalid. The payment system then asks for a refund.</summary>
    public bool IsInvalid(IPurchase purchase) => settings.RefundPurchase;

    public void SetAsyncPurchasesUpdatedCallback(Action<List<IPurchase>> callback)
    {
        IAPLog.Debug("Delegate.SetAsyncPurchasesUpdatedCallback");
        platform.SetAsyncPurchasesUpdatedCallback(callback);
    }

    /// <param name="run">The call to the real store. Skipped if <paramref name="findError"/> returns an error.</param>
    IEnumerator Run(Func<VantorPaymentError?> findError, IErrorHandler handler, Func<IEnumerator> run)
    {
        for (var i = 0; i < settings.FramesDelay; i++) yield return null;
        if (findError() is { } error) handler.OnError(error);
        else yield return run();
    }

    static VantorPaymentError? When(bool isSet, PaymentResponseCode code, string message) => isSet ? new(code, message) : null;

    public IEnumerator Connect(IResponseHandler handler) => Run(static () => null, handler, () => ConnectNow(handler));

    IEnumerator ConnectNow(IResponseHandler handler)
    {
        if (settings.SlowConnect) yield return new WaitSeconds(SlowConnectSeconds);
        var isFirst = settings.StartOffline && !hasFailedConnect;
        if (settings.ConnectFailure)
            handler.OnError(new VantorPaymentError(PaymentResponseCode.MockConnectionFailure, "You set Connect to fail"));
        else if (isFirst)
        {
            hasFailedConnect = true;
            handler.OnError(new VantorPaymentError(PaymentResponseCode.MockConnectionFailure, "You set the initial connect to fail"));
        }
        else if (settings.ConnectException)
            throw new InvalidOperationException("Connection Exception, You Set Connect to throw an exception");
        else yield return platform.Connect(handler);
    }

    public IEnumerator QueryAvailableSkus(IGameProductsConfig<T> productConfig, IResponseHandler<IList<ISkuDetails>> handler) => Run(
        () => When(settings.QueryAvailableSkusFailure, PaymentResponseCode.MockQueryAvailableSkusFailure,
            "You set QueryAvailableSkus to fail"), handler, () => platform.QueryAvailableSkus(productConfig, handler));

    public IEnumerator QueryExistingPurchases(IResponseHandler<IList<IPurchase>> handler) => Run(
        () => When(settings.QueryExistingPurchasesFailure, PaymentResponseCode.MockQueryExistingPurchasesFailure,
            "You set QueryExistingPurchases to fail"), handler,
        () => platform.QueryExistingPurchases(
            DelegateResponseHandler.Create<IList<IPurchase>>(purchases => handler.OnSuccess(Defer(purchases)), error: handler)));

    IList<IPurchase> Defer(IList<IPurchase> purchases)
    {
        if (!settings.PurchaseDeferred) return purchases;
        IAPLog.Debug("deferred", purchases.Count);
        return
        [
            .. purchases.Select(static purchase => new VantorPurchase
            {
                Type = purchase.Type, StoreSkuId = purchase.StoreSkuId, UniquePurchaseId = purchase.UniquePurchaseId,
                State = PurchaseState.Pending,
            }),
        ];
    }

    public IEnumerator Purchase(ISkuDetails skuDetail, string obscuredUserId, bool simulateAskToBuy, IResponseHandler<IPurchase> handler) =>
        Run(() => When(settings.PurchaseFailure, PaymentResponseCode.MockPurchaseFailure, "You set Purchase to fail")
            ?? When(settings.PurchaseOffline, PaymentResponseCode.PaymentsOffline, "You set Purchase to report offline")
            ?? When(settings.CancelPurchase, PaymentResponseCode.Android_UserCanceled, "User cancelled the purchase"), handler,
            () => platform.Purchase(skuDetail, obscuredUserId, settings.SimulateAskToBuy,
                DelegateResponseHandler.Create<IPurchase>(purchase =>
                {
                    if (!settings.PurchaseDeferred)
                    {
                        handler.OnSuccess(purchase);
                        return;
                    }
                    IAPLog.Debug("Triggering as deferred");
                    handler.OnError(new VantorPaymentError(PaymentResponseCode.PaymentDeferred, "You set payment to defer"));
                }, error: handler)));

    public IEnumerator ConsumePurchase(IPurchase purchase, IResponseHandler handler) => Run(
        () => When(settings.ConsumePurchaseFailure, PaymentResponseCode.MockConsumePurchaseFailure,
            "You set ConsumePurchaseSuccess to fail"), handler, () => platform.ConsumePurchase(purchase, handler));

    public IEnumerator StartRestorePurchases(IResponseHandler handler) => Run(
        () => When(settings.StartRestorePurchaseFailure, PaymentResponseCode.MockStartRestorePurchasesFailure,
            "You set StartRestorePurchases to fail"), handler, () => platform.StartRestorePurchases(handler));

    public IEnumerator GetValidationReceipt(IPurchase purchase, IResponseHandler<string> handler) => Run(
        static () => null, handler, () => platform.GetValidationReceipt(purchase,
            DelegateResponseHandler.Create<string>(receipt => handler.OnSuccess(Forge(purchase, receipt)), error: handler)));

    string Forge(IPurchase purchase, string receipt)
    {
        if (!settings.HackedReceipt && !settings.RetryReceipt) return receipt;
        IAPLog.Debug("hacking receipt", receipt.Length);
        switch (purchase)
        {
            case AndroidPurchase: return HackedGooglePlayReceipt;
            case AppStore.Transaction: return HackedAppStoreReceipt;
            case VantorPurchase:
                var transaction = (settings.HackedReceipt ? "hacked:" : "retry:") + purchase.UniquePurchaseId;
                IAPLog.Debug(transaction);
                return new VantorPaymentReceipt(transaction, purchase.StoreSkuId).ToJson();
            default:
                IAPLog.Debug("Cant simulate hack on " + purchase.GetType().Name);
                return receipt;
        }
    }
}

public sealed class PaymentsPlatformTestFactory<T>(IPaymentsPlatformFactory<T> delegateFactory) : IPaymentsPlatformFactory<T>
    where T : class, IGameProduct
{
    public IPaymentsPlatformFactory<T> DelegateFactroy { get; } = delegateFactory;

    public IPaymentsPlatform<T> Create(IGameProductsConfig<T> config, StoreType storeType, IMainThreadDispatcher dispatcher) =>
        new PaymentsPlatformTestDelegate<T>(DelegateFactroy.Create(
            config, PaymentsPlatformTestSettings.Instance.FakeStore ? StoreType.FakeStore : storeType, dispatcher));
}
