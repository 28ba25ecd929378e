using System.Collections;
using Kestrine.Online.Analytics;
using Kestrine.Online.Notifications;

namespace Kestrine.Online.Reminders;

/// <summary>
/// Schedules reminders when the player leaves the game: each scheduler adds its own, and the system gets those that are allowed. When the
/// player returns, the reminders that were shown are counted, and all are removed.
/// </summary>
public sealed partial class PlatformNotifications : Component, IPlatformNotifications
{
    internal const string LogCh = "notifications";

    readonly LocalNotificationSchedulers schedulers = new();
    ICoroutineRunner coroutineRunner = null!;
    NotificationConfig config = null!;
    PlatformNotificationConfig platformConfig = null!;
    NotificationStorage storage = null!;
    INotificationPlatform platform = null!;
    NotificationService? service;
    IAnalytics? analytics;
    /// <summary>Whether to send events of the third event model. The game itself uses the second.</summary>
    bool sendAnalyticsV3;
    bool isLoaded, initialised, isAway;
    /// <summary>Counts the calls of <see cref="Schedule"/>. <see cref="CheckNotifications"/> stops if there is one meanwhile.</summary>
    int plans;

    public IPlatformNotificationSelector Selector { get; set; } = null!;
    public INotificationStorage Storage => storage;
    public List<NotificationAction> LaunchedActions { get; } = [];
    public event Action<NotificationAction>? OnNotification;

    /// <typeparam name="T">The implementation for the operating system.</typeparam>
    public static PlatformNotifications Create<T>(
        PlatformNotificationConfig platformConfig, NotificationService? service, IAnalytics? analytics, NotificationConfig config,
        ICoroutineRunner coroutineRunner, bool analyticsV3) where T : Component, INotificationPlatform, new()
    {
        SceneObject host = new("NotificationPlatform") { Persistent = true };
        return host.Add<PlatformNotifications>(created =>
        {
            created.platformConfig = platformConfig;
            created.service = service;
            created.config = config;
            created.coroutineRunner = coroutineRunner;
            created.analytics = analytics;
            created.sendAnalyticsV3 = analyticsV3;
            created.storage = new(EnvironmentPrefs.GlobalStorage);

            created.platform = host.Add<T>();
            created.platform.Init(created.storage, config, platformConfig);

            created.Selector = new PlatformNotificationSelector(config.abTest);
            created.AddScheduler(new RetentionScheduler(created.Selector, config));
            created.AddScheduler(new PeriodicScheduler(created.Selector, config));
            created.AddScheduler(new AdhocScheduler());

            if (service is null) return;
            service.Parent.OnOnline += created.OnOnline;
            service.Parent.OnOnline += created.SendToken;
        });
    }

    public static PlatformNotifications CreateOffline<T>(
        PlatformNotificationConfig platformConfig, IAnalytics? analytics, NotificationConfig config, ICoroutineRunner coroutineRunner,
        bool analyticsV3) where T : Component, INotificationPlatform, new() =>
        Create<T>(platformConfig, null, analytics, config, coroutineRunner, analyticsV3);

    public IEnumerator Initialise()
    {
        LoadPrefs();
        storage.Load();
        isLoaded = true;
        yield return CheckNotifications();
        yield return Warmup();
        initialised = true;
        // The player may have left while the game loaded, or before the permissions were known.
        isAway = IsPlayerAway;
        if (isAway) Schedule();
        // The player left during the initialisation and is back already. Resume does nothing before the initialisation has ended, so the
        // reminders are still scheduled.
        else if (plans > 0) Resume();
    }

    public IEnumerator Warmup()
    {
        foreach (var template in config.Notifications) yield return platform.Warmup(template);
    }

    public T? GetScheduler<T>() where T : class, ILocalNotificationScheduler => schedulers.Get<T>();
    public void AddScheduler<T>(T scheduler) where T : class, ILocalNotificationScheduler => schedulers.Add(scheduler);

    // Pausing and resuming

    static bool IsPlayerAway => Engine.IsPaused || Engine.Platform.MayBeMinimised;

    protected override void OnPaused(bool paused) => PauseOrResume();
    protected override void OnFocusChanged(bool focused) => PauseOrResume();

    /// <summary>
    /// Schedules reminders when the player leaves, and removes them when the player returns. Ignores further events in between, such as
    /// minimising the window: they would remove reminders that were already shown, without counting them.
    /// </summary>
    void PauseOrResume()
    {
        if (!platformConfig.autoPauseResume || isAway == IsPlayerAway) return;
        isAway = !isAway;
        if (isAway) Pause();
        else Resume();
    }

    public void Pause() => Schedule();

    public void Resume()
    {
        if (initialised) coroutineRunner.StartCoroutine(CheckNotifications());
    }

    IEnumerator CheckNotifications()
    {
        Logger.InfoCh(LogCh, "Check Notifications");
        var known = plans;
        yield return CheckPermissions();
        if (known != plans) yield break;
        yield return platform.OnResume(OnOpened, OnExpired);
        // If the player has left again meanwhile, new reminders are scheduled, which must be kept.
        if (known != plans) yield break;
        if (storage.Scheduled.Count == 0) yield break;
        ClearAll();
        // Saved at once, otherwise the next session would count the same reminders again.
        storage.Save();
    }

    public void Schedule()
    {
        if (!isLoaded) return;
        plans++;
        ClearAll();
        schedulers.Schedule(storage);
        for (var i = storage.Scheduled.Count - 1; i >= 0; i--)
        {
            var notification = storage.Scheduled[i];
            var isValid = IsValid(notification.template, notification.scheduleTime);
            Logger.InfoCh(LogCh, isValid ? "Scheduled" : "Ignored", notification.template?.id, notification.scheduleTime);
            if (isValid) platform.Schedule(notification);
            else storage.Delete(notification);
        }
        storage.Save();
    }

    void ClearAll()
    {
        platform.ClearAll();
        storage.DeleteAll();
    }

    internal bool IsValid(PlatformNotificationTemplate? template, DateTime scheduleTime)
    {
        if (template is null) return Refuse("localNotification Null");
        if (template.channel is not { } channel) return Refuse("no channel defined", template.id);
        if (!IsEnabled(channel)) return false;
        if (template.icon == "") return Refuse("icon not defined", template.id);
        if (string.IsNullOrEmpty(Lang.Tran(template.title))) return Refuse("android title not defined", template.id);
        if (string.IsNullOrEmpty(Lang.Tran(template.body))) return Refuse("android body not defined", template.id);
        if (string.IsNullOrEmpty(Lang.Tran(template.iosBody))) return Refuse("ios body not defined", template.id);
        return scheduleTime >= Time.UtcNow;
    }

    static bool Refuse(params ReadOnlySpan<object?> why)
    {
        Logger.WarnCh(LogCh, why);
        return false;
    }

    void OnOpened(NotificationAction action)
    {
        if (action.notification is not { } template) return;
        var statistics = storage.GetOrCreateStats(template);
        statistics.seen++;
        statistics.actioned++;
        LaunchedActions.Add(action);
        OnNotification?.Invoke(action);
        if (sendAnalyticsV3) TrackClick(action, template);
        else if (NewEvent("notification.click") is { } click)
        {
            click.Add("notification_template_id", template.id).Add("notification_type", action.isRemote ? "remote" : "local");
            if (!action.isRemote) click.Add("notification_schedule_time", DateUtils.DateTimeToUnixMs(action.scheduleTime));
            Track(click);
        }
    }

    void OnExpired(PlatformScheduledNotification notification)
    {
        if (notification.template is not { } template) return;
        storage.GetOrCreateStats(template).seen++;
        Track(NewEvent("notification.expired")?.Add("notification_template_id", template.id)
            .Add("notification_schedule_time", notification.scheduleTimeMsecs).Add("notification_type", "local"));
    }

    public void SendPush(string clide, PlatformNotificationTemplate notification, IReadOnlyDictionary<string, string>? replacements)
    {
        if (config.disablePush) return;
        service?.Queue(new SendPlatformNotificationCommand(clide, notification, NotificationStorage.ToRecords(replacements)));
    }

    public void Dispose()
    {
        if (this) Object.Destroy();
    }

    protected override void OnDestroyed()
    {
        if (service?.Parent is not { } connection || !connection) return;
        connection.OnOnline -= OnOnline;
        connection.OnOnline -= SendToken;
    }
}
