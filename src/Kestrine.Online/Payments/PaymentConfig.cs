using Kestrine.Online.Payments.Testing;

namespace Kestrine.Online.Payments;

/// <summary>The parts from which a payment system is created.</summary>
public sealed class PaymentConfig<T> where T : class, IGameProduct
{
    PaymentConfig(IPaymentService? paymentService)
    {
        PaymentService = paymentService;
        PlatformFactory = new DefaultPaymentsPlatformFactory<T>();
        PurchaseInventoryFactory = new DefaultPurchaseInventoryFactory<T>();
    }

    internal IPaymentService? PaymentService { get; }
    internal bool IsServer => PaymentService is not null;
    /// <summary>Whether testers can make payments fail. A later change of the setting applies to the next payment system only.</summary>
    internal bool IsTest { get; } = PaymentsPlatformTestSettings.IsTestEnabled;

    public IPaymentsPlatformFactory<T> PlatformFactory
    {
        get;
        set => field = IsTest ? new PaymentsPlatformTestFactory<T>(value) : value;
    }

    public IPurchaseInventoryFactory<T> PurchaseInventoryFactory
    {
        get;
        set => field = IsTest ? new PurchaseInventoryTestFactory<T>(value) : value;
    }

    /// <summary>A configuration with which the server checks each purchase. Null without a payment service.</summary>
    public static PaymentConfig<T>? ServerValidated(IPaymentService? paymentService)
    {
        if (paymentService is not null) return new(paymentService);
        IAPLog.Warn(PaymentResponseCode.PaymentsNotConfiguredCorrectly,
            "The payment service comms is missing, can't create a server validated payments system. "
            + "Use either ClientValidation or provide a PaymentService via QLComms.");
        return null;
    }

    public static PaymentConfig<T> ClientValidated() => new(null);
}
