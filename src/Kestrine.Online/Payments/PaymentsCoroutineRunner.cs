namespace Kestrine.Online.Payments;

/// <summary>Runs the routines of payments, which go on when scenes change.</summary>
public sealed class PaymentsCoroutineRunner : VantorCoroutineRunner
{
    public static PaymentsCoroutineRunner CreateCoroutineRunner() =>
        new SceneObject("PaymentCoroutineRunner") { Persistent = true }.Add<PaymentsCoroutineRunner>();
}
