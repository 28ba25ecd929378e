namespace Kestrine.Model.Notifications;

/// <summary>A notification that the server sends to the player.</summary>
[Family]
public partial class Notification : TesselItem
{
    [F(3, Always)] public string id;
    [F(4, Always)] public partial DateTime timestamp { get; set; }
}

[Kind(2)]
public partial class SystemMessage : Notification
{
    [F(1, Always)] public string message;
}

/// <summary>Defines when the device reminds the player of something.</summary>
[Family]
public partial class PlatformNotificationSchedule : TesselItem
{
    [F(3, Always)] public uint id;
    [F(4, Always)] public string idLabel;
    [F(5, Always)] public int maxTimesToShow;
    /// <summary>The possible notifications. The one that the player has seen least often is shown.</summary>
    [F(6)] public partial List<PlatformNotificationTemplate> notificationOptions { get; set; }
    [F(8, Always)] public bool enabled;
}

[Kind(2)]
public partial class ReactivationBundleNotificationSchedule : PlatformNotificationSchedule
{
    [F(1, Repeated)] public TimedRegionNotification[] notifications;
}

[Kind(3)]
public partial class RetentionSchedule : PlatformNotificationSchedule
{
    /// <summary>The number of days after the game's installation at which the reminder is shown.</summary>
    [F(1, Always)] public int fireDaysAfterInstall;
    /// <summary>The local time of day at which the reminder is shown.</summary>
    [F(4, Always)] public partial TimeSpan localOffset { get; set; }
}

[Kind(4)]
public partial class PeriodicSchedule : PlatformNotificationSchedule
{
    [F(1, Always)] public partial TimeSpan FireAfter { get; set; }
}

[Kind(100)]
public partial class RivalNotificationSchedule : PlatformNotificationSchedule;

[Kind(101)]
public partial class FeaturedSongNotificationSchedule : PlatformNotificationSchedule;

[Kind(103)]
public partial class SeasonNotificationSchedule : PlatformNotificationSchedule
{
    [F(1)] public List<TimedRegionNotification> SeasonNotifications;
}

/// <summary>All reminders that the device can show while the game is closed.</summary>
[Database]
public partial class NotificationConfig : TesselDatabase
{
    [Table(1)] public PlatformNotificationTemplate[] Notifications;
    [Table(2)] public PlatformNotificationChannel[] Channels;
    [Table(3)] public PlatformNotificationSchedule[] Schedules;
    [F(1000, Always)] public string version;
    /// <summary>Each reminder is delayed by up to this much, so that they don't all come at the same time.</summary>
    [F(1001, Always)] public partial TimeSpan jitter { get; set; }
    [F(1002, Always)] public string abTest;
    [F(1003), Unread] public string defaultIcon;
    [F(1004, Always)] public bool disablePush;
}
