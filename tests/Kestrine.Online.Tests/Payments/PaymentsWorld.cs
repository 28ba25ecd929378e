using System.Collections;
using Quillon.Base.Async;
using Quillon.Hosting.Routines;
using Kestrine.Online.Payments;
using Kestrine.Online.Rpc;

namespace Kestrine.Online.Tests.Payments;

using Kestrine.Model.Payments.Service;
using ConsumePurchaseResult = Kestrine.Model.Payments.ConsumePurchaseResult;

sealed class Product(string id, int cents = 199) : IGameProduct
{
    public SkuType Type => SkuType.InAppPurchase;
    public string? PlayStoreSkuId => "play." + id;
    public string? AppStoreSkuId => "store." + id;
    public string GameProductId => id;
    public int USDReportingCents => cents;
    public ISkuDetails? SkuDetails { get; set; }
}

/// <summary>Two products, a store that can be told to fail, and a server that accepts whatever is paid for.</summary>
sealed class PaymentsWorld : IGamePayments<Product>, IPaymentService
{
    public readonly Product Gems = new("gems"), Pass = new("pass", 499);
    public readonly List<object> Asked = [];
    public readonly List<PurchasedProductTO> Unclaimed = [];
    public ConsumePurchaseResultType Verdict = ConsumePurchaseResultType.Accepted;
    public RefundPurchaseResultType Refund = RefundPurchaseResultType.Accepted;
    public readonly UnsteadyStore Store;
    public readonly IPaymentSystem<Product> System;

    public PaymentsWorld()
    {
        Store = new(GetGameProducts());
        var config = PaymentConfig<Product>.ServerValidated(this)!;
        config.PlatformFactory = new Factory(Store);
        System = PaymentsFactory.Create(this, config)!;
    }

    public IGameProductsConfig<Product> GetGameProducts() => new GameProductsConfig<Product>([Gems, Pass], []);
    public string GetClide() => "me";

    public bool IsOnline { get; set; } = true;

    public Routine? ExecuteCoroutine(IRpcCommand cmd) => Routine.Start(cmd.CoroutineExecution(command =>
    {
        command.CallStatus = new MockedNetworkCall();
        command.ReceivedResponseBody(Answer((RpcType)command.RpcTypeCode, command.GetRequestBody()!).ToBytes());
    }));

    ProtoItem Answer(RpcType type, ProtoItem request)
    {
        Asked.Add(request);
        return (type, request) switch
        {
            (RpcType.StartPurchase, StartPurchaseReq { purchase: { } purchase }) => new StartPurchaseResp
            {
                result = StartPurchaseResultType.Ok, purchaseProduct = new() { productId = purchase.productId, purchaseId = "opened" },
            },
            (RpcType.ConsumePurchase, ConsumePurchaseReq { receipt: { } receipt }) => new ConsumePurchaseResp
            {
                consumedPurchaseResult = new ConsumePurchaseResult
                {
                    result = Verdict,
                    product = new() { productId = receipt.sku!.skuId["store.".Length..], purchaseId = "server-" + receipt.transactionId },
                },
            },
            (RpcType.GetUnclaimedPurchases, _) => new GetUnclaimedPurchasesResp { Unclaimed = [.. Unclaimed] },
            (RpcType.RefundPurchase, _) => new RefundPurchaseResp { Result = Refund },
            _ => new UpdatePurchaseResp(),
        };
    }

    sealed class Factory(UnsteadyStore store) : IPaymentsPlatformFactory<Product>
    {
        public IPaymentsPlatform<Product> Create(
            IGameProductsConfig<Product> config, StoreType storeType, IMainThreadDispatcher dispatcher) => store;
    }
}

/// <summary>The simulated store, with errors and delays that a test can switch on.</summary>
sealed class UnsteadyStore(IGameProductsConfig<Product> config) : IPaymentsPlatform<Product>
{
    readonly VantorPaymentsPlatform<Product> store = new(config);

    public PaymentResponseCode? PurchaseError, ConnectError;
    /// <summary>Whether the store holds back its report of a payment.</summary>
    public bool IsSlow;
    public Func<IPurchase, bool> Invalid = static _ => false;
    public Action<List<IPurchase>>? Report;

    public StoreType StoreType => store.StoreType;
    public IEnumerator Connect(IResponseHandler handler) => ConnectError is { } error ? Fail(error, handler) : store.Connect(handler);

    public IEnumerator QueryAvailableSkus(IGameProductsConfig<Product> productConfig, IResponseHandler<IList<ISkuDetails>> handler) =>
        store.QueryAvailableSkus(productConfig, handler);

    public IEnumerator QueryExistingPurchases(IResponseHandler<IList<IPurchase>> handler) => store.QueryExistingPurchases(handler);

    public IEnumerator Purchase(ISkuDetails skuDetail, string obscuredUserId, bool simulateAskToBuy, IResponseHandler<IPurchase> handler)
    {
        if (PurchaseError is { } error)
        {
            handler.OnError(new PaymentsPlatformError(error, "As asked for", null, null));
            yield break;
        }
        Response<IPurchase> bought = new();
        yield return store.Purchase(skuDetail, obscuredUserId, simulateAskToBuy, bought);
        while (IsSlow) yield return null;
        handler.OnSuccess(bought.Result!);
    }

    public bool IsInvalid(IPurchase purchase) => Invalid(purchase);
    public IEnumerator ConsumePurchase(IPurchase purchase, IResponseHandler handler) => store.ConsumePurchase(purchase, handler);
    public IEnumerator StartRestorePurchases(IResponseHandler handler) => store.StartRestorePurchases(handler);
    public IEnumerator GetValidationReceipt(IPurchase purchase, IResponseHandler<string> handler) =>
        store.GetValidationReceipt(purchase, handler);
    public string? GetStoreSkuId(Product gameProduct) => store.GetStoreSkuId(gameProduct);
    public void SetAsyncPurchasesUpdatedCallback(Action<List<IPurchase>> callback) => Report = callback;
    public void Dispose() => store.Dispose();

    static IEnumerator Fail(PaymentResponseCode code, IErrorHandler handler)
    {
        handler.OnError(new PaymentsPlatformError(code, "As asked for", null, null));
        yield break;
    }
}
