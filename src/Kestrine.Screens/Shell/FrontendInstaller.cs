using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shell;

/// <summary>Installs what the menus need. It lives through all plays of a session.</summary>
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
