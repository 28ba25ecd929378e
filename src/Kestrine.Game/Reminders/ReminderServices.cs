using Kestrine.Game.Tutorials;

namespace Kestrine.Game.Reminders;

public static class ReminderServices
{
    public static void BindReminders(this DiVantorContainer session)
    {
        session.Bind<TimedRegionNotificationUtils>();
        session.Bind<LumoraNotificationsService>();
        session.Bind<AskPushNotificationHandling>();
        session.BindCollection<IActionRunner>().From<AskPushNotificationsActionRunner>();
    }

    public static void RegisterReminders(this Requirements requirements, DiInjector injector) =>
        requirements.Register<RequirePushNotificationPermission, RequirePushNotificationPermissionHandle>(injector);
}
