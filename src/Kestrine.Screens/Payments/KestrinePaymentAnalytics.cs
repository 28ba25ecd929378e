using Kestrine.Online.Analytics;
using Kestrine.Online.Payments;

namespace Kestrine.Screens.Payments;

/// <summary>Describes the player in payment events in the same way as in the session's other events.</summary>
public sealed class KestrinePaymentAnalytics : IPaymentAnalytics
{
    [Inject] readonly Analytics<AnalyticContext> analytics = null!;

    public AnalyticsContextTO? ContextTO => analytics.Context.TO;
}
