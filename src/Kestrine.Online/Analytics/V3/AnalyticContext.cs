/*
 * Keeps the current session's data in one shared TO, from which events are stamped. StartSession
 * fills it, the builder hands each event of a matching type to Process, which copies the values,
 * and StopSession clears the session. An event processed outside a session gets a null session.
 */
using Kestrine.Model.Analytics;
using Platform = Kestrine.Model.Analytics.Platform;

namespace Kestrine.Online.Analytics.V3;

/// <summary>Adds an id, the time and the session to events of the third event model, in which each event has a class of its own.</summary>
public sealed class AnalyticContext(string appVersion) : IEventContext
{
    public Model.Analytics.AnalyticsContextTO TO { get; } = new() { app_version = appVersion };
    public bool CanSend => TO.session != null;

    public void StartSession(Session session, string clide)
    {
        TO.session = session;
        TO.clide = clide;
        TO.platform = AnalyticsUtils.Platform;
    }

    public void StopSession()
    {
        // This alone turns CanSend false; the platform and the app version stay set.
        TO.session = null;
        TO.clide = "";
    }

    public void Process(Model.Analytics.AnalyticsEventBaseTO baseEvent)
    {
        // Set here and not at sending, so a batch that is sent again keeps its ids. A second call
        // would replace them.
        baseEvent.event_uuid = Guid.NewGuid().ToString();
        baseEvent.event_timeMsecs = ServerTime.NowMs;
        baseEvent.session = TO.session;
        baseEvent.clide = TO.clide;
        baseEvent.app_version = TO.app_version;
        baseEvent.platform = TO.platform;
        baseEvent.event_source = EventSource.AnalyticsService;
    }
}

public sealed class AnalyticsEventBuilder : IEventBuilder<AnalyticContext>
{
    public void ProcessParameters(IEventStructure? structure, AnalyticContext session)
    {
        if (structure is Model.Analytics.AnalyticsEventBaseTO known) session.Process(known);
    }
}

public static class AnalyticsUtils
{
    public static Platform Platform =>
        OperatingSystem.IsAndroid() ? Platform.Android
        : OperatingSystem.IsIOS() ? Platform.IOS : Platform.Unknown;

    /// <summary>
    /// Any connection is reported as Wifi, since HasNetwork doesn't tell its kind.
    /// </summary>
    public static Network Network => new()
    {
        reachability = Engine.Platform.Facts.HasNetwork ? Network.NetworkReachability.Wifi : Network.NetworkReachability.NotReachable,
    };
}
