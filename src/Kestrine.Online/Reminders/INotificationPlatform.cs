using System.Collections;

namespace Kestrine.Online.Reminders;

public enum NotificationPermissionState { Unknown, Undetermined, None, Authorized, Denied }

public enum NotificationRequestPermissionResult { NoAction, NeedToShowPlatformSettingsPrompt, NeedToRequestPermissionNow }

/// <summary>How reminders and pushes work with this system.</summary>
public sealed class PlatformNotificationConfig
{
    /// <summary>Whether the game starts the push platform itself.</summary>
    public bool initFirebase = true;
    /// <summary>Whether other code starts the push platform.</summary>
    public bool firebaseInitialisedExternally;
    /// <summary>Reminders are planned whenever the engine pauses, and checked when it resumes.</summary>
    public bool autoPauseResume = true;
    public string? fireBaseGcmSenderId, fireBaseApiKey, fireBaseAppId;
}

/// <summary>A notification through which the player opened the game.</summary>
/// <param name="scheduleTime">When the notification was due; DateTime.MinValue for a push notification.</param>
/// <param name="instanceId">0 for one that was pushed.</param>
public sealed record NotificationAction(
    PlatformNotificationTemplate? notification, DateTime scheduleTime, string? actionId, int instanceId, bool isRemote)
{
    public static NotificationAction Remote(PlatformNotificationTemplate notification, string? actionId) =>
        new(notification, DateTime.MinValue, actionId, 0, isRemote: true);

    public static NotificationAction Local(PlatformScheduledNotification scheduled, string? actionId) =>
        new(scheduled.template, scheduled.scheduleTime, actionId, scheduled.instanceId, isRemote: false);

    public override string ToString() => $"Remote: {isRemote}, Template: {notification?.id}, Action: {actionId}";
}

/// <summary>The operating system's side of reminders.</summary>
public interface INotificationPlatform
{
    void Init(NotificationStorage storage, NotificationConfig config, PlatformNotificationConfig platformConfig);
    /// <summary>Tells which notification brought the player here, and which fell due meanwhile.</summary>
    IEnumerator OnResume(Action<NotificationAction> onNotification, Action<PlatformScheduledNotification> onExpired);
    IEnumerator CheckPermissions(
        PlatformNotificationChannel[] channels, Action<PlatformNotificationChannel, NotificationPermissionState> permission);
    void ShowSystemSettings(string title, string promptMessage, string showButtonLabel, string laterButtonLabel, string channel);
    /// <summary>Asks the system for the permission.</summary>
    IEnumerator Register();
    /// <summary>Asks the player, before the system does.</summary>
    IEnumerator ShowRegisterPrompt(string title, string message, string allow, string dontAllow, Action<bool> allowed);
    NotificationRequestPermissionResult RequestPermissionAction(PlatformNotificationChannel channel, bool hasRegisteredBefore);
    void Schedule(PlatformScheduledNotification notification);
    /// <summary>Removes all reminders that are scheduled or on the screen.</summary>
    void ClearAll();
    IEnumerator RequestToken(Action<string> token);
    IEnumerator Warmup(PlatformNotificationTemplate template);
}
