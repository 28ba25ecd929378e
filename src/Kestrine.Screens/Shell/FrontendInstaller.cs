using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shell;

/// <summary>Binds the services of the menus. They exist until the session ends, even while songs are played.</summary>
public sealed class FrontendInstaller : IDiInstaller
{
    public void InstallTo(DiVantorContainer container)
    {
        container.Bind<IDiUpdater>().And<IDiLateUpdater>().From<DiVantorBehaviour>();
        container.Bind<VantorFactory>();
        container.BindPooling();
        container.Bind<Signal<ContextEnabledEvent>>();
        container.Bind<Signal<ContextDisabledEvent>>();
        foreach (var feature in container.Resolve<IReadOnlyList<Feature>>()!) feature.BindFrontend(container);
        container.BindCollection<IHomePopup>().From<OptionalUpgrade>();
        container.Bind<ContextScreens>().From<FrontendContextScreens>();
    }
}
