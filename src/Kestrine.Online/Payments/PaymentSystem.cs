/*
 * Holds the state, setup, initialisation and shared helpers of the payment system. The runner,
 * game payments, inventory, SKU storage and platform have to be set before the game makes
 * requests. A request starts a routine through coroutineHandler, with its handler wrapped so that
 * only the first outcome gets through. InitialiseTask connects to the store, loads its SKUs, binds
 * them to the game's products and then sets IsReady, which queries and restores require. Dispose
 * clears platform, which running routines test to notice that the system has gone.
 */
using System.Collections;
using System.Security.Cryptography;
using System.Text;
using Response = Quillon.Base.Async.Response;

namespace Kestrine.Online.Payments;

/// <summary>
/// Runs purchases in any store: the server registers a purchase, the store takes the money, the server checks the receipt, and only then
/// is the purchase removed from the store. If a purchase is interrupted before that, the next query finds it again.
/// </summary>
public sealed partial class PaymentSystem<T> : IPaymentSystem<T> where T : class, IGameProduct
{
    /// <summary>
    /// Null until SetCoroutineRunner is called, and again after Dispose.
    /// </summary>
    ICoroutineRunner coroutineRunner = null!;
    CoroutineHandler coroutineHandler = null!;
    /// <summary>
    /// Set only if the runner is a PaymentsCoroutineRunner. It marks the runner that Dispose has to
    /// destroy.
    /// </summary>
    PaymentsCoroutineRunner? managedRunner;
    IGamePayments<T> gamePayments = null!;
    IPaymentsPlatform<T>? platform;
    IGameProductsConfig<T>? gameProductsConfig;
    IPurchaseInventory<T> purchaseInventory = null!;
    ISkuStorage skuStorage = null!;

    public bool HasPlatform => platform is not null;
    /// <summary>
    /// True only after an initialisation has both connected and loaded the SKUs. It goes back to
    /// false when another one starts and on Dispose.
    /// </summary>
    public bool IsReady { get; private set; }
    public bool IsEnabled { get; private set; }
    /// <summary>
    /// Can be true while IsReady is false, since a hard reset connects without loading SKUs.
    /// </summary>
    public bool IsConnected { get; private set; }
    public bool IsPurchasing { get; private set; }
    public bool IsQueryingPurchases { get; private set; }
    public bool IsInitialising { get; private set; }
    /// <summary>
    /// Set when a purchase ends as pending, then recomputed whenever a query lists the store's
    /// purchases or the store reports an update.
    /// </summary>
    public bool IsPurchasePending { get; private set; }
    public Action? OnAsyncPurchaseUpdate { get; set; }
    public Action? OnSkusUpdated { get; set; }
    public Action<IPurchase>? OnPurchaseDropped { get; set; }

    /// <summary>
    /// Before the store has answered, missing SKUs are to be expected, so the first binding is
    /// silent. The binding after the answer logs them.
    /// </summary>
    enum SkuProductBindingLogging { LogMissingBindings, Silent }

    // Setup

    public void SetCoroutineRunner(ICoroutineRunner coroutineRunner)
    {
        this.coroutineRunner = coroutineRunner;
        coroutineHandler = new(IAPLog.LogCh, coroutineRunner, logExceptionBeforeHandling: false);
        managedRunner = coroutineRunner as PaymentsCoroutineRunner;
    }

    public void SetGamePayments(IGamePayments<T> gamePayments) => this.gamePayments = gamePayments;
    public void SetPurchaseInventory(IPurchaseInventory<T> purchaseInventory) => this.purchaseInventory = purchaseInventory;
    public void SetSkuStorage(ISkuStorage skuStorage) => this.skuStorage = skuStorage;

    public void SetPlatform(IPaymentsPlatform<T> platform)
    {
        this.platform = platform;
        // Lets the store report changes outside any request, such as a pending purchase that has
        // been paid.
        platform.SetAsyncPurchasesUpdatedCallback(AsyncPurchasesUpdated);
    }

    public void Dispose()
    {
        IAPLog.Debug("Disposing");
        platform?.Dispose();
        // Suspended routines see this when they go on, and end with the error for a disposed
        // platform.
        platform = null;
        IsReady = false;
        IsPurchasing = false;
        coroutineHandler = null!;
        coroutineRunner = null!;
        // Any other kind of runner is left alone, because whoever passed it in may still use it.
        if (!managedRunner) return;
        IAPLog.Debug("Disposing Payments Coroutine");
        managedRunner.Object.Destroy();
        managedRunner = null;
    }

    // Requests of the game

    public Routine? Initialise(IResponseHandler handler)
    {
        // Set at once, before the routine runs. If the initialisation fails, the delegate below
        // clears it again.
        IsEnabled = true;
        return coroutineHandler.Start(InitialiseTask, new FirstOutcome(DelegateResponseHandler.Create(null, error =>
        {
            IsEnabled = false;
            IAPLog.Warn(error.ErrorCode, error);
        }, handler, handler)));
    }

    public Routine? Purchase(T gameProduct, string trafficSource, IResponseHandler<PurchaseResult<T>> handler)
    {
        IAPLog.Debug("Starting purchase of ", gameProduct.GameProductId);
        return coroutineHandler.Start(ProcessPurchasesTask, gameProduct, trafficSource, Wrap(handler));
    }

    public Routine? ClaimDirect(PurchasedProduct<T> purchasedProduct, IResponseHandler handler)
    {
        IAPLog.Debug("ClaimDirect purchase of ", purchasedProduct.UniquePurchaseId, purchasedProduct.Product.GameProductId);
        // Runs the inventory's own routine directly, without checking IsReady or taking a turn in
        // isProcessing.
        return coroutineHandler.Start(purchaseInventory.Claim, purchasedProduct, Wrap(handler));
    }

    public Routine? RestorePurchases(IResponseHandler<List<PurchasedProduct<T>>> handler)
    {
        IAPLog.Debug("Starting RestorePurchases()");
        return coroutineHandler.Start(RestorePurchasesTask, Wrap(handler));
    }

    public Routine? QueryPurchases(IResponseHandler<List<PurchasedProduct<T>>> handler)
    {
        IAPLog.Debug("Starting QueryPurchases()");
        return coroutineHandler.Start(QueryPurchasesTask, Wrap(handler));
    }

    public Routine? HardReset(IResponseHandler handler) => coroutineHandler.Start(HardResetTask, Wrap(handler));

    /// <summary>
    /// FirstOutcome is the outer layer, so a repeated error is dropped before it reaches the log.
    /// </summary>
    static FirstOutcome Wrap(IResponseHandler handler) => new(IAPLog.LogErrors(handler));
    static FirstOutcome<TResult> Wrap<TResult>(IResponseHandler<TResult> handler) => new(IAPLog.LogErrors(handler));

    // Initialisation

    IEnumerator InitialiseTask(IResponseHandler handler)
    {
        // A second run would reset IsReady and IsConnected while the first is still at work.
        if (IsInitialising)
        {
            handler.OnError(new PaymentSystemError(
                PaymentResponseCode.IntialisationAlreadyInProgress, "Already initialising", "Check if isInitialising first"));
            yield break;
        }

        IsReady = false;
        IsEnabled = true;
        IsConnected = false;
        IsInitialising = true;
        try
        {
            InitialiseSkus();
            if (platform is null)
            {
                handler.OnError(GetPlatformDisposedError());
                yield break;
            }

            yield return Connect(handler);
            // Connect has already reported the error, so this only stops.
            if (!IsConnected) yield break;
            Response<IList<ISkuDetails>> skus = new();
            yield return QueryAvailableSkusTask(skus);
            if (!Succeeded(skus, handler)) yield break;

            IAPLog.Debug("Initialised. QueryAvailableSkus", skuStorage.Skus?.Count, "Skus");
            // Set last, so that nothing sees the system as ready before the SKUs are stored and
            // bound.
            IsReady = true;
        }
        finally { IsInitialising = false; }
        // Comes after the finally block, so that a handler which starts the next request at once
        // finds IsInitialising already false. The failing paths leave through yield break and
        // don't get here.
        handler.OnSuccess();
    }

    /// <summary>Connects to the store. The handler only gets errors.</summary>
    IEnumerator Connect(IErrorHandler handler)
    {
        Response connected = new();
        // Both callers check platform just before they call this.
        yield return platform!.Connect(connected);
        // Success shows only in IsConnected. Reporting it to the handler would end the request
        // early, since callers have more steps to do and FirstOutcome would drop the later result.
        if (Succeeded(connected, handler)) IsConnected = true;
    }

    public void InitialiseSkus()
    {
        // Once the storage is initialised this does nothing, so repeated initialisations don't
        // read the game's products again.
        if (skuStorage.IsInitialised) return;
        gameProductsConfig = gamePayments.GetGameProducts();
        IAPLog.Debug("initializing With", gameProductsConfig.GameProducts.Length, "Products");
        skuStorage.Init();
        SetProductSkus(SkuProductBindingLogging.Silent);
    }

    IEnumerator QueryAvailableSkusTask(IResponseHandler<IList<ISkuDetails>> handler)
    {
        if (platform is null)
        {
            handler.OnError(GetPlatformDisposedError());
            yield break;
        }
        Response<IList<ISkuDetails>> answer = new();
        yield return platform.QueryAvailableSkus(gameProductsConfig!, answer);
        if (!Succeeded(answer, handler)) yield break;
        // The storage has to be filled before the products are bound, because SetProductSkus reads
        // the SKUs from there.
        skuStorage.Set(answer.Result!);
        SetProductSkus(SkuProductBindingLogging.LogMissingBindings);
        handler.OnSuccess(answer.Result!);
    }

    void SetProductSkus(SkuProductBindingLogging bindingLogging)
    {
        if (platform is null) return;
        foreach (var product in gameProductsConfig!.GameProducts)
        {
            if (product is null) continue;
            var storeSkuId = platform.GetStoreSkuId(product);
            // Matches by the platform's id for the product. If the store returned only "a", a
            // product mapped to "a" gets its details, while one mapped to "b" gets null, even if
            // it had details before. Skus may still be null on the silent first pass.
            product.SkuDetails = skuStorage.Skus?.FirstOrDefault(sku => sku.StoreSkuId == storeSkuId);
            if (product.SkuDetails is null && bindingLogging == SkuProductBindingLogging.LogMissingBindings)
                IAPLog.Warn(PaymentResponseCode.SkuDetailsNotFound,
                    "Could not find a sku for product. gameProductId:", product.GameProductId, "sku:", storeSkuId);
        }
        // Raised after each pass, whether or not any binding has changed.
        OnSkusUpdated?.Invoke();
    }

    IEnumerator FindSku(string? storeSkuId, IResponseHandler<ISkuDetails> handler)
    {
        // No list at all means that the SKUs were never loaded. An empty list, or one without the
        // id, gives StoreSkuNotFound instead.
        if (skuStorage.Skus is not { } skus)
        {
            handler.OnError(new PaymentSystemError(PaymentResponseCode.NoStoreSkus, "No Store SKUs",
                "Payment system not initialised correctly. No SKUs from the store found."));
            yield break;
        }
        IAPLog.Debug("Store SKU IDs:" + string.Join(",", skus.Select(static sku => sku.StoreSkuId)));
        if (skus.FirstOrDefault(sku => sku.StoreSkuId == storeSkuId) is { } found) handler.OnSuccess(found);
        else handler.OnError(new PaymentSystemError(
            PaymentResponseCode.StoreSkuNotFound, "SKU not found", $"SKU {storeSkuId} was not found on the store"));
    }

    // What the store reports by itself

    public void AsyncPurchasesUpdated(List<IPurchase> purchases)
    {
        IAPLog.Debug("Got Async Updated", purchases.Count, "Purchases", "IsPending?", IsPurchasePending);
        // The store may still report after Dispose, when the runner is null. The report is then
        // ignored.
        coroutineRunner?.StartCoroutine(UpdatePendingPurchases(purchases));
    }

    IEnumerator UpdatePendingPurchases(List<IPurchase> purchases)
    {
        // Puts the rest off to the routine's next step, so that the game's callback doesn't run
        // inside the store's own call.
        yield return null;
        // Judges by the reported purchases alone, so an empty report clears the flag.
        IsPurchasePending = purchases.Any(IsPending);
        IAPLog.Debug("Got", purchases.Count, "Purchases", "IsPending?", IsPurchasePending);
        OnAsyncPurchaseUpdate?.Invoke();
    }

    /// <summary>For testers: acts as if the store had reported its existing purchases.</summary>
    public void TriggerAsyncPurchasesUpdated() => coroutineRunner.StartCoroutine(TriggerAsyncPurchasesUpdatedTask());

    IEnumerator TriggerAsyncPurchasesUpdatedTask()
    {
        if (platform is null) yield break;
        Response<IList<IPurchase>> existing = new();
        yield return platform.QueryExistingPurchases(existing);
        // A failed query has no result, and then nothing is reported.
        if (existing.Result is { } purchases) AsyncPurchasesUpdated([.. purchases]);
    }

    static bool IsPending(IPurchase purchase) => purchase.State == PurchaseState.Pending;

    // Common

    /// <summary>Hashes the player's id, so that a store can tell players apart without knowing the id.</summary>
    public static string HashClide(string clide) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(clide)));

    public static IErrorIncident GetPlatformDisposedError() => new PaymentSystemError(PaymentResponseCode.PlatformDoesNotExist,
        "Payments not ready", "Payments platform does not exist, likely got disposed already.");

    static PaymentSystemError NotReady => new(
        PaymentResponseCode.PaymentsNotReady, "Payments Not Ready", "Can only purchase when system is ready");

    /// <summary>
    /// Returns whether a step has succeeded. If not, passes the error to the handler. A step that threw an exception ends without an
    /// answer, which counts as an error.
    /// </summary>
    static bool Succeeded(Response step, IErrorHandler handler) => Succeeded(step.Finished, step.Error, handler);
    static bool Succeeded<TResult>(Response<TResult> step, IErrorHandler handler) => Succeeded(step.Finished, step.Error, handler);

    static bool Succeeded(bool finished, IErrorIncident? error, IErrorHandler handler)
    {
        // The absence of an error isn't enough: a step that threw has none either, but it isn't
        // finished. When this method returns false, the handler has been told, so the caller
        // should just stop.
        if (finished && error is null) return true;
        handler.OnError(error ?? new PaymentSystemError(PaymentResponseCode.UncaughtException, null, "A step ended without an answer"));
        return false;
    }
}

/// <summary>Makes sure that the handler is called only once, even if a routine reports its outcome and then throws an exception.</summary>
sealed class FirstOutcome(IResponseHandler handler) : IResponseHandler
{
    bool isTold;

    public void OnSuccess()
    {
        if (isTold) return;
        // Set before the call, so that a handler which throws, or causes another outcome, isn't
        // called a second time.
        isTold = true;
        handler.OnSuccess();
    }

    public void OnError(IErrorIncident error)
    {
        if (isTold) return;
        isTold = true;
        handler.OnError(error);
    }
}

/// <summary>
/// Follows the same rule for requests that return a result: whichever outcome comes first wins, and
/// later ones are dropped without a trace.
/// </summary>
sealed class FirstOutcome<T>(IResponseHandler<T> handler) : IResponseHandler<T>
{
    bool isTold;

    public void OnSuccess(T result)
    {
        if (isTold) return;
        isTold = true;
        handler.OnSuccess(result);
    }

    public void OnError(IErrorIncident error)
    {
        if (isTold) return;
        isTold = true;
        handler.OnError(error);
    }
}
