using Kestrine.Online.Payments;
using Kestrine.Screens.Payments;

[assembly: Feature<PaymentsFeature>]

namespace Kestrine.Screens.Payments;

/// <summary>Purchases for money, where there is a payment service. Nothing else makes a payment system: the desktop's store gives for nothing.</summary>
public sealed class PaymentsFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.BindSignal<IAPSystemInitialisedEvent>();
        container.BindSignal<IAPProductsClaimedEvent>();
        if (container.Resolve<IPaymentService>() is not { } paymentService) return;
        container.Bind<KestrineGamePayments>().And<IGamePayments<IAPPurchaseData>>();
        container.Bind<IPaymentSystem<IAPPurchaseData>>().FromMethod(session => PaymentsFactory.Create(
            session.Resolve<IGamePayments<IAPPurchaseData>>(), PaymentConfig<IAPPurchaseData>.ServerValidated(paymentService))!);
        container.Bind<KestrinePaymentsLifecycle>();
    }

    public override void BindFrontend(DiVantorContainer container) => container.Bind<ShopItemPayment>();
}
