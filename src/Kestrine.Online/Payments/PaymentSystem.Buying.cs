/*
 * Takes one purchase from the player's request to a product to be granted. ProcessPurchasesTask
 * lets one purchase in at a time and initialises the system if needed. DoPurchaseTask then finds
 * the SKU, registers the purchase in purchaseInventory and has the platform charge for it. A paid
 * purchase goes on to Consume, which recovery uses as well, and an unpaid one to EndUnpaid. Steps
 * leave their outcome in a Response, which is checked before the next step starts. Dispose can
 * clear platform during a yield, so it is tested again after waits.
 */
using System.Collections;
using Response = Quillon.Base.Async.Response;

namespace Kestrine.Online.Payments;

public sealed partial class PaymentSystem<T>
{
    static readonly TimeSpan RecentTime = TimeSpan.FromDays(14);

    /// <summary>
    /// Whether a purchase or a query for older purchases is running. They take turns: otherwise both would find the same purchase in the
    /// store, and the second would fail to consume it.
    /// </summary>
    bool isProcessing;

    IEnumerator ProcessPurchasesTask(T gameProduct, string trafficSource, IResponseHandler<PurchaseResult<T>> handler)
    {
        if (IsPurchasing)
        {
            handler.OnError(new PaymentSystemError(
                PaymentResponseCode.PurchaseAlreadyInProgress, "PurchaseTask Running", "Can only purchase one item at a time"));
            yield break;
        }

        if (IsPurchasePending) IAPLog.Debug("Attempting new Purchase new whilst PurchasePending");
        // A purchase may come before the game has initialised the system, so it does that itself.
        // IsPurchasing isn't set yet, but a second purchase that arrives meanwhile is refused by
        // InitialiseTask.
        if (!IsReady)
        {
            Response initialised = new();
            yield return InitialiseTask(initialised);
            if (initialised.Error is { } error)
            {
                handler.OnError(error);
                yield break;
            }
            // An initialisation that ended without an answer leaves no error, so the absence of an
            // error doesn't prove that the system is ready.
            if (!IsReady)
            {
                handler.OnError(NotReady);
                yield break;
            }
        }

        // Set before the wait, so that another purchase is refused even while this one is still
        // waiting for a query to end.
        IsPurchasing = true;
        while (isProcessing) yield return null;
        // There is no yield between the end of the wait and this line, so two waiting routines
        // can't both take the turn.
        isProcessing = true;
        try { yield return DoPurchaseTask(gameProduct, handler, trafficSource); }
        finally
        {
            // If this stayed set, later queries would wait forever in their loops, and a leftover
            // IsPurchasing would refuse further purchases.
            isProcessing = false;
            IsPurchasing = false;
        }
    }

    IEnumerator DoPurchaseTask(T gameProduct, IResponseHandler<PurchaseResult<T>> handler, string trafficSource)
    {
        if (platform is null)
        {
            handler.OnError(GetPlatformDisposedError());
            yield break;
        }

        // The SKU is looked up before the server hears of the purchase, so a product that the
        // store doesn't offer ends here with nothing registered.
        Response<ISkuDetails> sku = new();
        yield return FindSku(platform.GetStoreSkuId(gameProduct), sku);
        if (!Succeeded(sku, handler)) yield break;

        Response<PurchasedProduct<T>?> started = new();
        yield return purchaseInventory.StartPurchase(gameProduct, started, trafficSource);
        if (!Succeeded(started, handler)) yield break;
        if (platform is null)
        {
            handler.OnError(GetPlatformDisposedError());
            yield break;
        }

        Response<IPurchase> bought = new();
        yield return platform.Purchase(sku.Result!, HashClide(gamePayments.GetClide()), false, bought);
        // An error is handled first, then a purchase. If the step left neither, the last lines
        // report ProductMissing, so that the caller still gets an answer.
        if (bought.Error is { } error)
        {
            yield return EndUnpaid(error, started.Result, handler);
            yield break;
        }

        if (bought.Result is { } purchase)
        {
            yield return Consume(purchase, handler);
            yield break;
        }
        handler.OnError(new PaymentSystemError(PaymentResponseCode.ProductMissing, "The platform failed to error or give a purchase",
            "Internal Error. The Payment Platform should have either given us a Purchase, or an error."));
    }

    /// <summary>Ends a purchase that wasn't paid. If the player cancelled it, or it still needs approval, that isn't an error.</summary>
    IEnumerator EndUnpaid(IErrorIncident error, PurchasedProduct<T>? started, IResponseHandler<PurchaseResult<T>> handler)
    {
        switch ((PaymentResponseCode)error.ErrorCode)
        {
            // The money may still arrive, so the caller gets Pending as a success, and the server
            // keeps the purchase as deferred. Once the store lists it as purchased, a query can
            // consume it.
            case PaymentResponseCode.PurchasePending or PaymentResponseCode.PaymentDeferred:
                yield return TellServer(started, Model.Payments.PurchaseState.Deferred);
                IsPurchasePending = true;
                handler.OnSuccess(PurchaseResult<T>.Pending());
                break;
            case PaymentResponseCode.Android_UserCanceled or PaymentResponseCode.iOS_SKErrorPaymentCancelled:
                yield return TellServer(started, Model.Payments.PurchaseState.Cancelled);
                handler.OnSuccess(PurchaseResult<T>.Cancel());
                break;
            default:
                handler.OnError(error);
                break;
        }
    }

    IEnumerator TellServer(PurchasedProduct<T>? started, Model.Payments.PurchaseState state)
    {
        // There may be no registered product even though StartPurchase succeeded. Then there is no
        // state to update.
        if (started is null) yield break;
        Response told = new();
        yield return purchaseInventory.UpdatePurchase(started, state, told);
        // A failure here is only logged, because it doesn't change what the player is told about
        // the purchase.
        if (told.Error is { } error)
            IAPLog.Warn(PaymentResponseCode.StateUpdateFailure, "Failed to update state in purchase inventory", error);
    }

    /// <summary>Turns a paid purchase into a product to be granted.</summary>
    IEnumerator Consume(IPurchase purchase, IResponseHandler<PurchaseResult<T>> handler)
    {
        if (platform is null)
        {
            handler.OnError(GetPlatformDisposedError());
            yield break;
        }

        Response<string> receipt = new();
        yield return platform.GetValidationReceipt(purchase, receipt);
        if (!Succeeded(receipt, handler)) yield break;
        // If platform is gone, the comparison with true fails and the code goes on. The null check
        // before ConsumePurchase then ends the routine with an error.
        if (platform?.IsInvalid(purchase) == true)
        {
            Response refund = new();
            yield return Refund(purchase, receipt.Result!, refund);
            // Refund reports only failures, so an empty Error is taken as a completed refund. That
            // still goes out as an error, since the player gets no product.
            handler.OnError(refund.Error ?? new PaymentSystemError(
                PaymentResponseCode.PurchaseRefunded, "Purchase Refunded", "We could not process the purchase. It has been refunded."));
            yield break;
        }

        // Looks the SKU up from the purchase itself, because a purchase found by recovery comes
        // without one.
        Response<ISkuDetails> sku = new();
        yield return FindSku(purchase.StoreSkuId, sku);
        if (!Succeeded(sku, handler)) yield break;
        Response<ConsumeResponse<T>> verdict = new();
        // The server must accept the receipt before the store forgets the purchase. If this step
        // fails, the purchase stays in the store and the next query tries it again.
        yield return purchaseInventory.ConsumePurchase(purchase, sku.Result!, receipt.Result!, verdict);
        if (!Succeeded(verdict, handler)) yield break;

        IAPLog.Debug("Consuming purchase from platform store", purchase.UniquePurchaseId);
        if (platform is null)
        {
            handler.OnError(GetPlatformDisposedError());
            yield break;
        }
        Response consumed = new();
        yield return platform.ConsumePurchase(purchase, consumed);
        if (!Succeeded(consumed, handler)) yield break;

        if (verdict.Result!.PurchasedProduct is { } product)
        {
            IAPLog.Info("Purchase Success", product.Product.GameProductId);
            handler.OnSuccess(PurchaseResult<T>.Ok(product));
        }
        else
        {
            // The verdict was accepted but names no product. The purchase has already left the
            // store, so no later query will find it there.
            Drop(purchase);
            handler.OnSuccess(PurchaseResult<T>.Cancel());
        }
    }

    void Drop(IPurchase purchase)
    {
        var time = purchase.PurchaseDateTime;
        // A purchase from 3 days ago is recent and raises OnPurchaseDropped, while one from 20
        // days ago, or exactly 14, is only logged. DateTimeOffset.MinValue counts as old.
        var isRecent = time > DateTimeOffset.MinValue && DateTimeOffset.UtcNow - time < RecentTime;
        IAPLog.Warn(PaymentResponseCode.PurchaseDropped,
            "Purchase Dropped ", purchase.UniquePurchaseId, purchase.UniquePurchaseId,
            isRecent ? " Recent @" : " Old @", time.ToString("f"));
        if (isRecent) OnPurchaseDropped?.Invoke(purchase);
    }

    /// <summary>Asks the server to refund the purchase, then consumes it. The handler only gets errors.</summary>
    IEnumerator Refund(IPurchase purchase, string receiptJsonPayload, IErrorHandler handler)
    {
        Response refunded = new();
        // Refunds before consuming, so that a failed request leaves the purchase in the store for
        // another try.
        yield return purchaseInventory.RefundPurchase(purchase.UniquePurchaseId, receiptJsonPayload, refunded);
        if (!Succeeded(refunded, handler)) yield break;
        if (platform is null)
        {
            handler.OnError(GetPlatformDisposedError());
            yield break;
        }
        Response consumed = new();
        yield return platform.ConsumePurchase(purchase, consumed);
        Succeeded(consumed, handler);
    }
}
