/*
 * Builds a payment system and connects its parts. The Create methods choose a store type and turn
 * failures into a logged null, while CreateSystem does the wiring and lets exceptions through. It
 * makes the runner first, then the platform and the inventory, and hands them to the system.
 * DefaultPaymentsPlatformFactory maps a store type to its platform class.
 */
using Kestrine.Online.Analytics;
using Kestrine.Online.Payments.AppStore;
using Kestrine.Online.Payments.GooglePlay;
using Kestrine.Online.Payments.Testing;

namespace Kestrine.Online.Payments;

/// <summary>Creates payment systems.</summary>
public static class PaymentsFactory
{
    /// <summary>
    /// Android is tested first, and AndroidNativeImplementation.IsHere selects Google Play on any
    /// operating system. Without it, a desktop gets the fake store.
    /// </summary>
    static StoreType DefaultStoreType =>
        OperatingSystem.IsAndroid() || AndroidNativeImplementation.IsHere ? StoreType.GooglePlay
        : OperatingSystem.IsIOS() ? StoreType.AppStore : StoreType.FakeStore;

    /// <summary>Returns null if payments aren't available. The log says why.</summary>
    public static IPaymentSystem<T>? Create<T>(
        IGamePayments<T>? gamePayments, PaymentConfig<T>? configuration = null, ISkuStorage? skuStorage = null,
        IAttributionProvider? paymentAttribution = null) where T : class, IGameProduct =>
        Create(gamePayments, DefaultStoreType, configuration, skuStorage, paymentAttribution);

    public static IPaymentSystem<T>? Create<T>(
        IGamePayments<T>? gamePayments, StoreType storeType, PaymentConfig<T>? configuration = null, ISkuStorage? skuStorage = null,
        IAttributionProvider? paymentAttribution = null) where T : class, IGameProduct
    {
        // Comes first, because the failures below are reported through this log.
        IAPLog.Init();
        if (gamePayments is null)
        {
            IAPLog.Warn(PaymentResponseCode.PaymentsNotConfiguredCorrectly,
                "The payment service needs an IGamePayments to provide the mapping of game to sku products.");
            return null;
        }

        try
        {
            // Thrown inside the try block, so a missing configuration gives the caller a logged
            // null, not an exception.
            ArgumentNullException.ThrowIfNull(configuration);
            // Passes no runner, so CreateSystem makes one that the system's Dispose will destroy.
            return CreateSystem(gamePayments, configuration, storeType, skuStorage, null, paymentAttribution);
        }
        catch (Exception e)
        {
            IAPLog.Warn(PaymentResponseCode.PaymentsSetupFailure, "Failed to create payments system.",
                e.Message.Contains("ClassNotFound")
                    ? "On the Android platform check you have the billing.aar and sharedpayments.aar included." : "", e.Message, e);
            return null;
        }
    }

    public static IPaymentSystem<T> CreateSystem<T>(
        IGamePayments<T> gamePayments, PaymentConfig<T> config, StoreType storeType, ISkuStorage? skuStorage,
        ICoroutineRunner? coroutineRunner = null, IAttributionProvider? paymentAttribution = null) where T : class, IGameProduct
    {
        // A test configuration gets a delegate around a real system, so the calls below are the
        // same for both.
        IPaymentSystem<T> system = config.IsTest ? new PaymentSystemTestDelegate<T>(new()) : new PaymentSystem<T>();
        // Needed before the platform, since the dispatcher that the platform factory receives is
        // built on the runner.
        coroutineRunner ??= PaymentsCoroutineRunner.CreateCoroutineRunner();
        system.SetCoroutineRunner(coroutineRunner);
        system.SetGamePayments(gamePayments);
        MainThreadDispatcher dispatcher = new(coroutineRunner);
        var platform = config.PlatformFactory.Create(gamePayments.GetGameProducts(), storeType, dispatcher);
        // Uses the type of the created store, which may differ from the requested one.
        var inventory = config.PurchaseInventoryFactory.Create(
            gamePayments, config.PaymentService!, platform.StoreType, paymentAttribution ?? new NoOpAttribution());
        system.SetPlatform(platform);
        system.SetPurchaseInventory(inventory);
        // Without a given storage, each system keeps its SKUs in its own memory and has to load
        // them again after a restart.
        system.SetSkuStorage(skuStorage ?? new InMemorySkuStorage());
        return system;
    }
}

/// <summary>Creates the store for the requested type.</summary>
public sealed class DefaultPaymentsPlatformFactory<T> : IPaymentsPlatformFactory<T> where T : class, IGameProduct
{
    /// <summary>
    /// An unsupported type throws. Create turns that into null, but a direct caller of CreateSystem
    /// gets the exception.
    /// </summary>
    public IPaymentsPlatform<T> Create(IGameProductsConfig<T> config, StoreType storeType, IMainThreadDispatcher dispatcher) =>
        storeType switch
        {
            StoreType.GooglePlay => new AndroidPaymentsPlatform<T>(dispatcher),
            StoreType.AppStore => new iOSPaymentsPlatform<T>(),
            StoreType.FakeStore => new VantorPaymentsPlatform<T>(config),
            _ => throw new ArgumentException("Unsupported StoreType " + storeType),
        };
}
