using Kestrine.Game.Tutorials;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

[assembly: Feature<HomeFeature>]

namespace Kestrine.Screens.Home;

/// <summary>The home tab.</summary>
public sealed class HomeFeature : Feature
{
    public override void BindSession(DiVantorContainer container) =>
        container.BindCollection<IActionRunner>().From<ShowFeatureUnlockedDialogActionRunner>();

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
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.Add<PlaySongScreen>(templates.PlaySongScreen, ScreenLayer.Top, 0);
        screens.AddDialog<PlaySongScreenSongTypeSelect>(templates.PlaySongScreenSongTypeSelect);
        screens.AddDialog<HowToGetDeluxeBeatmapsDialog>(templates.HowToGetDeluxeBeatmapsDialog, ScreenPersistenceType.NeverPersist);
        screens.AddDialog<MedalCountAchievedScreen>(templates.MedalCountAchievedScreen);
        screens.AddDialog<DeluxeUnlockedStandaloneDialog>(templates.DeluxeUnlockedStandaloneDialog, ScreenPersistenceType.NeverPersist);
    }
}
