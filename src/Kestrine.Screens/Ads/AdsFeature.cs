using Kestrine.Screens.Ads;

[assembly: Feature<AdsFeature>]

namespace Kestrine.Screens.Ads;

/// <summary>Ads that the player watches for something, and those that come by themselves.</summary>
public sealed class AdsFeature : Feature
{
    public override void BindApp(DiVantorContainer container)
    {
        container.BindSignal<VideoAdShownEvent>();
        container.BindSignal<VideoAdPaidRevenueEvent>();
    }
}
