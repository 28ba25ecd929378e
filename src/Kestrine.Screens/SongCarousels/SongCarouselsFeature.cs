using Kestrine.Screens.SongCarousels;

[assembly: Feature<SongCarouselsFeature>]

namespace Kestrine.Screens.SongCarousels;

/// <summary>Adds carousels that show songs one after another. They are used on the screens of events, seasons and the shop.</summary>
public sealed class SongCarouselsFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        container.BindSignal<SongCarouselSetMusicEvent>();
        container.BindSignal<SongCarouselInitialiseMusicEvent>();
        container.Bind<SongCarouselModel>();
    }
}
