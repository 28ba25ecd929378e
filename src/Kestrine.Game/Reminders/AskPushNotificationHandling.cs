using System.Collections;
using System.Globalization;
using Kestrine.Game.Commands;
using Kestrine.Game.Developer;
using Kestrine.Game.Tutorials;

namespace Kestrine.Game.Reminders;

/// <summary>Asks the player to allow reminders, and stores when and how often it has asked.</summary>
public sealed class AskPushNotificationHandling(
    LumoraNotificationsService notificationsService, IPrefsStorage prefsStorage, GameConfig gameConfig, IMorvicClient morvicClient,
    EventBus eventBus, [Inject(Optional = true)] CommsBootstrap? commsBootstrap)
{
    const string LastRequestKey = "notifsLastRequest", RequestedCountKey = "notifsRequestedCount", Channel = "notifications";

    public IEnumerator AskPermission(bool showNativeDialog)
    {
        var settings = gameConfig.FtueConfig;
        using var locked = (settings.blockInteractionsDuringPushNotificationPrompt ? eventBus : null)
            .LockInteraction("AskingPushPermission");
        Logger.InfoCh(Channel, "AskPushNotificationHandling.AskPermission()");
        if (notificationsService is not { PlatformNotifications: { } reminders, GeneralChannel: { } channel }) yield break;
        yield return reminders.Enable(channel, showNativeDialog);
        SavePromptedTime();
        IncrementNativePromptedCount();
        var isEnabled = notificationsService.IsEnabled;
        Logger.InfoCh(Channel, "PlatformNotifications permission request finished, pushNotificationsEnabled:", isEnabled);
        if (!isEnabled || settings.notificationPermissionAcceptedFlag is not { } flag) yield break;
        morvicClient.Execute(new SetFtueFlag_MorvicAudit(gameConfig.Root) { Flag = flag, Value = true });
        commsBootstrap?.FlushServicesAndComms();
    }

    public void SavePromptedTime() =>
        prefsStorage.SetString(LastRequestKey, DateUtils.DateTimeToUnixMs(Time.UtcNow).ToString(CultureInfo.InvariantCulture));

    public DateTime GetPromptedTime() => DateUtils.UnixMsToDateTime(
        long.TryParse(prefsStorage.GetString(LastRequestKey, "0"), CultureInfo.InvariantCulture, out var time) ? time : 0);

    public void IncrementNativePromptedCount() => prefsStorage.SetInt(RequestedCountKey, GetPromptedCount() + 1);
    public int GetPromptedCount() => prefsStorage.GetInt(RequestedCountKey, 0);
}

sealed class AskPushNotificationsActionRunner(
    AskPushNotificationHandling handling, [Inject(Optional = true)] ITestRuns? testRuns) : BaseActionRunner<AskPushNotificationsAction>
{
    protected override IEnumerator? RunAction(AskPushNotificationsAction action, ActionRequest request)
    {
        Logger.InfoCh("notifications", "Asking for PlatformNotifications permission");
        // In an automatic run, nobody is there to answer.
        return AppConfig.AppStartup == AppConfig.AppStartupType.AutoPlay || testRuns is { IsActive: true }
            ? WaitAFrame() : handling.AskPermission(action.showNativeDialog);

        static IEnumerator WaitAFrame() { yield return null; }
    }
}

/// <summary>
/// Tests a requirement for asking the player to allow reminders: whether the permission is missing, and when and how often they were asked.
/// </summary>
sealed class RequirePushNotificationPermissionHandle(
    LumoraNotificationsService notificationsService, AskPushNotificationHandling handling)
    : PredicateHandle<RequirePushNotificationPermission>
{
    protected override bool IsMet(RequirePushNotificationPermission item)
    {
        if (item.minTimeSinceLastPrompt > TimeSpan.Zero && Time.UtcNow < handling.GetPromptedTime() + item.minTimeSinceLastPrompt)
            return Fail("minTimeSinceLastPromptMsecs:", item.minTimeSinceLastPromptMsecs, " lastRequested:", handling.GetPromptedTime());
        if (item.maxDevicePromptCount > 0 && handling.GetPromptedCount() >= item.maxDevicePromptCount)
            return Fail("we have asked on this device :", handling.GetPromptedCount(), " times where max is :", item.maxDevicePromptCount);
        // No permission is needed where reminders can't be shown anyway.
        var isEnabled = !notificationsService.IsAvailable || notificationsService.IsEnabled;
        return isEnabled != item.shouldNeedPermission
            || Fail("requirement.shouldNeedPermission:", item.shouldNeedPermission, " notificationEnabled:", isEnabled);
    }

    static bool Fail(params ReadOnlySpan<object?> why)
    {
        Logger.LogCh("notifications", "RequirePushNotificationPermissionHandle failed because " + string.Concat(why));
        return false;
    }
}
