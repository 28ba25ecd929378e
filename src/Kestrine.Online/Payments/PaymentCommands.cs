/*
 * Holds the requests that take a purchase through the payment service: it is started, its receipt
 * is consumed, and the product is claimed or the purchase refunded. Each command fills its request
 * in PopulateRequest and copies what callers need from the response in HandleResponse.
 * HandleMocked makes up the outcome when there is no server. The mocked start and the mocked
 * consumption share state through MockedPurchases, so a sku can be consumed there only after a
 * purchase of it was started.
 */
using System.Globalization;
using Kestrine.Online.Rpc;

namespace Kestrine.Online.Payments;

using Kestrine.Model.Payments.Service;

/// <summary>A request to the payment service. Callers read the answer, or the error, from the command.</summary>
public abstract class PaymentRpcCommand<TReq, TResp> : AbstractRpcCommand<TReq, TResp> where TReq : ProtoItem, new() where TResp : ProtoItem
{
    protected abstract RpcType RpcEnumType { get; }
    public sealed override int RpcTypeCode => (int)RpcEnumType;

    /// <summary>
    /// Only logs, so the result properties of a failed command keep their initial values. Callers
    /// have to check for the error before they trust a result.
    /// </summary>
    protected override void HandleError(RpcError error) => IAPLog.Debug(error.code, GetType().Name, "failed", error.message);
}

/// <summary>
/// Announces a purchase to the server before the store is asked, and receives the server's record
/// of it.
/// </summary>
public sealed class StartPurchaseCommand(IGameProduct product, StoreType storeType, string trafficSource)
    : PaymentRpcCommand<StartPurchaseReq, StartPurchaseResp>
{
    protected override RpcType RpcEnumType => RpcType.StartPurchase;
    public StartPurchaseResultType PurchaseResult { get; private set; }
    public PurchasedProductTO? PurchaseProduct { get; private set; }

    protected override void PopulateRequest(StartPurchaseReq request)
    {
        request.timestamp = ServerTime.Now;
        // Without store details the request still goes out, with an empty currency and sku and a
        // price of "0". The price is text with a dot in every culture and no trailing zeros, so
        // 4.50 becomes "4.5". The dollar price comes from cents, 499 giving 4.99, and is rounded
        // because multiplying by 0.01 can leave a tiny binary error.
        request.purchase = new()
        {
            currencyCode = product.SkuDetails?.PriceCurrencyCode ?? "",
            localPrice = Math.Round(product.SkuDetails?.PriceAmount ?? 0, 2).ToString("0.##", CultureInfo.InvariantCulture),
            trafficSource = trafficSource, productId = product.GameProductId,
            sku = new() { skuId = product.SkuDetails?.StoreSkuId ?? "", storeType = storeType },
            usdTierPrice = Math.Round(product.USDReportingCents * 0.01, 2),
        };
    }

    /// <summary>
    /// A null response changes nothing, so PurchaseProduct stays null.
    /// </summary>
    protected override void HandleResponse(StartPurchaseResp? response)
    {
        if (response is not null)
        {
            PurchaseResult = response.result;
            PurchaseProduct = response.purchaseProduct;
        }
    }

    public override void HandleMocked()
    {
        // ConsumePurchaseCommand.HandleMocked knows only the store's sku, and needs this entry to
        // find the game's product again.
        MockedPurchases.Remember(product);
        PurchaseResult = StartPurchaseResultType.Ok;
        PurchaseProduct = new() { productId = product.GameProductId, purchaseId = Guid.NewGuid().ToString() };
    }
}

public sealed class ConsumePurchaseCommand(
    IPurchase purchase, ISkuDetails skuDetails, string receipt, StoreType storeType, AttributionTO? attribution)
    : PaymentRpcCommand<ConsumePurchaseReq, ConsumePurchaseResp>
{
    protected override RpcType RpcEnumType => RpcType.ConsumePurchase;
    /// <summary>
    /// Null until the server has answered, and still null after an error or an empty response.
    /// Callers must not take that for a decision.
    /// </summary>
    public Model.Payments.ConsumePurchaseResult? PurchaseResult { get; private set; }

    protected override void PopulateRequest(ConsumePurchaseReq request)
    {
        IAPLog.Debug("Consuming", purchase.UniquePurchaseId);
        // The transaction id and the date come from the purchase, but the sku comes from the
        // details passed in, so both must belong to the same product. The date is sent in UTC.
        request.receipt = new()
        {
            transactionId = purchase.UniquePurchaseId, jsonPayload = receipt,
            sku = new() { skuId = skuDetails.StoreSkuId, storeType = storeType }, purchaseDate = purchase.PurchaseDateTime.UtcDateTime,
        };
        request.attribution = attribution;
    }

    protected override void HandleResponse(ConsumePurchaseResp? response) => PurchaseResult = response?.consumedPurchaseResult;

    public override void HandleMocked()
    {
        // For a sku that was never remembered, PurchaseResult stays null, as if the server had
        // given no decision.
        if (MockedPurchases.FindProduct(skuDetails.StoreSkuId) is not { Length: > 0 } productId)
        {
            IAPLog.Debug("MockedConsume Missing the response. ");
            return;
        }
        // Derived from the store's id, so that a purchase that is reported again has the same id.
        PurchasedProductTO product = new() { productId = productId, purchaseId = "mocked-" + purchase.UniquePurchaseId };
        PurchaseResult = new() { result = ConsumePurchaseResultType.Accepted, product = product };
    }
}

public sealed class GetUnclaimedPurchasesCommand : PaymentRpcCommand<GetUnclaimedPurchasesReq, GetUnclaimedPurchasesResp>
{
    protected override RpcType RpcEnumType => RpcType.GetUnclaimedPurchases;
    /// <summary>
    /// Never null. It is also empty after an error, so only the error tells a failed request from a
    /// player with nothing unclaimed.
    /// </summary>
    public PurchasedProductTO[] products { get; private set; } = [];

    protected override void PopulateRequest(GetUnclaimedPurchasesReq request) { }
    protected override void HandleResponse(GetUnclaimedPurchasesResp? response) => products = response?.Unclaimed ?? [];
    public override void HandleMocked() { }
}

/// <summary>
/// Sends the server's own record of the purchase back to it. The response holds nothing that is
/// read, so success shows only as the absence of an error.
/// </summary>
public sealed class ClaimPurchaseCommand(PurchasedProductTO product) : PaymentRpcCommand<ClaimPurchaseReq, ClaimPurchaseResp>
{
    protected override RpcType RpcEnumType => RpcType.ClaimPurchase;

    protected override void PopulateRequest(ClaimPurchaseReq request)
    {
        IAPLog.Debug("Claiming", product.purchaseId);
        request.purchaseProduct = product;
    }

    protected override void HandleResponse(ClaimPurchaseResp? response) { }
    public override void HandleMocked() { }
}

public sealed class RefundPurchaseCommand(string transactionId, string validationReceipt, StoreType storeType)
    : PaymentRpcCommand<RefundPurchaseReq, RefundPurchaseResp>
{
    protected override RpcType RpcEnumType => RpcType.RefundPurchase;
    /// <summary>
    /// A null response gives Unknown. After an error, the enum's default value remains.
    /// </summary>
    public RefundPurchaseResultType Result { get; private set; }

    protected override void PopulateRequest(RefundPurchaseReq request)
    {
        // Logged as info, unlike the other commands' debug messages, so it reaches the log
        // collector once IAPLog.Init has set that up.
        IAPLog.Info("Refunding invalid purchase", transactionId);
        request.transactionId = transactionId;
        request.storeType = storeType;
        request.receiptJsonPayload = validationReceipt;
    }

    protected override void HandleResponse(RefundPurchaseResp? response) => Result = response?.Result ?? RefundPurchaseResultType.Unknown;
    public override void HandleMocked() => Result = RefundPurchaseResultType.Accepted;
}

/// <summary>
/// Reports a new state of a purchase that the server already knows. As with a claim, only an error
/// tells that it failed.
/// </summary>
public sealed class UpdatePurchaseCommand(PurchasedProductTO product, Model.Payments.PurchaseState state)
    : PaymentRpcCommand<UpdatePurchaseReq, UpdatePurchaseResp>
{
    protected override RpcType RpcEnumType => RpcType.UpdatePurchase;

    protected override void PopulateRequest(UpdatePurchaseReq request)
    {
        request.purchaseProduct = product;
        request.state = state;
    }

    protected override void HandleResponse(UpdatePurchaseResp? response) { }
    public override void HandleMocked() { }
}

/// <summary>Maps the store's products to the game's when there is no server. The mapping is kept in the prefs.</summary>
static class MockedPurchases
{
    /// <summary>
    /// Keeps these entries apart from other prefs. The store's sku follows it, so each sku has one
    /// entry and a later purchase overwrites it.
    /// </summary>
    const string KeyPrefix = "payments.mocked.";

    public static void Remember(IGameProduct product)
    {
        Prefs.SetString(KeyPrefix + product.SkuDetails?.StoreSkuId, product.GameProductId);
        // Written at once, so that a purchase which the store reports after a restart can still be
        // matched to its product.
        Prefs.Save();
    }

    public static string FindProduct(string storeSkuId) => Prefs.GetString(KeyPrefix + storeSkuId);
}
