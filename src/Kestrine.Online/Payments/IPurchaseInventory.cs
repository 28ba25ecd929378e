using System.Collections;
using Kestrine.Online.Analytics;

namespace Kestrine.Online.Payments;

/// <summary>The server's decision about a paid purchase.</summary>
public enum ConsumePurchaseResult { Unknown = 0, Accepted = 2, Dropped = 3, Rejected = 4 }

/// <summary>The server's record of purchases. Each routine calls its handler exactly once.</summary>
public interface IPurchaseInventory<T> where T : class, IGameProduct
{
    /// <summary>Answers with the products that are paid for but not claimed yet.</summary>
    IEnumerator GetUnclaimed(IResponseHandler<List<PurchasedProduct<T>>> handler);
    /// <summary>
    /// Registers a purchase with the server before the store is asked. If the answer is an error, the purchase must not go on.
    /// </summary>
    IEnumerator StartPurchase(T product, IResponseHandler<PurchasedProduct<T>?> startPurchaseResponse, string trafficSource);
    /// <summary>Answers whether to grant the purchase. If the server can't decide that now, the answer is an error.</summary>
    IEnumerator ConsumePurchase(
        IPurchase purchase, ISkuDetails skuDetails, string validationReceipt, IResponseHandler<ConsumeResponse<T>> consumeResponse);
    /// <summary>Tells the server that the player has received the product.</summary>
    IEnumerator Claim(PurchasedProduct<T> purchasedProduct, IResponseHandler handler);
    IEnumerator RefundPurchase(string transactionId, string validationReceipt, IResponseHandler handler);
    /// <summary>Deletes all data about purchases that is stored on this device.</summary>
    void HardReset();
    IEnumerator UpdatePurchase(
        PurchasedProduct<T> product, Model.Payments.PurchaseState state, IResponseHandler updatePurchaseResponse);
}

public sealed class ConsumeResponse<T> where T : class, IGameProduct
{
    ConsumeResponse() { }

    /// <summary>The product to grant, if the purchase was accepted.</summary>
    public PurchasedProduct<T>? PurchasedProduct { get; private init; }
    public ConsumePurchaseResult result { get; private init; }

    public static ConsumeResponse<T> Accepted(PurchasedProduct<T> purchasedProduct) =>
        new() { PurchasedProduct = purchasedProduct, result = ConsumePurchaseResult.Accepted };

    public static ConsumeResponse<T> Dropped() => new() { result = ConsumePurchaseResult.Dropped };
}

public interface IPurchaseInventoryFactory<T> where T : class, IGameProduct
{
    IPurchaseInventory<T> Create(
        IGamePayments<T> gamePayments, IPaymentService paymentService, StoreType storeType, IAttributionProvider attributionProvider);
}
