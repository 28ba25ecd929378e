/*
 * Runs the payment system's requests against Google Play and sorts the purchase reports that the
 * library sends on its own thread. Most requests create an operation object, wait for the native
 * routine and then pass its error or result to the handler. A purchase has two steps: the store is
 * asked to start, and the outcome then comes through purchasesUpdated into a queue that exists
 * only during the purchase. Without a queue, reports go to the payment system's callback on the
 * main thread. The fields shared by both threads are volatile.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Text.Json;

namespace Kestrine.Online.Payments.GooglePlay;

/// <summary>
/// Google Play. It may report purchases at any time: reports go to the purchase under way, or else to the payment system.
/// </summary>
public sealed class AndroidPaymentsPlatform<T> : IPaymentsPlatform<T>, IVantorAndroidBillingHandler where T : class, IGameProduct
{
    const int SKU_TYPE_INAPP = 1;

    static readonly SingleStoreGuard live = new("AndroidPaymentsPlatforms");

    readonly IAndroidNativeInterface nativeInterface;
    readonly IMainThreadDispatcher mainThreadDispatcher;
    /// <summary>
    /// Written by the library's thread in setupFinished and disconnected, and polled by Connect.
    /// </summary>
    volatile bool connected;
    /// <summary>
    /// Why the last setup failed, or null. Connect waits until either this or the connected flag is
    /// set.
    /// </summary>
    volatile IErrorIncident? connectError;
    /// <summary>Null unless a purchase is under way.</summary>
    volatile ConcurrentQueue<PurchasesUpdatedResponse>? purchasesUpdatedResponseQueue;
    volatile Action<List<IPurchase>>? asyncPurchaseUpdate;

    /// <summary>
    /// One report with its purchases already parsed, and its code moved into the range of
    /// PaymentResponseCode.
    /// </summary>
    sealed record PurchasesUpdatedResponse(PaymentResponseCode ResponseCode, string? DebugMessage, List<AndroidPurchase> Purchases);

    public AndroidPaymentsPlatform(IAndroidNativeInterface native, IMainThreadDispatcher mainThreadDispatcher)
    {
        live.Set(this);
        nativeInterface = native;
        this.mainThreadDispatcher = mainThreadDispatcher;
    }

    public AndroidPaymentsPlatform(IMainThreadDispatcher mainThreadDispatcher)
    {
        // The guard is set before the library is created. If that fails, there is no object to
        // dispose, so the catch block has to clear the guard before passing the exception on.
        live.Set(this);
        this.mainThreadDispatcher = mainThreadDispatcher;
        try { nativeInterface = new AndroidNativeImplementation(this); }
        catch
        {
            live.Clear();
            throw;
        }
    }

    public StoreType StoreType => StoreType.GooglePlay;

    public static void LoseInstanceRefForTestingOnly() => live.Clear();

    public void Dispose()
    {
        IAPLog.Debug("Dispose()");
        connected = false;
        nativeInterface.Dispose();
        live.Clear();
    }

    // What the library reports, on its own thread

    public void setupFinished(int code, string? debugMessage)
    {
        // The error is written before the flag, so a Connect that sees the flag set on the other
        // thread can't still read an older error.
        connectError = code == 0 ? null : new AndroidInternalError(code, "Setup Failed", debugMessage);
        connected = code == 0;
        IAPLog.Debug("Billing Setup Finished", ToResponseCode(code));
    }

    /// <summary>
    /// Only notes the loss. The next call of Connect asks the library for a new connection.
    /// </summary>
    public void disconnected() => connected = false;

    public void purchasesUpdated(int code, string? debugMessage, string? purchasesJson)
    {
        try
        {
            // Parsed before it is known who gets it. A report that can't be parsed ends in the
            // catch block, where it is logged and dropped.
            PurchasesUpdatedResponse response = new(ToResponseCode(code), debugMessage, AndroidPurchase.ReadAll(purchasesJson));
            // Read once into a local, because the main thread may set the field to null between
            // the test and the use. Failed reports are queued too, since the waiting purchase has
            // to learn of them; the callback below only gets successful ones.
            if (purchasesUpdatedResponseQueue is { } queue)
            {
                IAPLog.Debug("PurchasesUpdated", code, debugMessage, purchasesJson?.Length);
                queue.Enqueue(response);
            }
            else if (asyncPurchaseUpdate is not null && code != 0)
                IAPLog.Debug("AsyncPurchasesUpdated Not Ok", code, debugMessage, purchasesJson?.Length);
            else if (asyncPurchaseUpdate is not null)
            {
                IAPLog.Debug("AsyncPurchasesUpdated", code, debugMessage, purchasesJson?.Length);
                // Moves to the main thread and reads the callback again there, so one that was
                // replaced in the meantime isn't called.
                mainThreadDispatcher.Invoke(() => asyncPurchaseUpdate?.Invoke([.. response.Purchases]));
            }
        }
        catch (Exception e)
        {
            // Catches everything, as an exception would otherwise go back into the library that
            // made the call. Only the exception's type and the length of the JSON are logged.
            IAPLog.Warn(PaymentResponseCode.AsyncPurchaseUpdateFailure, "Unexpected exception in AsyncPurchasesUpdated", e.GetType().Name,
                code, debugMessage, purchasesJson?.Length);
        }
    }

    /// <summary>
    /// Adds the offset that AndroidInternalError takes off again: a library code of 1 becomes
    /// offset + 1, and ends up as 1 in the error's debug message.
    /// </summary>
    static PaymentResponseCode ToResponseCode(int code) => code + PaymentResponseCode.AndroidErrorCodeOffset;

    public void SetAsyncPurchasesUpdatedCallback(Action<List<IPurchase>> callback)
    {
        IAPLog.Debug("SetAsyncPurchasesUpdatedCallback");
        asyncPurchaseUpdate = callback;
    }

    // Requests of the payment system

    public IEnumerator Connect(IResponseHandler handler)
    {
        IAPLog.Debug("Connect()");
        if (!connected)
        {
            // Has to be cleared before the library is called. The answer comes on another thread
            // and could arrive before the call returns, and clearing it then would lose it.
            connectError = null;
            nativeInterface.Connect();
            // Checks once a frame. On timeout the loop sets the error itself, which makes its own
            // condition false, so a timeout leaves by the same way as a failed setup.
            for (var deadline = Time.Unscaled + StoreTimeouts.ForRequest; !connected && connectError is null;)
            {
                if (Time.Unscaled >= deadline)
                    connectError = new AndroidInternalError(PaymentResponseCode.Android_ServiceTimeout, "Setup Failed", "Store is silent");
                else yield return null;
            }
        }

        if (connectError is { } error)
        {
            connectError = null;
            handler.OnError(error);
        }
        else handler.OnSuccess();
    }

    /// <summary>Asks only for one-time purchases, since subscriptions aren't sold.</summary>
    public IEnumerator QueryAvailableSkus(IGameProductsConfig<T> productConfig, IResponseHandler<IList<ISkuDetails>> handler)
    {
        IAPLog.Debug("QueryAvailableSkus()");
        // Skips null products, other types, and missing or empty identifiers, then removes
        // duplicates: "gem", null, "" and "gem" leave just "gem".
        string[] skus = [.. productConfig.GameProducts.Where(static product => product?.Type == SkuType.InAppPurchase)
            .Select(static product => product.PlayStoreSkuId).OfType<string>().Where(static sku => sku.Length > 0).Distinct()];
        IAPLog.Debug("Getting SKUs: " + string.Join(' ', skus));

        GetSkusOperation operation = new();
        // With nothing to ask for, the store isn't called and the result is an empty list. An
        // empty answer to a real question is an error instead.
        if (skus.Length > 0)
        {
            yield return nativeInterface.GetSkus(skus, SKU_TYPE_INAPP, operation);
            if (operation.Error is null && operation.SkuDetails.Count == 0)
                operation.Error = new AndroidPaymentError(
                    PaymentResponseCode.NoStoreSkus, "Store is empty", "Check products are in the store and your account is valid.");
        }

        if (operation.Error is { } error)
        {
            handler.OnError(error);
            yield break;
        }
        IAPLog.Debug("GetSkus Done", "Found", operation.SkuDetails.Count, "Skus");
        handler.OnSuccess([.. operation.SkuDetails]);
    }

    /// <summary>
    /// Asks for one-time purchases only, like QueryAvailableSkus. The purchases are passed on
    /// without a look at their state.
    /// </summary>
    public IEnumerator QueryExistingPurchases(IResponseHandler<IList<IPurchase>> handler)
    {
        IAPLog.Debug("QueryExistingPurchases()");
        GetPurchasesOperation operation = new();
        yield return nativeInterface.GetPurchases(SkuType.InAppPurchase, operation);
        if (operation.Error is { } error)
        {
            handler.OnError(error);
            yield break;
        }
        IAPLog.Debug("Got", operation.Purchases.Count, "Purchases", SkuType.InAppPurchase);
        handler.OnSuccess([.. operation.Purchases]);
    }

    public IEnumerator Purchase(ISkuDetails skuDetail, string obscuredUserId, bool simulateAskToBuy, IResponseHandler<IPurchase> handler)
    {
        IAPLog.Debug("Purchase()");
        // The queue also serves as the mark of a running purchase. There is no yield between this
        // test and the assignment below, so another routine can't slip in between.
        if (purchasesUpdatedResponseQueue is not null)
        {
            handler.OnError(new AndroidPaymentError(
                PaymentResponseCode.PurchaseAlreadyInProgress, "Purcase already in progress", "Can only purchase one product at a time"));
            yield break;
        }

        ConcurrentQueue<PurchasesUpdatedResponse> updates = new();
        // Set before the store is asked, so that a report that comes at once is queued for this
        // purchase and doesn't go to the callback.
        purchasesUpdatedResponseQueue = updates;
        Response<IPurchase> outcome = new();
        // When the purchase has ended, the library's updates go to the payment system again.
        try { yield return Purchase(skuDetail, obscuredUserId, updates, outcome); }
        finally { purchasesUpdatedResponseQueue = null; }

        // The handler is called only after the queue is gone, so it may start the next purchase
        // right away without getting PurchaseAlreadyInProgress.
        if (outcome.Error is { } error) handler.OnError(error);
        else if (outcome.Result is { } purchase) handler.OnSuccess(purchase);
    }

    /// <summary>
    /// Does the purchase itself, while the public overload owns the queue and the final call to the
    /// handler. Each path out of here reports exactly one outcome first.
    /// </summary>
    IEnumerator Purchase(
        ISkuDetails sku, string obscuredUserId, ConcurrentQueue<PurchasesUpdatedResponse> updates, IResponseHandler<IPurchase> handler)
    {
        if (sku.Type != SkuType.InAppPurchase)
        {
            handler.OnError(new AndroidPaymentError(
                PaymentResponseCode.SkuTypeNotSupported, "Unsupported Purchase", "Sku Type Unsupported " + sku));
            yield break;
        }

        StartPurchaseHandlerOperation start = new();
        yield return nativeInterface.StartInAppPurchase(sku, obscuredUserId, start);
        if (start.Error is { } error)
        {
            handler.OnError(error);
            yield break;
        }

        // The time for paying starts once the store has begun to ask. It is checked only when the
        // queue is empty, so a report that has already arrived still counts after the deadline.
        // Several reports are handled in one frame: if the first holds only "key" and the second
        // "gem", a purchase of "gem" skips the first and ends with the second.
        for (var deadline = Time.Unscaled + StoreTimeouts.ForPurchase;;)
        {
            if (!updates.TryDequeue(out var update))
            {
                if (Time.Unscaled >= deadline)
                {
                    // Not treated as a failure of the payment: a report that comes later finds no
                    // queue and goes to the payment system's callback.
                    handler.OnError(Pending);
                    yield break;
                }
                yield return null;
            }
            else if (update.ResponseCode != PaymentResponseCode.Android_Ok)
            {
                // A player who cancels is nothing to warn about, but the handler still gets it as
                // an error.
                if (update.ResponseCode != PaymentResponseCode.Android_UserCanceled)
                    IAPLog.Warn(update.ResponseCode, "Purchase Failed", update.DebugMessage);
                handler.OnError(new AndroidInternalError(update.ResponseCode, "Purchase Failed", update.DebugMessage));
                yield break;
            }
            // Purchases of other products are found by the next query.
            else if (update.Purchases.Find(purchase => purchase.StoreSkuId == sku.StoreSkuId) is { } found)
            {
                Report(found, handler);
                yield break;
            }
        }
    }

    /// <summary>
    /// Only the state Purchased is a success. A pending payment gets the same error as a silent
    /// store, so callers can treat both alike.
    /// </summary>
    static void Report(AndroidPurchase purchase, IResponseHandler<IPurchase> handler)
    {
        IAPLog.Debug("Got purchase state", purchase.purchaseState);
        if (purchase.State == PurchaseState.Purchased) handler.OnSuccess(purchase);
        else handler.OnError(purchase.State == PurchaseState.Pending ? Pending : new AndroidPaymentError(
            PaymentResponseCode.PurchaseStateUnexpected, "Purchase state unexpected " + purchase.purchaseState, null));
    }

    static AndroidPaymentError Pending => new(PaymentResponseCode.PurchasePending, "Payment is pending", null);

    /// <summary>Whether the purchase contains several products or a quantity above one, neither of which the game sells.</summary>
    public bool IsInvalid(IPurchase purchase) => purchase is AndroidPurchase { skus.Count: > 1 } or AndroidPurchase { quantity: > 1 };

    public IEnumerator ConsumePurchase(IPurchase purchase, IResponseHandler handler)
    {
        IAPLog.Debug("Consuming", purchase.StoreSkuId);
        // The purchase has to come from this store, or the cast throws. The operation gets the
        // same token as the library, to check that the answer is about this purchase.
        var token = ((AndroidPurchase)purchase).purchaseToken ?? "";
        ConsumePurchaseOperation operation = new(token);
        yield return nativeInterface.ConsumePurchase(token, operation);
        if (operation.Error is { } error) handler.OnError(error);
        else handler.OnSuccess();
    }

    /// <summary>Does nothing, since this store always lists earlier purchases, without being asked to restore them.</summary>
    public IEnumerator StartRestorePurchases(IResponseHandler handler)
    {
        handler.OnSuccess();
        yield break;
    }

    public IEnumerator GetValidationReceipt(IPurchase purchase, IResponseHandler<string> handler)
    {
        // The purchase data itself serves as the receipt, so unlike on the App Store nothing has
        // to be requested. The cast also makes the serializer write the members of AndroidPurchase
        // instead of those of the interface.
        handler.OnSuccess(JsonSerializer.Serialize((AndroidPurchase)purchase));
        yield break;
    }

    public string? GetStoreSkuId(T gameProduct) => gameProduct.PlayStoreSkuId;
}
