using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

[assembly: Feature<HomeFeature>]

namespace Kestrine.Screens.Home;

/// <summary>The home tab.</summary>
public sealed class HomeFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<Signal<PlaySongScreenSetSongEvent>>();
        container.Bind<PlaySongScreenModel>();
        container.Bind<PlaySongScreenController>();
        container.BindCollection<IMenuTab>().FromMethod(static frontend => frontend.Resolve<PlaySongScreenController>()!);
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.Add<PlaySongScreen>(templates.PlaySongScreen, ScreenLayer.Top, 0);
}
