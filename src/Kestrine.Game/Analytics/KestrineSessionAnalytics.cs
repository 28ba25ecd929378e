/*
 * Builds the upload side of analytics for a session and takes it down again at the end. Listen
 * makes a logger that uses the session's connection, hands it the events kept in
 * appAnalytics.Unsent, registers it with the logger manager and starts the session. OnDiDestroyed
 * undoes this in turn and puts what wasn't sent back into Unsent, where the next Listen finds it.
 * If appAnalytics isn't enabled, analyticsLogger stays null, and pausing and teardown do nothing.
 */
using Kestrine.Game.Social;
using Kestrine.Online.Analytics;
using Kestrine.Online.Analytics.Upload;
using Kestrine.Online.SignIn;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Game.Analytics;

/// <summary>
/// Sends a session's events to the server, and reports which screens the player opens. Only used with a real or a simulated server.
/// </summary>
public sealed class KestrineSessionAnalytics : IDiDestroyedHandler
{
    const int DefaultBatchSize = 10, MaxQueueSize = 100;
    static readonly TimeSpan DefaultInterval = TimeSpan.FromSeconds(10), DefaultMaxInterval = TimeSpan.FromSeconds(60);

    [Inject] readonly KestrineAppAnalytics appAnalytics = null!;
    [Inject] readonly Analytics<AnalyticContext> analytics = null!;
    [Inject] readonly AnalyticsLoggerManager loggerManager = null!;
    [Inject] readonly ConfigHandle<GameConfig> gameConfigHandle = null!;
    [Inject] readonly IMorvicPlayerData playerData = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly FacebookHandler facebookHandler = null!;
    [Inject(Optional = true)] readonly QuillSocialHYID? accountService = null;

    /// <summary>Null if analytics are turned off.</summary>
    RpcProxyAnalyticsLogger? analyticsLogger;
    /// <summary>
    /// Belongs to this object, so the object of the next session can report the login again.
    /// </summary>
    bool hasSentFacebookSocialEvent;

    [Inject]
    void Listen(
        CommsBootstrap comms, Signal<PauseResumeOrRestartEvent> appChanged, Signal<TrackAppViewSessionEvent> appView,
        Signal<FacebookLoginChangedEvent> facebookLoginChanged)
    {
        if (!appAnalytics.Enabled) return;

        var settings = gameConfigHandle.Data.Analytics;
        // An interval of zero or less counts as not set. If neither is set, uploads get a fixed
        // delay of 10 seconds, and both backoffs get 10 and 60 seconds.
        var interval = settings.sendInterval > TimeSpan.Zero ? settings.sendInterval : DefaultInterval;
        var maxInterval = settings.sendMaxInterval > TimeSpan.Zero ? settings.sendMaxInterval : DefaultMaxInterval;
        analyticsLogger = new(
            new AnalyticsServiceClient(comms.Services.Register(IAnalyticsServiceClient.ServiceName)),
            settings.maxBatchSize > 0 ? settings.maxBatchSize : DefaultBatchSize, new FixedDelay(interval),
            new ExponentialBackoffDelay(interval, maxInterval), new ExponentialBackoffDelay(interval, maxInterval), MaxQueueSize);

        // The backlog is handed over before the manager knows the logger, so it goes ahead of
        // newer events. Emptying Unsent afterwards keeps the same events from being logged twice.
        foreach (var report in appAnalytics.Unsent) analyticsLogger.LogEvent(report);
        appAnalytics.Unsent = [];
        loggerManager.AddLogger(analyticsLogger);
        analyticsLogger.Start();

        appChanged.Add(change =>
        {
            // A paused app can be ended by the system without further notice, so waiting events
            // are flushed now. The signal's other actions need no flush.
            if (change.Action != PauseResumeOrRestart.Paused) return;
            Logger.Info("Flushing KestrineSessionAnalytics because we paused.");
            analytics.Flush();
        });
        appView.Add(view => appAnalytics.TrackEvent(
            appAnalytics.GetEvent(AppViewEvent).Add(app_funnel_page, view.AppViewArea)));
        // Catches a login in the middle of a session. StartSession covers a player who was logged
        // in before.
        facebookLoginChanged.Add(_ => ReportFacebook());

        StartSession();
    }

    /// <summary>Whether the upload of events is paused. An upload takes processor time and memory that a play needs.</summary>
    public bool IsUploadPaused
    {
        set
        {
            if (analyticsLogger != null) analyticsLogger.IsPaused = value;
        }
    }

    public void FlushAnalytics() => analytics.Flush();

    void StartSession()
    {
        analytics.Start();
        analytics.Context.StartSession(
            new() { number = playerData.SessionCount, start_time = playerData.SessionStartedTime },
            new() { clide = playerData.Clide },
            new() { environment = AppConfig.EndPointName, config_versions = new() { game_config = gameConfigHandle.Version } });
        // Events from before the session are sent as a part of it.
        analytics.Flush();
        // Without an account service or a local user, no event is tracked. A user without an id is
        // reported with an empty social_id.
        if (accountService?.LocalUser is { } user)
            appAnalytics.TrackEvent(appAnalytics.GetEvent(SessionSocialPlatform).Add("social_source", "harrowby_id")
                .Add("social_id", user.id ?? ""));
        ReportFacebook();
    }

    /// <summary>Reports that the player is logged in to Facebook, once in each session.</summary>
    void ReportFacebook()
    {
        // The flag below is set only when every condition holds, so a player who logs in later can
        // still be reported. A logout raises the same signal, but stops at IsLoggedIn.
        if (hasSentFacebookSocialEvent || !featureFlags.FacebookEnabled || !facebookHandler.IsLoggedIn) return;
        hasSentFacebookSocialEvent = true;
        appAnalytics.TrackEvent(appAnalytics.GetEvent(SessionSocialPlatform).Add("social_source", "facebook"));
    }

    public void OnDiDestroyed()
    {
        if (analyticsLogger == null) return;
        // The session and the analytics stop while the logger is still registered, so anything
        // they log on the way can reach it. Unsent is taken last, when the logger has stopped.
        analytics.Context.StopSession();
        analytics.Stop();
        analyticsLogger.Stop();
        loggerManager.RemoveLogger(analyticsLogger);
        appAnalytics.Unsent = analyticsLogger.TakeUnsent();
    }
}
