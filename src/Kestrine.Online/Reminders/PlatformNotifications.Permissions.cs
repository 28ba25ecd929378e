using System.Collections;
using Kestrine.Model.Analytics;
using Kestrine.Online.Notifications;
using AnalyticsEventDynamicTO = Kestrine.Model.Commands.AnalyticsEventDynamicTO;
using ClickedNotification = Kestrine.Model.Analytics.Notification;

namespace Kestrine.Online.Reminders;

/// <summary>This part decides which channels may notify: those that the system allows and the player hasn't switched off.</summary>
public sealed partial class PlatformNotifications
{
    const string PREFS_KEY = "platformnotification.prefs";
    /// <summary>How many seconds <see cref="Enable"/> waits for the initialisation. Its caller locks the screen meanwhile.</summary>
    const double LongestStart = 10;

    readonly HashSet<string> enabledChannelIds = [];
    PlatformNotificationPref prefs = new();
    /// <summary>Whether permissions have changed since the last analytics event about them.</summary>
    bool analyticsChanged;
    bool hasRegisteredBefore, shouldSavePrefs, isRegisteringToken, hasSentToken;

    public new event Action<PlatformNotificationChannel, bool>? OnEnabled;
    public string? DeviceToken { get; private set; }
    public Action<string>? OnDeviceTokenChanged { get; set; }

    public PushNotificationSettings Settings => new()
    {
        channels = [.. config.Channels.Select(channel => new PushNotificationChannel
        {
            id = channel.id,
            status = !initialised ? PushNotificationChannel.PushNotificationChannelStatus.Undetermined
                : IsEnabled(channel) ? PushNotificationChannel.PushNotificationChannelStatus.Enabled
                : PushNotificationChannel.PushNotificationChannelStatus.Disabled,
        })],
    };

    public bool IsEnabled(PlatformNotificationChannel channel) => enabledChannelIds.Contains(channel.id);

    void SetEnabled(PlatformNotificationChannel channel, bool enabled)
    {
        if (!(enabled ? enabledChannelIds.Add(channel.id) : enabledChannelIds.Remove(channel.id))) return;
        analyticsChanged = true;
        OnEnabled?.Invoke(channel, enabled);
    }

    IEnumerator CheckPermissions()
    {
        Logger.InfoCh(LogCh, "Checking permissions");
        hasRegisteredBefore = false;
        yield return platform.CheckPermissions(config.Channels, (channel, state) =>
        {
            Logger.InfoCh(LogCh, channel.id, "Permissions", state);
            var isDisabled = IsManuallyDisabled(channel);
            if (isDisabled) Logger.InfoCh(LogCh, "notifications manually disabled");
            SetEnabled(channel, !isDisabled && state == NotificationPermissionState.Authorized);
            hasRegisteredBefore |= state is NotificationPermissionState.Authorized or NotificationPermissionState.Denied;
        });

        if (analyticsChanged && NewEvent("notification.permissions") is { } report)
        {
            Track(report.Add("any_channel_enabled", config.Channels.Any(IsEnabled)));
            analyticsChanged = false;
        }

        coroutineRunner.StartCoroutine(RegisterToken());
    }

    public IEnumerator Enable(PlatformNotificationChannel channel, bool showTip)
    {
        yield return Routine.WaitUntil(() => initialised, LongestStart);
        if (!initialised) yield break;
        SetManuallyDisable(channel, false);
        yield return CheckPermissions();
        if (!IsEnabled(channel)) yield return RequestPermissions(channel, showTip);
    }

    IEnumerator RequestPermissions(PlatformNotificationChannel channel, bool showPrompt)
    {
        Track(NewEvent("notification.requestPermissions")?.Add("platform_blocked", hasRegisteredBefore));
        var allow = !showPrompt;
        Logger.InfoCh(LogCh, "RequestPermissions for channel id:", channel.id, ", showPrompt:", showPrompt, ", allowNotifications:", allow,
            ", hasRegisteredBefore:", hasRegisteredBefore);

        if (showPrompt)
            yield return platform.ShowRegisterPrompt(
                Text(channel.requestPermissionsTipTitle), Text(channel.requestPermissionsTip), Text(channel.requestPermissionsTipTitleOk),
                Text(channel.requestPermissionsTipTitleCancel), answer => allow = answer);
        if (!allow) yield break;

        switch (platform.RequestPermissionAction(channel, hasRegisteredBefore))
        {
            case NotificationRequestPermissionResult.NeedToRequestPermissionNow:
                Track(NewEvent("notification.permissionRequested"));
                yield return platform.Register();
                yield return CheckPermissions();
                break;
            // The player decides in the system's settings. The next resume reads the result.
            case NotificationRequestPermissionResult.NeedToShowPlatformSettingsPrompt:
                platform.ShowSystemSettings(
                    Text(channel.requestSettingsTitle), Text(channel.requestSettingsBody), Text(channel.requestSettingsOk),
                    Text(channel.requestSettingsCancel), channel.id);
                break;
        }
    }

    static string Text(Translation? text) => Lang.Tran(text) ?? "";

    public void ManuallyDisable(PlatformNotificationChannel channel)
    {
        SetManuallyDisable(channel, true);
        coroutineRunner.StartCoroutine(CheckPermissions());
    }

    void SetManuallyDisable(PlatformNotificationChannel channel, bool disabled)
    {
        analyticsChanged = true;
        var pref = GetOrCreatePref(channel);
        if (pref.pushesEnabled != disabled) return;
        pref.pushesEnabled = !disabled;
        SavePrefs();
    }

    bool IsManuallyDisabled(PlatformNotificationChannel channel) =>
        prefs.channelPreferences.Find(pref => pref.channel_id == channel.id) is { pushesEnabled: false };

    PlatformNotificationChannelPref GetOrCreatePref(PlatformNotificationChannel channel)
    {
        if (prefs.channelPreferences.Find(pref => pref.channel_id == channel.id) is { } known) return known;
        PlatformNotificationChannelPref created = new(channel.Root) { channel = channel, pushesEnabled = true };
        prefs.channelPreferences.Add(created);
        return created;
    }

    void LoadPrefs()
    {
        prefs = new();
        if (EnvironmentPrefs.GetString(PREFS_KEY, "") is { Length: > 0 } text)
            try { prefs = ProtoItem.FromBytes<PlatformNotificationPref>(Convert.FromBase64String(text)); }
            catch (Exception e) { Logger.WarnCh(LogCh, "Failed to load notification prefs", e); }
        foreach (var channel in config.Channels) GetOrCreatePref(channel);
        // Keeps only the first entry of each existing channel.
        prefs.channelPreferences = [.. prefs.channelPreferences
            .Where(pref => config.GetChannelById(pref.channel_id) is not null).DistinctBy(static pref => pref.channel_id)];
        prefs.language = Lang.Language;
        SavePrefs();
    }

    void SavePrefs()
    {
        EnvironmentPrefs.SetString(PREFS_KEY, Convert.ToBase64String(prefs.ToBytes()));
        EnvironmentPrefs.Save();
        shouldSavePrefs = service is not { Parent.IsOnline: true };
        if (!shouldSavePrefs) service!.Queue(new SetPlatformNotificationPrefsCommand(prefs));
    }

    void OnOnline()
    {
        if (shouldSavePrefs) SavePrefs();
    }

    // Analytics events

    /// <summary>Returns null without analytics, or if events of the third event model are sent instead.</summary>
    AnalyticsEventDynamicTO? NewEvent(string name) => sendAnalyticsV3 ? null : analytics?.GetPooledEvent<AnalyticsEventDynamicTO>(name);

    void Track(AnalyticsEventDynamicTO? report)
    {
        if (report is not null) analytics!.TrackEvent(report);
    }

    void TrackClick(NotificationAction action, PlatformNotificationTemplate template)
    {
        if (analytics?.GetPooledEvent<NotificationClick>(nameof(NotificationClick)) is not { } click) return;
        click.notification = new()
        {
            type = action.isRemote ? ClickedNotification.NotificationType.Remote : ClickedNotification.NotificationType.Local,
            notification_id = template.id, channel_id = template.channel_id, display_time = action.scheduleTime,
        };
        analytics.TrackEvent(click);
    }

    // The token by which the server reaches this device

    IEnumerator RegisterToken()
    {
        if (isRegisteringToken || config.disablePush) yield break;

        isRegisteringToken = true;
        Logger.InfoCh(LogCh, "Requesting Token");
        var changed = false;
        yield return platform.RequestToken(token =>
        {
            if (token == DeviceToken) return;
            changed = true;
            DeviceToken = token;
            hasSentToken = false;
        });

        if (changed && DeviceToken is { Length: > 0 } newToken)
        {
            Logger.InfoCh(LogCh, "Token");
            SendToken();
            OnDeviceTokenChanged?.Invoke(newToken);
        }
        isRegisteringToken = false;
    }

    void SendToken()
    {
        if (hasSentToken || service is not { Parent.IsOnline: true } || string.IsNullOrEmpty(DeviceToken)) return;
        service.Queue(new RegisterPlatformTokenCommand(DeviceToken));
        hasSentToken = true;
    }
}
