/*
 * Defines what a notification platform must offer and implements the part that runs when the
 * player returns. Init stores the settings that derived classes read, so it comes before
 * everything else. OnResume first lets CheckLaunch report the opened notification, then goes
 * through the stored reminders and reports those that are past due, were shown and weren't opened.
 * The no-op platform fills the same contract without an operating system, and works on the storage
 * alone.
 */
using System.Collections;

namespace Kestrine.Online.Reminders;

/// <summary>
/// The code that all operating systems share. It finds out through which notification the player has returned, and which others were
/// only shown.
/// </summary>
public abstract class BaseNotificationPlatform : Component, INotificationPlatform
{
    /// <summary>
    /// These three are null until Init has run.
    /// </summary>
    protected NotificationStorage storage = null!;
    protected NotificationConfig config = null!;
    protected PlatformNotificationConfig platformConfig = null!;

    /// <summary>
    /// An override has to call this, or the fields stay null and the first resume fails.
    /// </summary>
    public virtual void Init(NotificationStorage storage, NotificationConfig config, PlatformNotificationConfig platformConfig)
    {
        this.storage = storage;
        this.config = config;
        this.platformConfig = platformConfig;
    }

    /// <summary>
    /// The states come through the callback while the routine is being stepped, so a caller must
    /// run it to get them.
    /// </summary>
    public abstract IEnumerator CheckPermissions(
        PlatformNotificationChannel[] channels, Action<PlatformNotificationChannel, NotificationPermissionState> permission);
    public abstract void ShowSystemSettings(
        string title, string promptMessage, string showButtonLabel, string laterButtonLabel, string channel);
    public abstract IEnumerator Register();
    public abstract void Schedule(PlatformScheduledNotification notification);
    public abstract void Cancel(PlatformScheduledNotification notification);
    public abstract IEnumerator ShowRegisterPrompt(string title, string message, string allow, string dontAllow, Action<bool> allowed);
    public abstract NotificationRequestPermissionResult RequestPermissionAction(
        PlatformNotificationChannel channel, bool hasRegisteredBefore);
    protected abstract void CancelAll();

    public void ClearAll() => CancelAll();

    /// <summary>
    /// Each stored reminder leads to at most one of the two callbacks in a resume: an opened one
    /// isn't also reported as expired.
    /// </summary>
    public virtual IEnumerator OnResume(Action<NotificationAction> onNotification, Action<PlatformScheduledNotification> onExpired)
    {
        List<NotificationAction> launched = [];
        // This has to finish before the loop below, which relies on the launched list being
        // filled. Whoever runs this routine must therefore run the nested one to its end.
        yield return CheckLaunch(action =>
        {
            launched.Add(action);
            onNotification(action);
        });
        // Runs backwards so that onExpired may delete the reminder it is given: removing index 2
        // of three leaves 0 and 1 in place. The time is compared first, so WasShown is asked only
        // about reminders already due. A push has instance id 0, and so hides no reminder with
        // another id.
        for (var i = storage.Scheduled.Count - 1; i >= 0; i--)
            if (storage.Scheduled[i] is var due && due.scheduleTime < Time.UtcNow && WasShown(due)
                && !launched.Exists(action => action.instanceId == due.instanceId))
                onExpired(due);
        yield return null;
    }

    /// <summary>Whether a due reminder was shown. Those that fall due while the game is closed may never appear.</summary>
    protected abstract bool WasShown(PlatformScheduledNotification notification);

    /// <summary>Reports the notification through which the player opened the game, if any.</summary>
    protected abstract IEnumerator CheckLaunch(Action<NotificationAction> onNotification);

    /// <summary>
    /// Prepares nothing unless a platform overrides it.
    /// </summary>
    public virtual IEnumerator Warmup(PlatformNotificationTemplate template)
    {
        yield return null;
    }

    /// <summary>
    /// A caller can't rely on the callback, since the routine may end without a token.
    /// </summary>
    public abstract IEnumerator RequestToken(Action<string> token);
}

/// <summary>For machines that show no notifications. Everything counts as allowed, so that the player isn't asked.</summary>
public sealed class NoOpNotificationPlatform : BaseNotificationPlatform
{
    /// <summary>
    /// Static and writable, so changing it alters the answer for every channel and every instance.
    /// </summary>
    public static NotificationPermissionState PermissionState = NotificationPermissionState.Authorized;

    public override IEnumerator CheckPermissions(
        PlatformNotificationChannel[] channels, Action<PlatformNotificationChannel, NotificationPermissionState> permission)
    {
        foreach (var channel in channels) permission(channel, PermissionState);
        yield return null;
    }

    public override void ShowSystemSettings(
        string title, string promptMessage, string showButtonLabel, string laterButtonLabel, string channel) { }

    public override IEnumerator Register()
    {
        yield return null;
    }

    /// <summary>
    /// The reminder isn't passed on anywhere, so only its entry in storage exists.
    /// </summary>
    public override void Schedule(PlatformScheduledNotification notification) { }
    /// <summary>
    /// Deletes the stored entry, unlike the Android platform, whose Cancel leaves the storage
    /// alone.
    /// </summary>
    public override void Cancel(PlatformScheduledNotification notification) => storage.Delete(notification);
    protected override void CancelAll() => storage.DeleteAll();
    /// <summary>
    /// With this and a CheckLaunch that reports nothing, OnResume calls neither of its callbacks
    /// here, and overdue reminders stay in storage.
    /// </summary>
    protected override bool WasShown(PlatformScheduledNotification notification) => false;

    public override IEnumerator ShowRegisterPrompt(string title, string message, string allow, string dontAllow, Action<bool> allowed)
    {
        allowed(true);
        yield return null;
    }

    /// <summary>
    /// NoAction fits the other answers: there is no permission to request and no settings page to
    /// open.
    /// </summary>
    public override NotificationRequestPermissionResult RequestPermissionAction(
        PlatformNotificationChannel channel, bool hasRegisteredBefore) => NotificationRequestPermissionResult.NoAction;

    protected override IEnumerator CheckLaunch(Action<NotificationAction> onNotification)
    {
        yield return null;
    }

    /// <summary>
    /// Ends without calling back, so no device token is ever reported.
    /// </summary>
    public override IEnumerator RequestToken(Action<string> token)
    {
        yield return null;
    }
}
