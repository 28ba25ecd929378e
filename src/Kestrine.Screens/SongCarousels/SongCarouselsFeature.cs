using Kestrine.Screens.SongCarousels;

[assembly: Feature<SongCarouselsFeature>]

namespace Kestrine.Screens.SongCarousels;

/// <summary>Carousels that present songs one after another, on the screens of events, seasons and the shop.</summary>
public sealed class SongCarouselsFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        container.BindSignal<SongCarouselSetMusicEvent>();
        container.BindSignal<SongCarouselInitialiseMusicEvent>();
        container.Bind<SongCarouselModel>();
    }
}
