namespace Kestrine.Online.Payments;

/// <summary>Of what a payment system is made.</summary>
public sealed class PaymentConfig<T> where T : class, IGameProduct
{
    PaymentConfig(IPaymentService? paymentService) => PaymentService = paymentService;

    internal IPaymentService? PaymentService { get; }
    internal bool IsServer => PaymentService is not null;
    public IPaymentsPlatformFactory<T> PlatformFactory { get; set; } = new DefaultPaymentsPlatformFactory<T>();
    public IPurchaseInventoryFactory<T> PurchaseInventoryFactory { get; set; } = new DefaultPurchaseInventoryFactory<T>();

    /// <summary>The server checks each purchase.</summary>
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
