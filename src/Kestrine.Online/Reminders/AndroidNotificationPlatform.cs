/*
 * Hands reminders to the notification library and turns its answers into the callbacks that the
 * game expects. Init must run first, since storage, config and platformConfig are null until then.
 * On each resume the base class calls CheckLaunch, which reports a launch once as remote or local,
 * and then WasShown for the reminders that are due. A device token comes back separately:
 * RequestToken asks for it and polls a field, which the library fills through Call and
 * OnReceivedToken.
 */
using System.Collections;
using Kestrine.Online.Bridge;

namespace Kestrine.Online.Reminders;

/// <summary>
/// Shows reminders through the library of <see cref="AndroidNotificationPlugin"/>, which may exist on other systems than Android, too.
/// </summary>
public sealed class AndroidNotificationPlatform : BaseNotificationPlatform, IPlatformObject
{
    const string LogCh = PlatformNotifications.LogCh;
    const double LongestWaitForToken = 30;

    /// <summary>
    /// Empty means that no token has arrived since the last request.
    /// </summary>
    string receivedToken = "";
    /// <summary>
    /// The launch that was handled last, so that later resumes don't report it again. Ids start
    /// above 0, so 0 matches no launch.
    /// </summary>
    int lastLaunchedInstanceId;

    public override void Init(NotificationStorage storage, NotificationConfig config, PlatformNotificationConfig platformConfig)
    {
        Logger.InfoCh(LogCh, "Init Notifications");
        base.Init(storage, config, platformConfig);
        // The base class has stored its settings by now, so local reminders work even if Firebase
        // is left out or its settings are incomplete.
        if (!platformConfig.initFirebase) return;
        // Null and empty both count as missing. Only the first missing setting is logged, and
        // Firebase is initialised only if all three are present.
        if (platformConfig.fireBaseGcmSenderId is not { Length: > 0 } senderId) Logger.WarnCh(LogCh, "FireBaseGcmSenderId missing");
        else if (platformConfig.fireBaseApiKey is not { Length: > 0 } apiKey) Logger.WarnCh(LogCh, "FireBaseApiKey missing");
        else if (platformConfig.fireBaseAppId is not { Length: > 0 } appId) Logger.WarnCh(LogCh, "FireBaseAppId missing");
        else AndroidNotificationPlugin.Init(apiKey, appId, senderId);
    }

    public override IEnumerator CheckPermissions(
        PlatformNotificationChannel[] channels, Action<PlatformNotificationChannel, NotificationPermissionState> permission)
    {
        foreach (var channel in channels) permission(channel, ReadPermission(channel));
        yield return null;
    }

    /// <summary>
    /// Notifications that are off count as Undetermined where the system has an explicit permission
    /// to ask for, and as Denied where it has none. Without the library both calls return false,
    /// which gives Denied.
    /// </summary>
    static NotificationPermissionState ReadPermission(PlatformNotificationChannel channel)
    {
        if (AndroidNotificationPlugin.AreNotificationsEnabled(channel)) return NotificationPermissionState.Authorized;
        return AndroidNotificationPlugin.AndroidVersionRequiresExplicitNotificationPermission()
            ? NotificationPermissionState.Undetermined : NotificationPermissionState.Denied;
    }

    public override void ShowSystemSettings(
        string title, string promptMessage, string showButtonLabel, string laterButtonLabel, string channel) =>
        AndroidNotificationPlugin.ShowSystemSettings(title, promptMessage, showButtonLabel, laterButtonLabel, channel);

    /// <summary>
    /// Ends without waiting for the player's answer, so permissions have to be checked again
    /// afterwards.
    /// </summary>
    public override IEnumerator Register()
    {
        Logger.InfoCh(LogCh, "Register");
        AndroidNotificationPlugin.RequestNotificationPermission();
        yield return null;
    }

    /// <summary>Shows nothing, since the system asks the player itself.</summary>
    public override IEnumerator ShowRegisterPrompt(string title, string message, string allow, string dontAllow, Action<bool> allowed)
    {
        Logger.InfoCh(LogCh, "ShowRegisterPrompt");
        allowed(true);
        yield return null;
    }

    /// <summary>
    /// The settings prompt is chosen only if the player has registered before and the system has no
    /// explicit permission. In all other cases the permission is requested, whichever channel it
    /// is.
    /// </summary>
    public override NotificationRequestPermissionResult RequestPermissionAction(
        PlatformNotificationChannel channel, bool hasRegisteredBefore) =>
        hasRegisteredBefore && !AndroidNotificationPlugin.AndroidVersionRequiresExplicitNotificationPermission()
            ? NotificationRequestPermissionResult.NeedToShowPlatformSettingsPrompt
            : NotificationRequestPermissionResult.NeedToRequestPermissionNow;

    public override void Schedule(PlatformScheduledNotification notification) => AndroidNotificationPlugin.SendNotification(notification);

    /// <summary>
    /// The view and id have to be the ones that Schedule passed to the library for this reminder.
    /// </summary>
    public override void Cancel(PlatformScheduledNotification notification) =>
        AndroidNotificationPlugin.CancelNotification(notification.template?.view ?? "", notification.instanceId);

    /// <summary>
    /// Pending reminders are cancelled one by one from storage, then those on the screen are
    /// cleared. The stored entries stay, and Cancel must not remove them while this loop runs over
    /// the list.
    /// </summary>
    protected override void CancelAll()
    {
        foreach (var notification in storage.Scheduled) Cancel(notification);
        AndroidNotificationPlugin.ClearNotifications();
    }

    protected override bool WasShown(PlatformScheduledNotification notification) =>
        AndroidNotificationPlugin.WasShown(notification.instanceId);

    protected override IEnumerator CheckLaunch(Action<NotificationAction> onNotification)
    {
        var launched = AndroidNotificationPlugin.LaunchInstanceId();
        if (launched > 0 && launched != lastLaunchedInstanceId)
        {
            // Remembered before it is reported, so a launch that can't be matched is not tried
            // again. If the id is 7 on two resumes in a row, only the first one reports it.
            lastLaunchedInstanceId = launched;
            if (AndroidNotificationPlugin.LaunchWasRemote()) TellRemote(onNotification);
            else TellLocal(launched, onNotification);
        }
        yield return null;
    }

    /// <summary>
    /// A push carries a template id, which is looked up in the configuration. Without an id nothing
    /// happens, and an unknown one is only logged.
    /// </summary>
    void TellRemote(Action<NotificationAction> onNotification)
    {
        if (AndroidNotificationPlugin.LaunchNotifId() is not { Length: > 0 } id) return;
        if (config.GetNotificationById(id) is { } template) onNotification(NotificationAction.Remote(template, null));
        else Logger.InfoCh(LogCh, "launch notification unknown", id);
    }

    /// <summary>
    /// Needs the reminder's stored entry, so entries must not be deleted before the launch has been
    /// checked.
    /// </summary>
    void TellLocal(int id, Action<NotificationAction> onNotification)
    {
        if (storage.Scheduled.Find(scheduled => scheduled.instanceId == id) is not { } notification)
        {
            Logger.WarnCh(LogCh, "Launched from notification", id, "but not found in storage");
            return;
        }
        Logger.InfoCh(LogCh, "Launched from notification", id);
        onNotification(NotificationAction.Local(notification, AndroidNotificationPlugin.LaunchActionId()));
    }

    /// <summary>
    /// Ends without calling back if Firebase isn't in use or no token arrives in time.
    /// </summary>
    public override IEnumerator RequestToken(Action<string> token)
    {
        if (!platformConfig.firebaseInitialisedExternally && !platformConfig.initFirebase) yield break;
        // Cleared before the request, so that an older token isn't taken for the answer, and an
        // answer that arrives during the call isn't wiped.
        receivedToken = "";
        AndroidNotificationPlugin.RequestDeviceToken();
        // Looks once a second, so a token that arrives after 2.5 seconds is passed on after about
        // 3. One that arrives after the deadline is stored but not reported.
        for (var deadline = Time.Unscaled + LongestWaitForToken; receivedToken == "" && Time.Unscaled < deadline;)
            yield return new WaitSeconds(1);
        if (receivedToken == "") Logger.WarnCh(LogCh, "failed to get platform token");
        else token(receivedToken);
    }

    public void OnReceivedToken(string token) => receivedToken = token;

    /// <summary>Called by the library, which finds this object by its name in the scene.</summary>
    object? IPlatformObject.Call(string method, params object?[] arguments)
    {
        // The accepted name follows the C# method, so renaming OnReceivedToken also changes what
        // the library has to call.
        if (method != nameof(OnReceivedToken)) throw new MissingMethodException(nameof(AndroidNotificationPlatform), method);
        // Anything but a single string becomes "", which RequestToken treats as no token yet.
        OnReceivedToken(arguments is [string token] ? token : "");
        return null;
    }
}
