using Kestrine.Workshop.Performance;

[assembly: Feature<PerformanceFeature>]

namespace Kestrine.Workshop.Performance;

public sealed class PerformanceFeature : Feature
{
    public override void BindPlay(DiVantorContainer container) => container.Bind<SongReport>();
}
