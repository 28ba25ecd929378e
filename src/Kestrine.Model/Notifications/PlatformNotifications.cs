/*
 * Describes what a notification looks like and which channel it belongs to. Schedules offer
 * templates, a PlatformScheduledNotification refers to the chosen one, and its Translate method
 * turns a template's Translation into the final text. Each template points to a channel, and
 * PlatformNotificationChannelPref stores the player's choice for that channel.
 */
namespace Kestrine.Model.Notifications;

[Record]
public partial class PlatformNotificationChannel : TesselItem
{
    [F(1, Always)] public string id;
    [F(2, Always)] public string idLabel;
    [F(3, Always)] public partial Translation? title { get; set; }
    [F(4, Always)] public string sound;
    [F(5, Always)] public bool vibration;
    [F(6, Always)] public bool light;
    /// <summary>
    /// The body of the first prompt. Its title and button labels have the numbers 9 to 11, because
    /// 8 belongs to cooldownInMinutes.
    /// </summary>
    [F(7, Always)] public partial Translation? requestPermissionsTip { get; set; }
    [F(8), Unread] public uint cooldownInMinutes;
    [F(9, Always)] public partial Translation? requestPermissionsTipTitle { get; set; }
    [F(10, Always)] public partial Translation? requestPermissionsTipTitleOk { get; set; }
    [F(11, Always)] public partial Translation? requestPermissionsTipTitleCancel { get; set; }
    [F(12, Always)] public partial Translation? requestSettingsTitle { get; set; }
    [F(13, Always)] public partial Translation? requestSettingsBody { get; set; }
    [F(14, Always)] public partial Translation? requestSettingsOk { get; set; }
    [F(15, Always)] public partial Translation? requestSettingsCancel { get; set; }
}

[Record]
public partial class PlatformNotificationTemplate : TesselItem
{
    [F(3, Always)] public string id;
    [F(4, Always)] public string view;
    [F(5, Always)] public partial Translation? title { get; set; }
    /// <summary>
    /// Can contain parameters, which Translate fills by TextReplacement.key. If a parameter is
    /// renamed in the text, the code that creates the replacements must use the new key.
    /// </summary>
    [F(6, Always)] public partial Translation? body { get; set; }
    [F(9, Always)] public partial PlatformNotificationChannel? channel { get; set; }
    [F(12, Always)] public string icon;
    [F(13, Always)] public string bigIcon;
    /// <summary>
    /// Separate from body, so a change to the wording or the parameters has to be made in both.
    /// </summary>
    [F(14, Always)] public partial Translation? iosBody { get; set; }
    [F(15, Always)] public string customImage;
    [F(16, Always)] public string abTest;
    [F(17, Always)] public string bigPicture;
}

[Record]
public partial class PlatformNotificationChannelPref : TesselItem
{
    [F(1)] public partial PlatformNotificationChannel? channel { get; set; }
    /// <summary>
    /// False until set, so a preference created without setting it means that pushes are off.
    /// </summary>
    [F(2)] public bool pushesEnabled;
}
