using Kestrine.Game.Reminders;
using Kestrine.Screens.Reminders;

[assembly: Feature<RemindersFeature>]

namespace Kestrine.Screens.Reminders;

/// <summary>
/// Adds the notifications with which the operating system reminds players of the game while its window is in the background.
/// </summary>
public sealed class RemindersFeature : Feature
{
    public override void BindApp(DiVantorContainer container) => container.Bind<DesktopReminders>();
    public override void BindSession(DiVantorContainer container) => container.BindReminders();

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.AddDialog<PushNotificationPermissionDialog>("screens/reminders/push_notification_permission_dialog");
}
