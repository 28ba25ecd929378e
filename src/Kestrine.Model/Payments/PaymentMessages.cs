/*
 * Defines the request and response pairs that take a purchase through the server. StartPurchaseReq
 * opens it and returns a PurchasedProductTO, ConsumePurchaseReq submits the store's receipt, and
 * ClaimPurchaseReq sends the product back to be claimed. GetUnclaimedPurchasesReq lists products
 * still waiting for that last step.
 */
namespace Kestrine.Model.Payments;

public enum StartPurchaseResultType { Unknown, Ok, SkuNotAvailable, Blocked, RequirementsNotSatisfied }

/// <summary>
/// The numbers are explicit and skip 1. They differ from RefundPurchaseResultType, where Rejected
/// is 3, the number of Dropped here, so never cast one to the other.
/// </summary>
public enum ConsumePurchaseResultType { Unknown = 0, Accepted = 2, Dropped = 3, Rejected = 4 }

public enum RefundPurchaseResultType { Unknown = 0, Accepted = 2, Rejected = 3 }

/// <summary>The states of a purchase on the server.</summary>
public enum PurchaseState : byte { Unknown, Started, Deferred, Cancelled, ReadyForClaim, Claimed }

[Record]
public partial class StartPurchaseReq : ProtoItem
{
    [F(4, Always)] public partial DateTime timestamp { get; set; }
    [F(5)] public PurchaseTO? purchase;
}

[Record]
public partial class StartPurchaseResp : ProtoItem
{
    [F(1, Always)] public StartPurchaseResultType result;
    /// <summary>
    /// Can be null, so check result before using it.
    /// </summary>
    [F(2)] public PurchasedProductTO? purchaseProduct;
}

[Record]
public partial class ConsumePurchaseReq : ProtoItem
{
    [F(1)] public ReceiptTO? receipt;
    [F(2)] public AttributionTO? attribution;
}

[Record]
public partial class ConsumePurchaseResp : ProtoItem
{
    /// <summary>
    /// The outcome is nested one level deeper than in StartPurchaseResp, so check for null before
    /// reading its result.
    /// </summary>
    [F(1)] public ConsumePurchaseResult? consumedPurchaseResult;
}

[Record]
public partial class ConsumePurchaseResult : ProtoItem
{
    [F(1, Always)] public ConsumePurchaseResultType result;
    [F(4)] public PurchasedProductTO? product;
}

[Record]
public partial class GetUnclaimedPurchasesReq : ProtoItem;

[Record]
public partial class GetUnclaimedPurchasesResp : ProtoItem
{
    [F(1)] public PurchasedProductTO[] Unclaimed;
}

[Record]
public partial class ClaimPurchaseReq : ProtoItem
{
    [F(1)] public PurchasedProductTO? purchaseProduct;
}

[Record]
public partial class ClaimPurchaseResp : ProtoItem;

[Record]
public partial class RefundPurchaseReq : ProtoItem
{
    /// <summary>
    /// Identifies the purchase together with storeType, as no PurchasedProductTO is sent with a
    /// refund.
    /// </summary>
    [F(1, Always)] public string transactionId;
    [F(2, Always)] public StoreType storeType;
    [F(3, Always)] public string receiptJsonPayload;
}

[Record]
public partial class RefundPurchaseResp : ProtoItem
{
    [F(1, Always)] public RefundPurchaseResultType Result;
}

[Record]
public partial class UpdatePurchaseReq : ProtoItem
{
    [F(1)] public PurchasedProductTO? purchaseProduct;
    [F(2, Always)] public PurchaseState state;
}

[Record]
public partial class UpdatePurchaseResp : ProtoItem;
