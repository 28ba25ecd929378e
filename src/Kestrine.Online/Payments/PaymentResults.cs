namespace Kestrine.Online.Payments;

/// <summary>A purchase that the server knows.</summary>
public sealed class PurchasedProduct<T>(T product, string uniquePurchaseId) where T : class, IGameProduct
{
    public T Product { get; set; } = product;
    /// <summary>The server's, not the store's.</summary>
    public string UniquePurchaseId { get; set; } = uniquePurchaseId;
}

/// <summary>How a purchase ended, unless it failed.</summary>
public sealed class PurchaseResult<T> where T : class, IGameProduct
{
    PurchaseResult() { }

    /// <summary>What to grant now.</summary>
    public PurchasedProduct<T>? PurchaseProduct { get; private init; }
    /// <summary>By the player, or by the server.</summary>
    public bool IsCancelled { get; private init; }
    /// <summary>Whether the purchase will end later. A query finds it then.</summary>
    public bool IsPending { get; private init; }

    public static PurchaseResult<T> Ok(PurchasedProduct<T> product) => new() { PurchaseProduct = product };
    public static PurchaseResult<T> Cancel() => new() { IsCancelled = true };
    public static PurchaseResult<T> Pending() => new() { IsPending = true };
}
