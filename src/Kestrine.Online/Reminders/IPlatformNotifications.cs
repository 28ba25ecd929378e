using System.Collections;

namespace Kestrine.Online.Reminders;

/// <summary>The reminders that the device shows while the player is away: planned anew at each pause, forgotten at each return.</summary>
public interface IPlatformNotifications : IDisposable
{
    IPlatformNotificationSelector Selector { get; }
    INotificationStorage Storage { get; }
    /// <summary>Each notification that brought the player here, the first one first.</summary>
    List<NotificationAction> LaunchedActions { get; }
    IEnumerator Initialise();
    IEnumerator Warmup();
    event Action<NotificationAction>? OnNotification;
    T? GetScheduler<T>() where T : class, ILocalNotificationScheduler;
    void AddScheduler<T>(T scheduler) where T : class, ILocalNotificationScheduler;
    /// <summary>A routine that asks the player and the system for permission, where that is needed.</summary>
    IEnumerator Enable(PlatformNotificationChannel channel, bool showTip);
    bool IsEnabled(PlatformNotificationChannel channel);
    event Action<PlatformNotificationChannel, bool>? OnEnabled;
    void ManuallyDisable(PlatformNotificationChannel channel);
    void Schedule();
    /// <summary>Has the server remind another player.</summary>
    void SendPush(string clide, PlatformNotificationTemplate notification, IReadOnlyDictionary<string, string>? replacements);
    void Pause();
    void Resume();
    string? DeviceToken { get; }
    Action<string>? OnDeviceTokenChanged { get; set; }
}

/// <summary>Plans reminders of one kind.</summary>
public interface ILocalNotificationScheduler
{
    void Schedule(INotificationStorage storage);
}

/// <summary>Chooses among the templates of a schedule.</summary>
public interface IPlatformNotificationSelector
{
    /// <summary>The player's test group.</summary>
    string ABTest { get; set; }
    PlatformNotificationTemplate? Pick(INotificationStorage storage, PlatformNotificationSchedule schedule);
}

/// <summary>Stores the reminders that schedulers plan, and how often earlier ones were seen and opened.</summary>
public interface INotificationStorage
{
    /// <summary>Null without a template.</summary>
    PlatformScheduledNotification? AddWithReplacements(
        PlatformNotificationTemplate? template, DateTime scheduleTime, IReadOnlyDictionary<string, string>? replacements);
    PlatformScheduledNotification? Add(PlatformNotificationTemplate? template, DateTime scheduleTime);
    List<PlatformScheduledNotification> Scheduled { get; }
    DateTime InstallDate { get; }
    DateTime LastSessionDate { get; }
    PlatformNotificationTracking GetOrCreateStats(PlatformNotificationTemplate template);
}
