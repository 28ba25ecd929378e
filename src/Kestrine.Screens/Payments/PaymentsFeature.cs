using Kestrine.Online.Analytics;
using Kestrine.Online.Payments;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;

[assembly: Feature<PaymentsFeature>]

namespace Kestrine.Screens.Payments;

/// <summary>
/// Adds purchases for real money, if there is a payment service. Without a service, no payment system is created, since the desktop's fake
/// store would give everything for free.
/// </summary>
public sealed class PaymentsFeature : Feature
{
    public override void BindApp(DiVantorContainer container) =>
        container.Bind<IPaymentAnalytics>().From<KestrinePaymentAnalytics>().Lazy();

    public override void BindSession(DiVantorContainer container)
    {
        container.BindSignal<IAPSystemInitialisedEvent>();
        container.Bind<RestoredIAPQueue>().Lazy();
        if (container.Resolve<IPaymentService>() is not { } paymentService)
        {
            Logger.LogCh("Game", "PaymentSystem Not Available.");
            return;
        }
        container.Bind<KestrineGamePayments>().And<IGamePayments<IAPPurchaseData>>();
        container.Bind<IPaymentSystem<IAPPurchaseData>>().FromMethod(session => CreateSystem(session, paymentService));
        container.Bind<PendingIAPDeviceStorage>();
        container.Bind<KestrinePaymentsLifecycle>();
    }

    /// <summary>
    /// Creates the payment system. If this fails, returns a system that tells its callers that there is no store, so that the session can
    /// continue.
    /// </summary>
    static IPaymentSystem<IAPPurchaseData> CreateSystem(DiContainer session, IPaymentService paymentService)
    {
        var game = session.Resolve<IGamePayments<IAPPurchaseData>>()!;
        if (PaymentsFactory.Create(game, PaymentConfig<IAPPurchaseData>.ServerValidated(paymentService),
            paymentAttribution: session.Resolve<IAttributionProvider>()) is { } made) return made;
        PaymentSystem<IAPPurchaseData> closed = new();
        closed.SetCoroutineRunner(PaymentsCoroutineRunner.CreateCoroutineRunner());
        closed.SetGamePayments(game);
        closed.SetSkuStorage(new InMemorySkuStorage());
        return closed;
    }

    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<ShopItemPurchaseMessagePopupsV2>();
        container.Bind<BuyingHelperIAPV2>();
        container.BindCollection<IHomePopup>().FromMethod(static frontend => frontend.Resolve<RestoredIAPQueue>()!);
        container.BindCollection<IHomePopup>().From<DroppedPurchaseNotice>();
    }

    public override void BindPlay(DiVantorContainer container)
    {
        container.Bind<ShopItemPurchaseMessagePopupsV2>().Lazy();
        container.Bind<BuyingHelperIAPV2>().Lazy();
    }
}
