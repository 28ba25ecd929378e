using Kestrine.Online.Bridge;

namespace Kestrine.Online.Reminders;

/// <summary>Calls the library that shows notifications. Without the library, calls do nothing, and return false, 0 or null.</summary>
public static class AndroidNotificationPlugin
{
    public const string fullClassName = "vav.odozizedozez.notifications.VantorNotificationManager";
    public const string actionClassName = "vav.odozizedozez.notifications.NotificationAction";

    /// <summary>How prominently the system shows a channel's notifications.</summary>
    public enum Importance { None, Min, Low, Default, High, Max }

    public static bool IsHere => pluginClass is not null;

    static IPlatformObject? pluginClass => PlatformBridge.FindClass(fullClassName);

    public static void Init(string fireBaseApiKey, string fireBaseAppId, string firebaseGcmSenderId) =>
        Call("Init", fireBaseApiKey, fireBaseAppId, firebaseGcmSenderId);

    public static bool AndroidVersionRequiresExplicitNotificationPermission() =>
        pluginClass.Call<bool>("AndroidVersionRequiresExplicitNotificationPermission");

    /// <summary>Whether the system lets this channel notify now.</summary>
    public static bool AreNotificationsEnabled(PlatformNotificationChannel channel) => pluginClass.Call<bool>(
        "areNotificationsEnabled", channel.id, Lang.Tran(channel.title), channel.sound, ToInt(channel.vibration), ToInt(channel.light));

    /// <summary>Makes the system ask the player for permission. The next check of the permissions reads the answer.</summary>
    public static void RequestNotificationPermission() => Call("RequestNotificationPermission");

    public static void ShowSystemSettings(
        string title, string promptMessage, string showButtonLabel, string laterButtonLabel, string channel) =>
        Call("ShowSystemSettings", channel, title, promptMessage, showButtonLabel, laterButtonLabel);

    public static void SendNotification(PlatformScheduledNotification notification)
    {
        if (notification.template is not { channel: { } channel } template) return;
        Logger.InfoCh(PlatformNotifications.LogCh, "Sending notification to ", fullClassName, "id=", notification.instanceId);
        var body = notification.Translate(template.body);
        Call("SetNotification", template.view, notification.instanceId, template.id,
            (long)(notification.scheduleTime - Time.UtcNow).TotalMilliseconds,
            notification.Translate(template.title), body, body, channel.sound, template.bigIcon, template.icon, template.bigPicture,
            channel.id, notification.Translate(channel.title), ToInt(channel.vibration), ToInt(channel.light), template.customImage,
            PopulateActions([]));
    }

    public static void CancelNotification(string view, int id) => Call("CancelPendingNotification", view, id);
    public static void ClearNotifications() => Call("ClearShowingNotifications");

    /// <summary>
    /// Whether the reminder was shown. Some systems show none while the game is closed. If the library doesn't have this method, every
    /// reminder counts as shown.
    /// </summary>
    public static bool WasShown(int id)
    {
        try { return pluginClass is { } library && library.Call("wasShown", id) is not false; }
        catch (MissingMethodException) { return true; }
    }

    // The notification through which the player opened the game

    /// <summary>The id of the reminder through which the player opened the game; 0 or less for none.</summary>
    public static int LaunchInstanceId() => pluginClass.Call<int>("getLaunchInstanceId");
    public static bool LaunchWasRemote() => pluginClass.Call<bool>("getLaunchWasRemote");
    public static string? LaunchNotifId() => pluginClass.Call<string>("getLaunchNotifId");
    public static string? LaunchActionId() => pluginClass.Call<string>("getLaunchActionId");

    /// <summary>Requests the device's token, which is later passed to <see cref="AndroidNotificationPlatform.OnReceivedToken"/>.</summary>
    public static void RequestDeviceToken() => Call("RequestDeviceToken");

    public static void CreateChannel(
        string identifier, string name, string description, (byte R, byte G, byte B, byte A) lightColor, bool enableLights,
        string soundName, Importance importance, bool vibrate, long[] vibrationPattern) =>
        Call("CreateChannel", identifier, name, description, (int)importance, soundName, ToInt(enableLights), ToInt(lightColor),
            ToInt(vibrate), vibrationPattern);

    /// <summary>Returns the buttons as a list for the library; null for none.</summary>
    internal static IPlatformObject? PopulateActions(PlatformNotificationAction[] actions)
    {
        if (actions.Length == 0 || PlatformBridge.Create("java.util.ArrayList") is not { } list) return null;
        foreach (var action in actions)
        {
            var button = PlatformBridge.Create(actionClassName);
            button?.Call("setId", action.id);
            button?.Call("setTitle", action.title);
            button?.Call("setIcon", action.icon);
            list.Call("add", button);
        }
        return list;
    }

    /// <summary>Returns the colour as a number, without its alpha.</summary>
    internal static int ToInt((byte R, byte G, byte B, byte A) colour) => colour.R << 16 | colour.G << 8 | colour.B;

    static int ToInt(bool value) => value ? 1 : 0;

    static void Call(string method, params object?[] arguments) => pluginClass?.Call(method, arguments);
}

/// <summary>A button on a notification.</summary>
public readonly record struct PlatformNotificationAction(string id, string title, string icon = "", bool foreground = false);
