/*
 * Binds the help desk's loader for the session, and the classes that use it in the menus for the
 * front end.
 */
using Kestrine.Game.Server;
using Kestrine.Screens.Support;

[assembly: Feature<SupportFeature>]

namespace Kestrine.Screens.Support;

/// <summary>Adds an external help desk, if the configuration has one.</summary>
public sealed class SupportFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.Bind<ZendeskHelper>().Lazy();
        container.BindGooglePlayGrouping();
    }

    public override void BindFrontend(DiVantorContainer container)
    {
        // PlayerSupportRoosters takes this signal in its constructor, and dispatches it after
        // adding answers or marking them as seen.
        container.BindSignal<PlayerSupportMessageUpdateEvent>();
        container.Bind<PlayerSupportRoosters>();
        container.Bind<PlayerSupportAccountInfo>();
        container.Bind<PlayerSupport>();
    }
}
