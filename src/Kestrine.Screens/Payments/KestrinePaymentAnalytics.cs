using Kestrine.Online.Analytics;
using Kestrine.Online.Payments;

namespace Kestrine.Screens.Payments;

/// <summary>Adds the same description of the player to payment events as to the session's other analytics events.</summary>
public sealed class KestrinePaymentAnalytics : IPaymentAnalytics
{
    [Inject] readonly Analytics<AnalyticContext> analytics = null!;

    public AnalyticsContextTO? ContextTO => analytics.Context.TO;
}
