using System.Text.Json;

namespace Kestrine.Peer;

// These usings stand within the namespace to take precedence over the game service's records of the same names.
using Kestrine.Model.Payments;
using Kestrine.Model.Payments.Service;

/// <summary>
/// Checks the receipts of purchases, and remembers each purchase until the player has received it. A started purchase may be deferred or
/// cancelled. After its receipt has been checked, it is ready to be claimed by the command that gives the product to the player.
/// </summary>
public sealed class PaymentService : BatchService
{
    const string Reject = "reject-payments", Block = "block-payments";

    int rejected, blocked;

    public PaymentService(PeerHost host) : base(host)
    {
        host.FaultInjection.More[Reject] = words => rejected = int.Parse(words[1]);
        host.FaultInjection.More[Block] = words => blocked = int.Parse(words[1]);
    }

    public override string Name => "paymentservice";

    protected override ProtoItem? Answer(Call call, int type, byte[] body)
    {
        var player = Host.Players.Get(call.RequirePlayer());
        Hold(type, "opening", "checking");
        ProtoItem? answer;
        lock (player.Busy)
        {
            answer = Answer(player.Purchases, (RpcType)type, body);
            player.Save();
        }
        Hold(type, "opened", "checked");
        return answer;
    }

    void Hold(int type, string start, string check)
    {
        if ((RpcType)type == RpcType.StartPurchase) Host.FaultInjection.HoldAt(start);
        else if ((RpcType)type == RpcType.ConsumePurchase) Host.FaultInjection.HoldAt(check);
    }

    ProtoItem? Answer(List<PeerPurchase> purchases, RpcType type, byte[] body)
    {
        switch (type)
        {
            case RpcType.StartPurchase:
                return Start(purchases, ProtoItem.FromBytes<StartPurchaseReq>(body).purchase ?? new());
            case RpcType.ConsumePurchase:
                return new ConsumePurchaseResp
                {
                    consumedPurchaseResult = Check(purchases, ProtoItem.FromBytes<ConsumePurchaseReq>(body).receipt),
                };
            case RpcType.GetUnclaimedPurchases:
                return new GetUnclaimedPurchasesResp
                {
                    Unclaimed = [.. purchases.Where(static one => one.state == PurchaseState.ReadyForClaim)
                        .Select(static one => one.Describe())],
                };
            case RpcType.ClaimPurchase:
                if (Find(purchases, ProtoItem.FromBytes<ClaimPurchaseReq>(body).purchaseProduct)
                    is { state: PurchaseState.ReadyForClaim } ready)
                    ready.state = PurchaseState.Claimed;
                return null;
            case RpcType.RefundPurchase:
                return new RefundPurchaseResp { Result = Refund(purchases, ProtoItem.FromBytes<RefundPurchaseReq>(body).transactionId) };
            case RpcType.UpdatePurchase:
                var update = ProtoItem.FromBytes<UpdatePurchaseReq>(body);
                // The device can't change the state of a purchase that has been paid.
                if (Find(purchases, update.purchaseProduct) is { state: PurchaseState.Started or PurchaseState.Deferred } open
                    && update.state is PurchaseState.Deferred or PurchaseState.Cancelled) open.state = update.state;
                return null;
            default:
                return null;
        }
    }

    StartPurchaseResp Start(List<PeerPurchase> purchases, PurchaseTO wanted)
    {
        if (blocked > 0 && blocked-- > 0) return new() { result = StartPurchaseResultType.Blocked };
        if (!Config.GameConfig.IAPSkus.Any(sku => sku.AppStoreSkuId == wanted.sku?.skuId || sku.PlayStoreSkuId == wanted.sku?.skuId))
            return new() { result = StartPurchaseResultType.SkuNotAvailable };
        PeerPurchase purchase = new()
        {
            id = Guid.NewGuid().ToString(), productId = wanted.productId, skuId = wanted.sku!.skuId, state = PurchaseState.Started,
        };
        purchases.Add(purchase);
        return new() { result = StartPurchaseResultType.Ok, purchaseProduct = purchase.Describe() };
    }

    ConsumePurchaseResult Check(List<PeerPurchase> purchases, ReceiptTO? receipt)
    {
        if (rejected > 0 && rejected-- > 0 || receipt is not { sku.skuId: { Length: > 0 } sku, transactionId.Length: > 0 }
            || !IsGenuine(receipt, sku)) return new() { result = ConsumePurchaseResultType.Rejected };
        var purchase = purchases.Find(one => one.transactionId == receipt.transactionId);
        if (purchase is { state: PurchaseState.Claimed or PurchaseState.Cancelled })
            return new() { result = ConsumePurchaseResultType.Dropped };
        // The receipt may come days after the purchase was started, even if the player has cancelled it since.
        purchase ??= purchases.FindLast(one => one.skuId == sku && one.transactionId.Length == 0);
        if (purchase is null)
        {
            // The product was bought outside of the game.
            if (Config.GameConfig.IAPTemplates.FirstOrDefault(one => one.iapSku?.AppStoreSkuId == sku) is not { } product)
                return new() { result = ConsumePurchaseResultType.Rejected };
            purchases.Add(purchase = new() { id = Guid.NewGuid().ToString(), productId = product.id, skuId = sku });
        }
        (purchase.transactionId, purchase.state) = (receipt.transactionId, PurchaseState.ReadyForClaim);
        return new() { result = ConsumePurchaseResultType.Accepted, product = purchase.Describe() };
    }

    /// <summary>
    /// Whether the receipt's payload contains the ids of the receipt's transaction and of the product. Otherwise, the payload belongs to
    /// another purchase, or to none.
    /// </summary>
    static bool IsGenuine(ReceiptTO receipt, string sku)
    {
        try
        {
            using var payload = JsonDocument.Parse(receipt.jsonPayload);
            var transaction = payload.RootElement.TryGetProperty("transactionId", out var own)
                || payload.RootElement.TryGetProperty("orderId", out own)
                ? own.GetString() : null;
            // Google names a list of products, with one entry.
            var product = payload.RootElement.TryGetProperty("skus", out var skus) ? skus[0] : payload.RootElement.GetProperty("productId");
            return transaction == receipt.transactionId && product.GetString() == sku;
        }
        catch (Exception e) when (e is JsonException or KeyNotFoundException or InvalidOperationException or IndexOutOfRangeException)
        {
            return false;
        }
    }

    static RefundPurchaseResultType Refund(List<PeerPurchase> purchases, string transactionId)
    {
        if (purchases.Find(one => one.transactionId == transactionId) is not { } purchase) return RefundPurchaseResultType.Accepted;
        if (purchase.state == PurchaseState.Claimed) return RefundPurchaseResultType.Rejected;
        purchase.state = PurchaseState.Cancelled;
        return RefundPurchaseResultType.Accepted;
    }

    static PeerPurchase? Find(List<PeerPurchase> purchases, PurchasedProductTO? product) =>
        purchases.Find(one => one.id == product?.purchaseId);
}

[Record]
public partial class PeerPurchase : ProtoItem
{
    [F(1)] public string id;
    [F(2)] public string productId;
    [F(3)] public string skuId;
    /// <summary>The store's id of the transaction. Empty until the receipt comes.</summary>
    [F(4)] public string transactionId;
    [F(5)] public PurchaseState state;

    public PurchasedProductTO Describe() => new() { purchaseId = id, productId = productId };
}
