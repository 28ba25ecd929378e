using Kestrine.Online.Analytics;
using Kestrine.Online.Payments;

namespace Kestrine.Screens.Payments;

/// <summary>Payments are told whose they are in the words of the session's other events.</summary>
public sealed class KestrinePaymentAnalytics : IPaymentAnalytics
{
    [Inject] readonly Analytics<AnalyticContext> analytics = null!;

    public AnalyticsContextTO? ContextTO => analytics.Context.TO;
}
