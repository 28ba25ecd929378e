using System.Collections;
using Kestrine.Online.Payments;

namespace Kestrine.Game.Payments;

/// <summary>The simulated store of desktops. Developers can remove its products, or keep it from connecting.</summary>
public sealed class KestrineVantorPaymentsPlatform<T>(IGameProductsConfig<T> config)
    : VantorPaymentsPlatform<T>(config, live, hasSkus: !Debug_RemoveAllSkus) where T : class, IGameProduct
{
    static readonly SingleStoreGuard live = new("VantorPaymentsPlatforms");

    /// <summary>Whether the next store that is created has no products.</summary>
    public static bool Debug_RemoveAllSkus { get; set; }
    /// <summary>Whether to simulate a store to which the game never finishes connecting.</summary>
    public static bool Debug_BlockConnect { get; set; }

    public static new void LoseInstanceRefForTestingOnly() => live.Clear();

    public override IEnumerator Connect(IResponseHandler handler)
    {
        IAPLog.Debug("Connect()");
        yield return null;
        if (Debug_BlockConnect)
            while (true) yield return new WaitSeconds(100);
        handler.OnSuccess();
    }
}

public sealed class KestrineFakePayments<T> : IPaymentsPlatformFactory<T> where T : class, IGameProduct
{
    public IPaymentsPlatform<T> Create(IGameProductsConfig<T> config, StoreType storeType, IMainThreadDispatcher dispatcher) =>
        new KestrineVantorPaymentsPlatform<T>(config);
}
