namespace Kestrine.Online.Payments;

/// <summary>A purchase that the server knows.</summary>
public sealed class PurchasedProduct<T>(T product, string uniquePurchaseId) where T : class, IGameProduct
{
    public T Product { get; set; } = product;
    /// <summary>The server's id of the purchase, not the store's.</summary>
    public string UniquePurchaseId { get; set; } = uniquePurchaseId;
}

/// <summary>The outcome of a purchase that didn't fail.</summary>
public sealed class PurchaseResult<T> where T : class, IGameProduct
{
    PurchaseResult() { }

    /// <summary>The product to grant. Null if the purchase was cancelled or is still pending.</summary>
    public PurchasedProduct<T>? PurchaseProduct { get; private init; }
    /// <summary>Whether the player or the server cancelled the purchase.</summary>
    public bool IsCancelled { get; private init; }
    /// <summary>Whether the purchase still has to be approved or paid. After that, a query finds it.</summary>
    public bool IsPending { get; private init; }

    public static PurchaseResult<T> Ok(PurchasedProduct<T> product) => new() { PurchaseProduct = product };
    public static PurchaseResult<T> Cancel() => new() { IsCancelled = true };
    public static PurchaseResult<T> Pending() => new() { IsPending = true };
}
