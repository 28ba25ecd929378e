/*
 * Registers the attribution services in two containers with different lifetimes. The app's
 * container gets the signals, listener and manager that gather data before sign-in; the session's
 * container gets what needs a player, such as the library's setup and the reporting of milestones.
 */
using Kestrine.Game.Tutorials;
using Kestrine.Online.Analytics;

namespace Kestrine.Game.Attribution;

public static class AttributionServices
{
    /// <summary>Binds the services that collect attribution data, even before a session begins.</summary>
    public static void BindAppAttribution(this DiVantorContainer app)
    {
        app.BindSignal<AppAttributionEvent>();
        app.BindSignal<AppAttributionReceivedEvent>();
        app.Bind<AppsFlyerEventListener>();
        app.Bind<AppAttributionManager>();
    }

    public static void BindSessionAttribution(this DiVantorContainer session)
    {
        session.BindSignal<VideoAdShownEvent>();
        session.BindSignal<VideoAdPaidRevenueEvent>();
        session.BindSignal<FacebookLoginChangedEvent>();
        session.BindSignal<FacebookFriendsLoaded>();
        session.Bind<GameAttributionManager>();
        session.Bind<AppsFlyerSetup>();
        session.Bind<AppsFlyerEvents>();
        // Lazy, so the flag and the install id are read when a provider is first needed; the id is
        // only known once the library is initialised. Without a library, the id is empty.
        session.Bind<IAttributionProvider>().FromMethod(static here => here.Resolve<FeatureFlags>()!.SendServerSidePaymentAttributionEvents
            ? new AttributionProvider(here.Resolve<IAttributionSdk>()?.InstallId ?? "") : new NoOpAttribution()).Lazy();
        session.Bind<FirebaseController>();
        session.Bind<FirebaseAnalyticsController>();
        session.Bind<ExternalAppEventDispatcher>();
        session.BindCollection<IActionRunner>().From<DispatchExternalEventActionRunner>();
    }
}
