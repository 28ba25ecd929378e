/*
 * Binds two menu analytics classes, each behind its own feature flag, and neither of them if
 * analytics is disabled, in which case the flags aren't even looked up.
 */
using Kestrine.Screens.Analytics;

[assembly: Feature<AnalyticsFeature>]

namespace Kestrine.Screens.Analytics;

/// <summary>Analytics events that the menus send by themselves.</summary>
public sealed class AnalyticsFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        if (!container.Resolve<KestrineAppAnalytics>()!.Enabled) return;
        var flags = container.Resolve<FeatureFlags>()!;
        if (flags.FrontendPerformanceAnalytics) container.Bind<KestrineFrontendAnalytics>();
        if (flags.SendSongCollectionFilterAnalyticsEvent) container.Bind<SongCollectionFilterAnalytics>();
    }
}
