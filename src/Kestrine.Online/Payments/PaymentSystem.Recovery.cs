/*
 * Finds purchases that were interrupted, and can wipe the store's purchases for a hard reset.
 * Queries and restores both end in ProcessPurchasesTask, which waits for its turn through
 * isProcessing and runs FindPurchases. That merges the products the server lists as unclaimed with
 * those gained by passing the store's purchases to Consume. HardResetTask connects if necessary,
 * runs a restore, and then takes the turn itself to consume what is left without granting it.
 */
using System.Collections;
using Response = Quillon.Base.Async.Response;

namespace Kestrine.Online.Payments;

public sealed partial class PaymentSystem<T>
{
    IEnumerator QueryPurchasesTask(IResponseHandler<List<PurchasedProduct<T>>> handler)
    {
        if (!IsReady)
        {
            handler.OnError(NotReady);
            yield break;
        }
        // A second query is refused instead of queued. A restore doesn't touch this flag and only
        // waits for isProcessing.
        if (IsQueryingPurchases)
        {
            handler.OnError(new PaymentSystemError(
                PaymentResponseCode.PaymentsBusy, "Payments Busy", "System is already querying purchases"));
            yield break;
        }
        IsQueryingPurchases = true;
        try { yield return ProcessPurchasesTask(handler); }
        finally { IsQueryingPurchases = false; }
    }

    IEnumerator RestorePurchasesTask(IResponseHandler<List<PurchasedProduct<T>>> handler)
    {
        if (!IsReady)
        {
            handler.OnError(NotReady);
            yield break;
        }
        if (platform is null)
        {
            handler.OnError(GetPlatformDisposedError());
            yield break;
        }
        Response restored = new();
        // The store has to finish restoring before its purchases are listed, or the restored ones
        // would be missed. If it fails, nothing is processed.
        yield return platform.StartRestorePurchases(restored);
        if (Succeeded(restored, handler)) yield return ProcessPurchasesTask(handler);
    }

    /// <summary>
    /// Finds purchases that were paid for but never granted: those that the server knows, and those that only the store knows.
    /// </summary>
    IEnumerator ProcessPurchasesTask(IResponseHandler<List<PurchasedProduct<T>>> handler)
    {
        while (isProcessing) yield return null;
        // Shares the flag with buying, so a query waits until a running purchase has ended, and
        // the other way round.
        isProcessing = true;
        try { yield return FindPurchases(handler); }
        finally { isProcessing = false; }
    }

    IEnumerator FindPurchases(IResponseHandler<List<PurchasedProduct<T>>> handler)
    {
        if (platform is null)
        {
            handler.OnError(GetPlatformDisposedError());
            yield break;
        }

        Response<List<PurchasedProduct<T>>> unclaimed = new();
        yield return purchaseInventory.GetUnclaimed(unclaimed);
        // This error still carries the products that could be recognised, in Others. So it doesn't
        // stop recovery like other errors do, but is reported at the end.
        var unknown = unclaimed.Error as UnknownProductPaid<T>;
        if (unknown is null && !Succeeded(unclaimed, handler)) yield break;
        Response<IList<IPurchase>> existing = new();
        yield return QueryStore(existing);
        if (!Succeeded(existing, handler)) yield break;

        var products = unknown?.Others ?? unclaimed.Result!;
        var purchases = existing.Result!;
        // Recomputed from the whole list, so a flag left by an earlier pending purchase is cleared
        // once the store lists none as pending.
        IsPurchasePending = purchases.Any(IsPending);
        IAPLog.Debug("Done QueryExistingPurchases", purchases.Count, "PurchasesPending", IsPurchasePending,
            products.Count, "Unclaimed Server Products");

        List<PurchasedProduct<T>> consumed = [];
        Response outcome = new();
        // One failed purchase mustn't hold back the rest. The outcome is therefore looked at only
        // after the products that did succeed have been collected.
        yield return ConsumeOutstandingPurchasesTask(purchases, consumed, outcome);
        // Both sources can know the same purchase, which must not be granted twice. If the server
        // lists A and B, and the store yields B and C, the result is A, B and C.
        foreach (var product in consumed)
            if (!products.Exists(known => known.UniquePurchaseId == product.UniquePurchaseId)) products.Add(product);

        // Purchases that failed are retried by the next query. The others are consumed, so they must be granted now.
        if (unknown is not null) handler.OnError(unknown);
        else if (outcome.Error is { } error && !IsReceiptMissing(error) && products.Count == 0) handler.OnError(error);
        else handler.OnSuccess(products);
    }

    /// <summary>Whether the store has no receipts for the purchases, so that there is nothing to recover.</summary>
    static bool IsReceiptMissing(IErrorIncident error)
    {
        const PaymentResponseCode missing = PaymentResponseCode.ReceiptNotFound;
        // Matches a single error or a group in which every error has this code. Two missing
        // receipts count as nothing to recover, but one missing receipt and one network failure
        // remain an error.
        if (error.ErrorCode != (int)missing && (error as AggregatedPaymentErrors)?.AreAllErrorsTheSame(missing) != true) return false;
        IAPLog.Warn(PaymentResponseCode.ReceiptNotFound, error);
        return true;
    }

    /// <param name="products">Receives the products to grant, even if other purchases fail.</param>
    IEnumerator ConsumeOutstandingPurchasesTask(IList<IPurchase> purchases, List<PurchasedProduct<T>> products, IResponseHandler handler)
    {
        List<IErrorIncident> errors = [];
        LogConsole.WriteLine($"Consuming {purchases.Count} purchases");
        foreach (var purchase in purchases)
        {
            // A pending purchase isn't paid yet, so it stays in the store for a later query.
            if (purchase.State != PurchaseState.Purchased)
            {
                IAPLog.Debug($"Incomplete purchase {purchase} - {purchase.State}");
                continue;
            }

            LogConsole.WriteLine($"Consuming {purchase}");
            // Other types are left in the store, unconsumed, and don't count as errors.
            if (purchase.Type != SkuType.InAppPurchase)
            {
                IAPLog.Debug("Consuming Unsupported purchase", purchase.Type);
                continue;
            }

            Response<PurchaseResult<T>> consumed = new();
            yield return Consume(purchase, consumed);
            if (consumed.Error is { } error)
            {
                IAPLog.Warn(error.ErrorCode,
                    "Failed during recovery of purchase", purchase.UniquePurchaseId, purchase.Type, purchase.StoreSkuId, error);
                errors.Add(error);
            }
            else if (consumed.Result?.PurchaseProduct is { } product) products.Add(product);
        }

        // A lone error is passed on as it is, which keeps its own code, and several are grouped.
        // With no purchases at all this is a success.
        if (errors.Count == 0) handler.OnSuccess();
        else handler.OnError(errors is [var only] ? only : new AggregatedPaymentErrors(errors));
    }

    IEnumerator HardResetTask(IResponseHandler handler)
    {
        IAPLog.Warn(PaymentResponseCode.PaymentsHardResetPurchase, "Hard payments reset initiated");
        if (platform is null)
        {
            handler.OnError(GetPlatformDisposedError());
            yield break;
        }
        if (!IsConnected)
        {
            // Connect has already given the handler any error, so the check below only has to
            // stop.
            yield return Connect(handler);
            if (!IsConnected) yield break;
        }

        // Restores earlier purchases first, so that they are wiped, too.
        yield return RestorePurchasesTask(new Response<List<PurchasedProduct<T>>>());
        while (isProcessing) yield return null;
        // The turn is taken only after the restore, because that takes the same turn itself. Taken
        // earlier, it would make the restore wait forever. The restore's outcome is ignored, so
        // the wipe goes on even if the system wasn't ready for it.
        isProcessing = true;
        try { yield return WipePurchases(handler); }
        finally { isProcessing = false; }
    }

    /// <summary>Asks the store for the purchases that aren't consumed yet.</summary>
    IEnumerator QueryStore(Response<IList<IPurchase>> existing)
    {
        // Puts a missing platform into the same response as a failed query, so that callers need
        // only one check.
        if (platform is null) existing.OnError(GetPlatformDisposedError());
        else yield return platform.QueryExistingPurchases(existing);
    }

    IEnumerator WipePurchases(IResponseHandler handler)
    {
        Response<IList<IPurchase>> existing = new();
        yield return QueryStore(existing);
        if (!Succeeded(existing, handler)) yield break;

        // Unlike recovery, this doesn't look at state or type, so pending purchases are passed to
        // the store as well.
        foreach (var purchase in existing.Result!)
        {
            if (platform is null)
            {
                handler.OnError(GetPlatformDisposedError());
                yield break;
            }

            IAPLog.Warn(PaymentResponseCode.PaymentsHardResetPurchase, "HardReset. Wiping purchases without giving a product.",
                purchase.StoreSkuId, purchase.UniquePurchaseId, purchase.Type);
            Response consumed = new();
            yield return platform.ConsumePurchase(purchase, consumed);
            // Stops at the first failure. Purchases before it are already gone, while the
            // inventory and the SKUs are left untouched.
            if (!Succeeded(consumed, handler)) yield break;
        }

        purchaseInventory.HardReset();
        skuStorage.Clear();
        handler.OnSuccess();
    }
}
