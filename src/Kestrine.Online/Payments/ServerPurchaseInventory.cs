using System.Collections;
using Kestrine.Online.Analytics;
using Response = Quillon.Base.Async.Response;

namespace Kestrine.Online.Payments;

/// <summary>Keeps the record of purchases in the server's payment service.</summary>
public sealed class ServerPurchaseInventory<T>(
    IPaymentService paymentService, StoreType storeType, IGameProductsConfig<T> gameProductsConfig, IAttributionProvider paymentAttribution)
    : IPurchaseInventory<T> where T : class, IGameProduct
{
    static readonly TimeSpan AttributionPatience = TimeSpan.FromSeconds(5);

    /// <summary>
    /// If a purchased product is no longer in the game, the answer is an <see cref="UnknownProductPaid{T}"/> error, which carries the other
    /// purchases.
    /// </summary>
    public IEnumerator GetUnclaimed(IResponseHandler<List<PurchasedProduct<T>>> handler)
    {
        GetUnclaimedPurchasesCommand command = new();
        Response sent = new();
        yield return RunCommand(command, sent);
        if (sent.Error is { } error)
        {
            handler.OnError(error);
            yield break;
        }

        List<PurchasedProduct<T>> known = [];
        PaymentSystemError? unknown = null;
        foreach (var purchase in command.products)
            if (gameProductsConfig.Get(purchase.productId) is { } product) known.Add(new(product, purchase.purchaseId));
            else
            {
                unknown = NotFound(purchase.productId, "claim");
                IAPLog.Warn(unknown.Code, unknown.FriendlyMessage);
            }

        if (unknown is null) handler.OnSuccess(known);
        else handler.OnError(new UnknownProductPaid<T>(unknown, known));
    }

    public IEnumerator StartPurchase(T product, IResponseHandler<PurchasedProduct<T>?> purchaseResponse, string trafficSource)
    {
        StartPurchaseCommand command = new(product, storeType, trafficSource);
        Response sent = new();
        yield return RunCommand(command, sent);
        if (sent.Error is { } error)
        {
            purchaseResponse.OnError(error);
            yield break;
        }

        if (command.PurchaseResult == StartPurchaseResultType.Ok)
        {
            purchaseResponse.OnSuccess(command.PurchaseProduct is { } started ? new(product, started.purchaseId) : null);
            yield break;
        }

        purchaseResponse.OnError(command.PurchaseResult switch
        {
            StartPurchaseResultType.SkuNotAvailable => new PaymentServiceError(
                PaymentResponseCode.CommsSkuNotAvailable, "Sku not available on server."),
            StartPurchaseResultType.Blocked => new PaymentServiceError(
                PaymentResponseCode.CommsPaymentBlocked, "Player blocked from making payments."),
            StartPurchaseResultType.RequirementsNotSatisfied => new PaymentServiceError(
                PaymentResponseCode.CommsPaymentRequirementsNotMet, "Requirements Not Met On Server For Purchase"),
            _ => new PaymentServiceError(
                PaymentResponseCode.Unknown, $"Unknown start purchase response code {(int)command.PurchaseResult}"),
        });
    }

    public IEnumerator ConsumePurchase(
        IPurchase purchase, ISkuDetails skuDetails, string validationReceipt, IResponseHandler<ConsumeResponse<T>> consumeResponse)
    {
        CoroutineResult<AttributionTO?> attribution = new();
        yield return paymentAttribution.GetAttributionAsync().WaitAsync(AttributionPatience).ToEnumerator(attribution);
        if (attribution.Exception is { } exception)
            IAPLog.Warn(PaymentResponseCode.AttributionFailure, "Failed to get attribution", exception.Message, exception.StackTrace);
        ConsumePurchaseCommand command = new(purchase, skuDetails, validationReceipt, storeType, attribution.Result);
        Response sent = new();
        yield return RunCommand(command, sent);
        if (sent.Error is { } error)
        {
            consumeResponse.OnError(error);
            yield break;
        }
        IAPLog.Debug("consumed");
        Report(purchase, command.PurchaseResult, consumeResponse);
    }

    void Report(IPurchase purchase, Model.Payments.ConsumePurchaseResult? answer, IResponseHandler<ConsumeResponse<T>> consumeResponse)
    {
        switch (answer?.result.ToPlatform())
        {
            case null:
                consumeResponse.OnError(new PaymentSystemError(PaymentResponseCode.CommsPaymentFailed, "No purchase response",
                    "The product was probably not mapped to the purchase. purchaseId: "
                    + $"{purchase.UniquePurchaseId}, storeSkuId: {purchase.StoreSkuId}"));
                break;
            case ConsumePurchaseResult.Dropped:
                consumeResponse.OnSuccess(ConsumeResponse<T>.Dropped());
                break;
            case ConsumePurchaseResult.Accepted when answer.product is not { productId.Length: > 0 }:
                consumeResponse.OnError(new PaymentSystemError(PaymentResponseCode.ProductMissing, "Game Product missing",
                    "The server accepted the consume without specifying a product"));
                break;
            case ConsumePurchaseResult.Accepted when gameProductsConfig.Get(answer.product.productId) is { } product:
                consumeResponse.OnSuccess(ConsumeResponse<T>.Accepted(new(product, answer.product.purchaseId)));
                break;
            case ConsumePurchaseResult.Accepted:
                consumeResponse.OnError(NotFound(answer.product.productId, "consume"));
                break;
            default:
                consumeResponse.OnError(new PaymentSystemError(PaymentResponseCode.PurchaseRejected,
                    $"The Purchase was not accepted at this time. purchaseId: {purchase.UniquePurchaseId}, {answer.result}",
                    "The purchase could not be applied. The purchase will be recovered on restart"));
                break;
        }
    }

    public IEnumerator Claim(PurchasedProduct<T> purchasedProduct, IResponseHandler handler) => Tell(new ClaimPurchaseCommand(
        new() { productId = purchasedProduct.Product.GameProductId, purchaseId = purchasedProduct.UniquePurchaseId }), handler);

    /// <summary>If the server doesn't accept the refund, the answer is an error, and the purchase stays in the store.</summary>
    public IEnumerator RefundPurchase(string transactionId, string validationReceipt, IResponseHandler handler)
    {
        RefundPurchaseCommand command = new(transactionId, validationReceipt, storeType);
        Response sent = new();
        yield return RunCommand(command, sent);
        if (sent.Error is { } error) handler.OnError(error);
        else if (command.Result == RefundPurchaseResultType.Accepted) handler.OnSuccess();
        else handler.OnError(new PaymentServiceError(PaymentResponseCode.PurchaseRejected, $"The refund was answered {command.Result}"));
    }

    public IEnumerator UpdatePurchase(PurchasedProduct<T> purchaseProduct, Model.Payments.PurchaseState state, IResponseHandler handler) =>
        Tell(new UpdatePurchaseCommand(new()
        {
            productId = purchaseProduct.Product.GameProductId, purchaseId = purchaseProduct.UniquePurchaseId,
            usdTierPrice = purchaseProduct.Product.USDReportingCents,
        }, state), handler);

    /// <summary>Does nothing, since nothing is kept on this device.</summary>
    public void HardReset() { }

    /// <summary>Sends a command whose answer carries no data.</summary>
    IEnumerator Tell<TReq, TResp>(PaymentRpcCommand<TReq, TResp> command, IResponseHandler handler)
        where TReq : ProtoItem, new() where TResp : ProtoItem
    {
        Response sent = new();
        yield return RunCommand(command, sent);
        if (sent.Error is { } error) handler.OnError(error);
        else handler.OnSuccess();
    }

    /// <summary>Runs the command. The handler only gets errors; a successful answer stays in the command.</summary>
    IEnumerator RunCommand<TReq, TResp>(PaymentRpcCommand<TReq, TResp> command, IErrorHandler handler)
        where TReq : ProtoItem, new() where TResp : ProtoItem
    {
        if (!paymentService.IsOnline)
        {
            handler.OnError(Offline);
            yield break;
        }
        yield return paymentService.ExecuteCoroutine(command);
        if (command.Error is { } error) handler.OnError(new ErrorIncident(error.code, "RPC Failed", error.message));
        // The command was cancelled, or the object that ran its routine was destroyed.
        else if (!command.HasReceived) handler.OnError(Offline);
    }

    static PaymentServiceError Offline => new(PaymentResponseCode.PaymentsOffline, "Payments Offline");

    static PaymentSystemError NotFound(string productId, string toWhat) => new(PaymentResponseCode.ProductNotFoundInInventory,
        "Game Product not Found. gameProductId: " + productId,
        $"The server has asked the client to {toWhat} a game product it does not know about. "
        + "Check the client's game payment config is in sync with the server");
}

public static class Extensions
{
    /// <summary>Both enumerations have the same numbers.</summary>
    public static ConsumePurchaseResult ToPlatform(this ConsumePurchaseResultType result) => (ConsumePurchaseResult)result;
}

public sealed class DefaultPurchaseInventoryFactory<T> : IPurchaseInventoryFactory<T> where T : class, IGameProduct
{
    public IPurchaseInventory<T> Create(
        IGamePayments<T> gamePayments, IPaymentService paymentService, StoreType storeType, IAttributionProvider attributionProvider) =>
        new ServerPurchaseInventory<T>(paymentService, storeType, gamePayments.GetGameProducts(), attributionProvider);
}
