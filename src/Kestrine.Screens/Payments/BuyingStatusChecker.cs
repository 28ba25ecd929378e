/*
 * Answers from feature flags and the payment system's readiness, read anew on each call with no
 * stored result.
 */
using Kestrine.Online.Payments;

namespace Kestrine.Screens.Payments;

/// <summary>Checks whether the shop is enabled, and whether payments are possible.</summary>
public sealed class BuyingStatusChecker
{
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    /// <summary>
    /// Stays null if no payment system is bound, which counts as not ready.
    /// </summary>
    [Inject(Optional = true)] readonly IPaymentSystem<IAPPurchaseData>? paymentSystem = null;

    public bool IsPaymentsSystemReady() => paymentSystem is { IsReady: true };
    public bool IsShopEnabled() => featureFlags.IsEnabled(gameConfig.ShopSettings.ShopEnabled);
    /// <summary>
    /// Both flags must be on; whether the payment system is ready is a separate question, answered
    /// by IsPaymentsSystemReady.
    /// </summary>
    public bool IsShopIAPsEnabled() =>
        featureFlags.IsEnabled(gameConfig.ShopSettings.ShopIAPsEnabled) && featureFlags.PaymentsSystemEnabled;
}
