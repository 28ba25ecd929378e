namespace Kestrine.Online.Payments;

/// <summary>What the payment system needs from the game.</summary>
public interface IGamePayments<T> where T : class, IGameProduct
{
    IGameProductsConfig<T> GetGameProducts();
    /// <summary>The player's id.</summary>
    string GetClide();
}

/// <summary>All that the game sells for money.</summary>
public interface IGameProductsConfig<T> where T : class, IGameProduct
{
    T[] GameProducts { get; }
    /// <param name="id">The game's own id of the product.</param>
    T? Get(string id);
}

public sealed class GameProductsConfig<T>(T[] products, IAPSkuTemplate[] iapSkuTemplates) : IGameProductsConfig<T>
    where T : class, IGameProduct
{
    readonly Dictionary<string, T> gameIdsToProductIdentities = products.ToDictionary(static product => product.GameProductId);

    public T[] GameProducts { get; } = products;
    public IAPSkuTemplate[] SkuTemplates { get; } = iapSkuTemplates;

    public T? Get(string id) => gameIdsToProductIdentities.GetValueOrDefault(id);
}
