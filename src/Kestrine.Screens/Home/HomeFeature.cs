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
        container.Bind<Signal<PlaySongScreenAnimationStart>>();
        container.Bind<Signal<PlaySongScreenAnimationEnd>>();
        container.Bind<PlaySongScreenModel>();
        container.Bind<HomePopups>();
        container.Bind<PlaySongScreenController>();
        container.Bind<FrontendInputMonitor>();
        container.BindCollection<IMenuTab>().FromMethod(static frontend => frontend.Resolve<PlaySongScreenController>()!);
        container.BindCollection<IMenuTabBadge>().From<ClaimableBoxesBadge>();
        container.BindCollection<IHomePopup>().From<VenueUnlocked>();
        container.BindCollection<IHomePopup>().From<StarRoadBoxes>();
        container.BindCollection<IHomePopup>().From<OptionalUpgrade>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.Add<PlaySongScreen>(templates.PlaySongScreen, ScreenLayer.Top, 0);
        screens.Add<CurrencyHUDProfileElement>(templates.PlaySongProfileElement, ScreenLayer.Top, 1);
        screens.AddDialog<PlaySongScreenSongTypeSelect>(templates.PlaySongScreenSongTypeSelect);
        screens.AddDialog<HowToGetDeluxeBeatmapsDialog>(templates.HowToGetDeluxeBeatmapsDialog, ScreenPersistenceType.NeverPersist);
        screens.AddDialog<DeluxeUnlockedStandaloneDialog>(templates.DeluxeUnlockedStandaloneDialog, ScreenPersistenceType.NeverPersist);
    }
}
