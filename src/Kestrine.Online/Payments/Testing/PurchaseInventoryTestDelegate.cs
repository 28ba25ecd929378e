using System.Collections;
using Kestrine.Online.Analytics;

namespace Kestrine.Online.Payments.Testing;

/// <summary>Wraps the server's record of purchases. With a test setting, purchases aren't registered before the payment.</summary>
public sealed class PurchaseInventoryTestDelegate<T>(IPurchaseInventory<T> inventory) : IPurchaseInventory<T> where T : class, IGameProduct
{
    public IEnumerator StartPurchase(T product, IResponseHandler<PurchasedProduct<T>?> startPurchaseResponse, string trafficSource)
    {
        if (PurchaseInventoryTestSettings.Instance.SkipStartPurchase)
        {
            IAPLog.Debug("test is set to skip start purchase");
            // The purchase continues in the store, although the server hasn't registered it.
            startPurchaseResponse.OnSuccess(null);
            yield break;
        }
        yield return inventory.StartPurchase(product, startPurchaseResponse, trafficSource);
    }

    public IEnumerator GetUnclaimed(IResponseHandler<List<PurchasedProduct<T>>> handler) => inventory.GetUnclaimed(handler);

    public IEnumerator ConsumePurchase(
        IPurchase purchase, ISkuDetails skuDetails, string validationReceipt, IResponseHandler<ConsumeResponse<T>> consumeResponse) =>
        inventory.ConsumePurchase(purchase, skuDetails, validationReceipt, consumeResponse);

    public IEnumerator Claim(PurchasedProduct<T> purchasedProduct, IResponseHandler handler) => inventory.Claim(purchasedProduct, handler);

    public IEnumerator RefundPurchase(string transactionId, string validationReceipt, IResponseHandler handler) =>
        inventory.RefundPurchase(transactionId, validationReceipt, handler);

    public void HardReset() => inventory.HardReset();

    public IEnumerator UpdatePurchase(
        PurchasedProduct<T> product, Model.Payments.PurchaseState state, IResponseHandler updatePurchaseResponse) =>
        inventory.UpdatePurchase(product, state, updatePurchaseResponse);
}

public sealed class PurchaseInventoryTestFactory<T>(IPurchaseInventoryFactory<T> delegateFactory) : IPurchaseInventoryFactory<T>
    where T : class, IGameProduct
{
    public IPurchaseInventoryFactory<T> DelegateFactroy { get; } = delegateFactory;

    public IPurchaseInventory<T> Create(
        IGamePayments<T> gamePayments, IPaymentService paymentService, StoreType storeType, IAttributionProvider attributionProvider) =>
        new PurchaseInventoryTestDelegate<T>(DelegateFactroy.Create(gamePayments, paymentService, storeType, attributionProvider));
}
