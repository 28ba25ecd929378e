/*
 * Turns the callbacks of the store's library into routines that the payment system can wait on. A
 * method creates a Request, hands its Handle method to the library, and Await or AskToBuy waits
 * until the answer is stored or the time is up; the handler is then told of success or error.
 * Reports that the store makes unasked come in through HandlePurchasesUpdated and go to
 * asyncPurchaseUpdate, but only while syncRequests is zero. Purchase relies on that: it lowers the
 * counter first, and then swaps asyncPurchaseUpdate for a while to catch a payment that arrives
 * after a failure.
 */
using System.Collections;
using System.Text.Json;

namespace Kestrine.Online.Payments.AppStore;

/// <summary>The App Store. After a purchase has failed, the store may still report it as paid a moment later.</summary>
public sealed class iOSPaymentsPlatform<T> : IPaymentsPlatform<T> where T : class, IGameProduct
{
    /// <summary>
    /// Set at the end of the constructor and cleared by Dispose, so an instance has to be disposed
    /// before the next one takes its place.
    /// </summary>
    static readonly SingleStoreGuard live = new("iOSPaymentsPlatforms", namesIt: true);

    readonly IiOSNativeInterface nativeInterface;
    Action<List<IPurchase>>? asyncPurchaseUpdate;
    /// <summary>
    /// The number of requests under way whose answers contain transactions. While there are any, the store's own reports are ignored.
    /// </summary>
    int syncRequests;

    /// <summary>How many seconds to wait, after a purchase has failed, for the store to report it as paid after all.</summary>
    public float InterruptablePurchaseWaitTime { get; set; } = 10;

    /// <param name="nativeInterface">Null in a build without the store's library. The constructor throws then.</param>
    public iOSPaymentsPlatform(IiOSNativeInterface? nativeInterface = null)
    {
        this.nativeInterface = nativeInterface
            ?? throw new InvalidOperationException("The plugin hasn't been built with the iOSNativeImplementation");
        // Comes after the null check, so that a constructor that throws doesn't leave the guard
        // set.
        live.Set(this);
    }

    public StoreType StoreType => StoreType.AppStore;

    public static void LoseInstanceRefForTestingOnly() => live.Clear();

    public void Dispose()
    {
        nativeInterface.QuillonPayments_Shutdown();
        live.Clear();
    }

    // What the store reports by itself

    public void SetAsyncPurchasesUpdatedCallback(Action<List<IPurchase>> callback) => asyncPurchaseUpdate = callback;

    /// <summary>
    /// Given to the library in Connect. A report without transactions is dropped, and the callback
    /// gets a new list, which it may change, as AwaitInterrupted does.
    /// </summary>
    void HandlePurchasesUpdated(string? json)
    {
        IAPLog.Debug("HandlePurchasesUpdated", json?.Length, "SyncRunning", syncRequests > 0);
        if (syncRequests == 0 && Result.Read<PurchasesResult>(json).transactions is { } transactions)
            asyncPurchaseUpdate?.Invoke([.. transactions]);
    }

    // Requests

    /// <summary>A request to the library, and its answer.</summary>
    sealed class Request<TResult>(Func<string?, TResult> read) where TResult : Result
    {
        /// <summary>
        /// Null means that no answer has come yet. The waiting routines test for just that, so the
        /// read function must return an object even for a failed or empty answer.
        /// </summary>
        public TResult? Answer { get; private set; }
        /// <summary>
        /// Once this is set, an answer goes here and Answer stays null. AskToBuy sets it when it
        /// has stopped waiting.
        /// </summary>
        public Action<TResult>? AnsweredLate { get; set; }

        public void Handle(string? text)
        {
            var answer = read(text);
            if (AnsweredLate is { } late) late(answer);
            else Answer = answer;
        }
    }

    /// <summary>Waits for the answer. The handler only gets errors; a successful answer stays in the request.</summary>
    static IEnumerator Await<TResult>(Request<TResult> request, string what, IErrorHandler handler) where TResult : Result
    {
        // The wait ends on an answer or on the time limit, so Answer has to be tested again to
        // tell the two apart. After a timeout, an answer is still stored in the request, but the
        // routine has ended and no longer reads it.
        yield return Routine.WaitUntil(() => request.Answer is not null, StoreTimeouts.ForRequest);
        if (request.Answer is null)
            handler.OnError(new PaymentsPlatformError(PaymentResponseCode.NSURLErrorTimedOut, null, what + " wasn't answered", null));
        else if (request.Answer.error is { } error) handler.OnError(error.ToErrorIncident());
    }

    /// <summary>
    /// Reports success as soon as the startup call returns, since that call gives no result to wait
    /// for. Trouble with the store only shows in the answers to later requests.
    /// </summary>
    public IEnumerator Connect(IResponseHandler handler)
    {
        IAPLog.Debug("Connect()");
        nativeInterface.QuillonPayments_Startup(
            HandlePurchasesUpdated, static json => IAPLog.Debug("HandlePurchasesRestored", json?.Length));
        IAPLog.Debug("Started()");
        handler.OnSuccess();
        yield break;
    }

    public IEnumerator QueryAvailableSkus(IGameProductsConfig<T> productConfig, IResponseHandler<IList<ISkuDetails>> handler)
    {
        IAPLog.Debug("QueryAvailableSkus()");
        // Products that are null are skipped and an identifier shared by several products is asked
        // for once: products with "gem", "gem" and "key" give two identifiers. The length is
        // passed along because the library takes the count separately.
        string?[] ids = [.. productConfig.GameProducts.Where(static product => product is not null)
            .Select(static product => product.AppStoreSkuId).Distinct()];
        Request<ProductsResult> request = new(Result.Read<ProductsResult>);
        nativeInterface.QuillonPayments_FetchProducts(ids, ids.Length, request.Handle);
        // Collects only an error. The answer itself is read from the request afterwards, so the
        // caller's handler is called once, either way.
        Response<IList<ISkuDetails>> failure = new();
        yield return Await(request, "FetchProducts", failure);
        if (failure.Error is { } error) handler.OnError(error);
        else handler.OnSuccess([.. request.Answer!.products ?? []]);
    }

    /// <summary>
    /// Goes through AskInSync, because its answer lists transactions. An answer without a list
    /// counts as no purchases, not as an error.
    /// </summary>
    public IEnumerator QueryExistingPurchases(IResponseHandler<IList<IPurchase>> handler)
    {
        IAPLog.Debug("QueryExistingPurchases()");
        Request<PurchasesResult> request = new(Result.Read<PurchasesResult>);
        Response<IList<IPurchase>> failure = new();
        yield return AskInSync(nativeInterface.QuillonPayments_GetPurchases, request, "GetPurchases", failure);
        if (failure.Error is { } error) handler.OnError(error);
        else handler.OnSuccess([.. request.Answer!.transactions ?? []]);
    }

    public IEnumerator ConsumePurchase(IPurchase purchase, IResponseHandler handler) => Tell<TransactionResult>(
        receiver => nativeInterface.QuillonPayments_ConsumePurchase(purchase.UniquePurchaseId, purchase.StoreSkuId, receiver),
        "ConsumePurchase", handler);

    /// <summary>
    /// Not an iterator itself: the log line is written at the call, but the request is only sent
    /// when the returned routine first runs.
    /// </summary>
    public IEnumerator StartRestorePurchases(IResponseHandler handler)
    {
        IAPLog.Debug("RestorePurchase()");
        return Tell<PurchasesResult>(nativeInterface.QuillonPayments_StartRestorePurchases, "RestorePurchases", handler);
    }

    /// <summary>Sends a request whose answer matters only as success or failure.</summary>
    IEnumerator Tell<TResult>(Action<HandleNativeResponse> ask, string what, IResponseHandler handler) where TResult : Result, new()
    {
        Response<TResult> failure = new();
        yield return AskInSync(ask, new Request<TResult>(Result.Read<TResult>), what, failure);
        if (failure.Error is { } error) handler.OnError(error);
        else handler.OnSuccess();
    }

    /// <summary>
    /// Raises the counter before asking, so that reports the library makes while it handles the
    /// request are ignored too. A counter instead of a flag lets requests overlap: with two under
    /// way it goes from 2 to 1 when the first ends, and reports stay ignored until it is 0. The
    /// finally block lowers it after an exception as well.
    /// </summary>
    IEnumerator AskInSync<TResult>(Action<HandleNativeResponse> ask, Request<TResult> request, string what, IErrorHandler handler)
        where TResult : Result
    {
        syncRequests++;
        try
        {
            ask(request.Handle);
            yield return Await(request, what, handler);
        }
        finally { syncRequests--; }
    }

    /// <summary>
    /// Doesn't touch syncRequests, since a receipt is not a list of transactions. The plain text is
    /// wrapped in an iOSPaymentReceipt and serialized, so the caller gets JSON.
    /// </summary>
    public IEnumerator GetValidationReceipt(IPurchase purchase, IResponseHandler<string> handler)
    {
        Request<ValidationReceiptResult> request = new(ReadReceipt);
        nativeInterface.QuillonPayments_GetReceipt(request.Handle);
        Response<string> failure = new();
        yield return Await(request, "GetReceipt", failure);
        if (failure.Error is { } error) handler.OnError(error);
        else handler.OnSuccess(JsonSerializer.Serialize(new iOSPaymentReceipt(request.Answer!.receipt)));
    }

    /// <summary>
    /// Makes a result out of the plain text, so that Await can treat a receipt like the JSON
    /// answers. A null receipt becomes a ReceiptNotFound error; other text is passed on unparsed.
    /// </summary>
    static ValidationReceiptResult ReadReceipt(string? receipt)
    {
        IAPLog.Debug("Receipt", receipt?.Length);
        if (receipt is not null) return new() { receipt = receipt };
        IAPLog.Warn(PaymentResponseCode.ReceiptNotFound, "Failed to get any receipt");
        return new() { error = ResultError.CreateQuillonError(PaymentResponseCode.ReceiptNotFound, "Failed to find receipt") };
    }

    public bool IsInvalid(IPurchase purchase) => false;
    public string? GetStoreSkuId(T gameProduct) => gameProduct.AppStoreSkuId;

    // Buying

    public IEnumerator Purchase(ISkuDetails skuDetail, string obscuredUserId, bool simulateAskToBuy, IResponseHandler<IPurchase> handler)
    {
        // Holds the first outcome back from the handler, because a failure may still be replaced
        // by a recovered purchase below.
        Response<IPurchase> outcome = new();
        // Has to be lowered again before AwaitInterrupted runs. Otherwise HandlePurchasesUpdated
        // would ignore the very report that is being waited for.
        syncRequests++;
        try { yield return AskToBuy(skuDetail, obscuredUserId, simulateAskToBuy, outcome); }
        finally { syncRequests--; }

        // A cancelled, pending or deferred purchase is passed on at once. Other errors, such as
        // TransactionFailed, first wait up to InterruptablePurchaseWaitTime, and stay the outcome
        // if nothing is recovered.
        if (outcome.Error is { } error && (PaymentResponseCode)error.ErrorCode is not (PaymentResponseCode.iOS_SKErrorPaymentCancelled
            or PaymentResponseCode.PurchasePending or PaymentResponseCode.PaymentDeferred))
        {
            IAPLog.Debug("Error Found. Waiting for possible interrupt payment");
            Response<IPurchase> interrupted = new();
            yield return AwaitInterrupted(skuDetail, interrupted);
            if (interrupted.Result is not null) outcome = interrupted;
        }

        if (outcome.Result is { } purchase)
        {
            IAPLog.Debug("Sending purchase");
            handler.OnSuccess(purchase);
        }
        else handler.OnError(outcome.Error ?? new PaymentsPlatformError(
            PaymentResponseCode.NoPurchaseResult, "Failed to find purchase or error", null, null));
        IAPLog.Debug("Finished purchasing");
    }

    IEnumerator AskToBuy(ISkuDetails sku, string obscuredUserId, bool simulateAskToBuy, IResponseHandler<IPurchase> handler)
    {
        IAPLog.Debug("Purchase()", sku.StoreSkuId);
        Request<TransactionResult> request = new(Result.Read<TransactionResult>);
        nativeInterface.QuillonPayments_StartPurchase(sku.StoreSkuId, obscuredUserId, simulateAskToBuy, request.Handle);
        // Waits by itself instead of through Await, since the limit is the one for purchases and
        // silence means a pending payment here, not a timeout error.
        yield return Routine.WaitUntil(() => request.Answer is not null, StoreTimeouts.ForPurchase);
        if (request.Answer is { } answer)
        {
            Report(answer, sku, handler);
            yield break;
        }
        // Set only after the wait, so an answer in time goes to Report and a later one to the
        // payment system. The callback is looked up when the answer comes, so it is the one in use
        // at that moment.
        request.AnsweredLate = late =>
        {
            if (late.transaction is { } transaction) asyncPurchaseUpdate?.Invoke([transaction]);
        };
        handler.OnError(new PaymentsPlatformError(PaymentResponseCode.PurchasePending, "Payment is pending", "The store is silent", null));
    }

    static void Report(TransactionResult answer, ISkuDetails sku, IResponseHandler<IPurchase> handler)
    {
        // The answer's own error comes first, then the one inside the transaction, which counts
        // only if its state is Failed.
        var failure = answer.transaction is { transactionState: TransactionState.Failed } failed ? failed.error : null;
        if ((answer.error ?? failure) is { } error)
        {
            handler.OnError(error.ToErrorIncident());
            return;
        }

        // Purchased and Restored give the default code, which the test below takes as success. The
        // null case covers an answer without a transaction. Failed gets here only if neither the
        // answer nor the transaction had an error, as those have returned above.
        var (code, friendly, debug) = answer.transaction?.transactionState switch
        {
            TransactionState.Purchased or TransactionState.Restored => default,
            null => (PaymentResponseCode.NoDataInResponse, "No Data In Response",
                $"Callback didn't return anything when trying to purchase {sku}"),
            TransactionState.Failed => (PaymentResponseCode.TransactionFailed, "Transaction Failed",
                "Transaction failed, but no error reported"),
            TransactionState.Deferred => (PaymentResponseCode.PaymentDeferred, "Payment Deferred",
                $"Invalid transaction state when trying to purchase {sku}"),
            var state => (PaymentResponseCode.InvalidTransactionState, "Invalid Transaction State",
                $"Invalid transaction state {state} when trying to purchase {sku}"),
        };
        if (code == default) handler.OnSuccess(answer.transaction!);
        else handler.OnError(new PaymentsPlatformError(code, friendly, debug, null));
    }

    /// <summary>
    /// Waits for the store to report this product's purchase after all. Purchases of other products still go to the payment system.
    /// </summary>
    IEnumerator AwaitInterrupted(ISkuDetails sku, Response<IPurchase> recovered)
    {
        // Kept both to pass on other purchases during the wait and to be put back afterwards.
        var others = asyncPurchaseUpdate;
        asyncPurchaseUpdate = purchases =>
        {
            // Takes the first match out of the list and passes on the rest. If "gem" is awaited
            // and the report holds "gem" and "key", "gem" is recovered and only "key" goes on.
            // Once something is recovered, later reports go on whole.
            if (recovered.Result is null && purchases.Find(purchase => purchase.StoreSkuId == sku.StoreSkuId) is { } found)
            {
                IAPLog.Debug("Interrupted purchase recovered");
                recovered.OnSuccess(found);
                purchases.Remove(found);
            }
            if (purchases.Count > 0) others?.Invoke(purchases);
        };

        try
        {
            yield return Routine.WaitUntil(() => recovered.Result is not null, InterruptablePurchaseWaitTime);
        }
        finally { asyncPurchaseUpdate = others; }

        IAPLog.Debug("Finished waiting for possible interrupt payment. ",
            recovered.Result is null ? "No purchase recovered" : "Recovered purchase");
    }
}
