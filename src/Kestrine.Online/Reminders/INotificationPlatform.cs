using System.Collections;

namespace Kestrine.Online.Reminders;

public enum NotificationPermissionState { Unknown, Undetermined, None, Authorized, Denied }

public enum NotificationRequestPermissionResult { NoAction, NeedToShowPlatformSettingsPrompt, NeedToRequestPermissionNow }

/// <summary>Settings for reminders and push notifications on this system.</summary>
public sealed class PlatformNotificationConfig
{
    /// <summary>Whether <see cref="INotificationPlatform.Init"/> initialises Firebase, which delivers push notifications.</summary>
    public bool initFirebase = true;
    /// <summary>Whether other code initialises Firebase.</summary>
    public bool firebaseInitialisedExternally;
    /// <summary>Whether reminders are scheduled automatically when the player leaves, and removed when the player returns.</summary>
    public bool autoPauseResume = true;
    public string? fireBaseGcmSenderId, fireBaseApiKey, fireBaseAppId;
}

/// <summary>A notification through which the player opened the game.</summary>
/// <param name="scheduleTime">When the notification was due; DateTime.MinValue for a push notification.</param>
/// <param name="instanceId">The reminder's id; 0 for a push notification.</param>
public sealed record NotificationAction(
    PlatformNotificationTemplate? notification, DateTime scheduleTime, string? actionId, int instanceId, bool isRemote)
{
    public static NotificationAction Remote(PlatformNotificationTemplate notification, string? actionId) =>
        new(notification, DateTime.MinValue, actionId, 0, isRemote: true);

    public static NotificationAction Local(PlatformScheduledNotification scheduled, string? actionId) =>
        new(scheduled.template, scheduled.scheduleTime, actionId, scheduled.instanceId, isRemote: false);

    public override string ToString() => $"Remote: {isRemote}, Template: {notification?.id}, Action: {actionId}";
}

/// <summary>Shows reminders through the operating system.</summary>
public interface INotificationPlatform
{
    void Init(NotificationStorage storage, NotificationConfig config, PlatformNotificationConfig platformConfig);
    /// <summary>Reports the notification through which the player has returned, and the reminders that were only shown.</summary>
    IEnumerator OnResume(Action<NotificationAction> onNotification, Action<PlatformScheduledNotification> onExpired);
    IEnumerator CheckPermissions(
        PlatformNotificationChannel[] channels, Action<PlatformNotificationChannel, NotificationPermissionState> permission);
    void ShowSystemSettings(string title, string promptMessage, string showButtonLabel, string laterButtonLabel, string channel);
    /// <summary>Asks the system for the permission to show notifications.</summary>
    IEnumerator Register();
    /// <summary>Asks the player whether they want notifications, before the system asks for its permission.</summary>
    IEnumerator ShowRegisterPrompt(string title, string message, string allow, string dontAllow, Action<bool> allowed);
    NotificationRequestPermissionResult RequestPermissionAction(PlatformNotificationChannel channel, bool hasRegisteredBefore);
    void Schedule(PlatformScheduledNotification notification);
    /// <summary>Removes all reminders that are scheduled or on the screen.</summary>
    void ClearAll();
    IEnumerator RequestToken(Action<string> token);
    IEnumerator Warmup(PlatformNotificationTemplate template);
}
