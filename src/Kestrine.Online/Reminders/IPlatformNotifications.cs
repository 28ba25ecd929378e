using System.Collections;

namespace Kestrine.Online.Reminders;

/// <summary>
/// The reminders that the device shows while the player is away. They are scheduled when the player leaves the game, and removed when the
/// player returns.
/// </summary>
public interface IPlatformNotifications : IDisposable
{
    IPlatformNotificationSelector Selector { get; }
    INotificationStorage Storage { get; }
    /// <summary>The notifications through which the player has opened the game, the earliest first.</summary>
    List<NotificationAction> LaunchedActions { get; }
    IEnumerator Initialise();
    IEnumerator Warmup();
    event Action<NotificationAction>? OnNotification;
    T? GetScheduler<T>() where T : class, ILocalNotificationScheduler;
    void AddScheduler<T>(T scheduler) where T : class, ILocalNotificationScheduler;
    /// <summary>Returns a routine that asks the player and the system for permission, if that is needed.</summary>
    IEnumerator Enable(PlatformNotificationChannel channel, bool showTip);
    bool IsEnabled(PlatformNotificationChannel channel);
    event Action<PlatformNotificationChannel, bool>? OnEnabled;
    void ManuallyDisable(PlatformNotificationChannel channel);
    void Schedule();
    /// <summary>Makes the server send a notification to another player.</summary>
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

/// <summary>Chooses one of the reminder templates of a schedule.</summary>
public interface IPlatformNotificationSelector
{
    /// <summary>The player's test group.</summary>
    string ABTest { get; set; }
    PlatformNotificationTemplate? Pick(INotificationStorage storage, PlatformNotificationSchedule schedule);
}

/// <summary>Stores the reminders that schedulers plan, and how often earlier ones were seen and opened.</summary>
public interface INotificationStorage
{
    /// <summary>Adds a reminder, with replacements for the placeholders in its texts. Returns null if there is no template.</summary>
    PlatformScheduledNotification? AddWithReplacements(
        PlatformNotificationTemplate? template, DateTime scheduleTime, IReadOnlyDictionary<string, string>? replacements);
    PlatformScheduledNotification? Add(PlatformNotificationTemplate? template, DateTime scheduleTime);
    List<PlatformScheduledNotification> Scheduled { get; }
    DateTime InstallDate { get; }
    DateTime LastSessionDate { get; }
    PlatformNotificationTracking GetOrCreateStats(PlatformNotificationTemplate template);
}
