using System.Globalization;

namespace Kestrine.Online.Analytics;

/// <summary>Adds an id, the time and the session's data to events. All events of a session share the records with its data.</summary>
public sealed class AnalyticContext(string appId, string appVersion) : IEventContext
{
    const string InstallIdKey = "analytics_install_id";
    const string EventVersion = "2.0";

    public AnalyticsContextTO TO { get; } = new() { application = new() { app_id = appId, app_version = appVersion } };
    public AnalyticsApplicationTO Application => TO.application!;
    public AnalyticsSessionTO? Session => TO.session;
    public AnalyticsClientTO? Client => TO.client;
    public AnalyticsServerTO? Server => TO.server;
    public bool CanSend => TO.session != null;

    public void StartSession(AnalyticsSessionTO session, AnalyticsClientTO client, AnalyticsServerTO server)
    {
        TO.session = session;
        TO.client = client;
        TO.server = server;
    }

    public void StopSession()
    {
        TO.session = null;
        TO.client = null;
        TO.server = null;
    }

    public void Process(AnalyticsEventBaseTO baseEvent)
    {
        baseEvent.event_id = Guid.NewGuid().ToString();
        baseEvent.event_version = EventVersion;
        baseEvent.event_timeMsecs = ServerTime.NowMs;
        baseEvent.session = Session;
        baseEvent.client = Client;
        baseEvent.server = Server;
        // Only the event for the session's start contains the id of the installation, so it can't share its record with other events.
        baseEvent.application = baseEvent is AnalyticsEventSessionStartTO
            ? new() { app_id = Application.app_id, app_version = Application.app_version, install_id = GetInstallId() } : Application;
    }

    /// <summary>Returns the installation's id, which is created on the first call and then stored.</summary>
    public string GetInstallId()
    {
        var known = Prefs.GetString(InstallIdKey);
        if (!string.IsNullOrEmpty(known)) return known;
        var made = string.Create(CultureInfo.InvariantCulture, $"{ServerTime.NowMs}-{Random.Shared.Next(10_000_000, 100_000_000)}");
        Prefs.SetString(InstallIdKey, made);
        Prefs.Save();
        return made;
    }
}

public sealed class AnalyticsEventBuilder : IEventBuilder<AnalyticContext>
{
    public void ProcessParameters(IEventStructure? structure, AnalyticContext session)
    {
        if (structure is AnalyticsEventBaseTO known) session.Process(known);
    }
}
