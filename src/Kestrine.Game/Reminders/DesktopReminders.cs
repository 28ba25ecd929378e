using System.Collections;
using System.Globalization;
using Kestrine.Online.Bridge;
using Kestrine.Online.Reminders;
using Vantor.Platforms;

namespace Kestrine.Game.Reminders;

/// <summary>
/// Shows reminders on a desktop, as a phone's system does. The game itself shows each reminder when it is due, so none appears after the
/// game has closed. Only used on machines that can show notices.
/// </summary>
public sealed class DesktopReminders : Component, IPlatformObject
{
    const string AllowedKey = "reminders.allowed", ShownKey = "reminders.shown";

    readonly record struct Reminder(int Id, DateTime Due, string Title, string Text);

    [Inject] readonly IPrefsStorage prefs = null!;

    readonly List<Reminder> waiting = [];
    /// <summary>The system's ids of the notices that are shown, by the game's ids of the reminders.</summary>
    readonly Dictionary<int, uint> showing = [];
    INotices notices = null!;
    IDisposable? offer;

    /// <summary>The present time, even if the device's clock is changed while a reminder waits.</summary>
    static DateTime Now => VantorEngineServerTime.GetDeviceUtcTime();

    /// <summary>Registers this object as the notification plugin, if the system can show notices.</summary>
    public IEnumerator Offer()
    {
        var search = Engine.Platform.Notices;
        yield return search;
        // A test may have registered its own plugin.
        if (AndroidNotificationPlugin.IsHere || search.Result is not { } found) yield break;
        notices = found;
        offer = PlatformBridge.Add(AndroidNotificationPlugin.fullClassName, this);
    }

    public object? Call(string method, params object?[] arguments)
    {
        switch (method)
        {
            case "AndroidVersionRequiresExplicitNotificationPermission": return true;
            case "areNotificationsEnabled": return prefs.GetInt(AllowedKey, 0) == 1;
            case "RequestNotificationPermission":
                prefs.SetInt(AllowedKey, notices.AskPermission() ? 1 : 0);
                prefs.Save();
                return null;
            case "SetNotification":
                waiting.Add(new(
                    (int)arguments[1]!, Now.AddMilliseconds((long)arguments[3]!), (string)arguments[4]!, (string)arguments[5]!));
                return null;
            case "CancelPendingNotification":
                waiting.RemoveAll(reminder => reminder.Id == (int)arguments[1]!);
                return null;
            case "ClearShowingNotifications":
                RemoveShowing();
                prefs.DeleteKey(ShownKey);
                return null;
            case "wasShown": return ShownIds.Contains(((int)arguments[0]!).ToString(CultureInfo.InvariantCulture));
            case "getLaunchInstanceId":
                return notices.LastClicked is var clicked and > 0 ? showing.FirstOrDefault(shown => shown.Value == clicked).Key : 0;
            // These methods do nothing: a desktop gets no push notifications, and has no settings page for them.
            case "Init" or "ShowSystemSettings" or "getLaunchWasRemote" or "getLaunchNotifId" or "getLaunchActionId" or "RequestDeviceToken"
                or "CreateChannel": return null;
            default: throw new MissingMethodException(AndroidNotificationPlugin.fullClassName, method);
        }
    }

    /// <summary>Ids of the reminders that were shown. Stored, since the game may be closed before they are counted.</summary>
    string[] ShownIds => prefs.GetString(ShownKey, "").Split(' ', StringSplitOptions.RemoveEmptyEntries);

    protected override void OnUpdate()
    {
        for (var i = waiting.Count - 1; i >= 0; i--)
        {
            if (waiting[i] is var reminder && reminder.Due > Now) continue;
            waiting.RemoveAt(i);
            if (notices.Show(reminder.Title, reminder.Text) is not (> 0 and var shown)) continue;
            showing[reminder.Id] = shown;
            prefs.SetString(ShownKey, string.Join(' ', [.. ShownIds, reminder.Id.ToString(CultureInfo.InvariantCulture)]));
            prefs.Save();
        }
    }

    /// <summary>Removes all notices when the game closes, since a click on them would have no effect any more.</summary>
    protected override void OnQuit() => RemoveShowing();

    void RemoveShowing()
    {
        foreach (var shown in showing.Values) notices.Remove(shown);
        showing.Clear();
    }

    protected override void OnDestroyed() => offer?.Dispose();
}
