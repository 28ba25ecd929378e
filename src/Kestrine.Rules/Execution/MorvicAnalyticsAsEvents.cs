namespace Kestrine.Rules.Execution;

/// <summary>Passes analytics events to the event dispatcher, for the host to send.</summary>
public sealed class MorvicAnalyticsAsEvents(
    IMorvicEventDispatcher events, IMorvicPlayerData player, IMorvicTime time, TesselRoot root, GameConfig gameConfig) : IMorvicAnalytics
{
    AnalyticsApplicationTO? applicationTO;
    AnalyticsSessionTO? sessionTO;
    AnalyticsClientTO? clientTO;
    AnalyticsServerTO? serverTO;

    /// <summary>False on players' devices, since the server runs and reports the same commands.</summary>
    public bool Enabled { get; set; } = MorvicEnvironment.IsOnServer || MorvicEnvironment.IsDebug;

    public void Track(MorvicAnalyticEvent evt)
    {
        if (!Enabled) return;
        evt.EventTime = time.ExecutionTimestamp;
        evt.SessionId = player.SessionGuid;
        evt.SessionStartTime = player.SessionStartedTime;
        evt.SessionNumber = player.SessionCount;
        evt.ApplicationBlock = applicationTO ??= CreateApplication();
        events.DispatchAllocated(evt);
    }

    public void Track(string eventType, AnalyticsEventAttributesTO attributes)
    {
        if (!Enabled) return;
        AnalyticsEventStaticTO evt = new(root) { event_type = eventType, attributes = attributes };
        PopulateBaseEvent(evt);
        events.DispatchAllocated(evt);
    }

    void PopulateBaseEvent(AnalyticsEventBaseTO evnt)
    {
        // Analytics events aren't stored in the profile, so this id may differ between device and server.
        evnt.event_id = Guid.NewGuid().ToString();
        evnt.event_version = "2.0";
        evnt.event_time = time.ExecutionTimestamp;
        evnt.session = sessionTO ??= new() { number = player.SessionCount, start_time = player.SessionStartedTime };
        evnt.client = clientTO ??= new() { clide = player.Clide };
        evnt.server = serverTO ??= new() { config_versions = new() { game_config = gameConfig.version } };
        evnt.application = applicationTO ??= CreateApplication();
        // Only the first event of a session names the installation.
        applicationTO.install_id = evnt.event_type == KestrineAnalyticsConstants.Event_SessionStart ? player.InstallId : "";
    }

    AnalyticsApplicationTO CreateApplication() =>
        new() { app_id = player.AppId, app_version = player.ClientVersion, install_id = player.InstallId };
}
