namespace Kestrine.Model.Notifications;

/// <summary>Something that a server tells the player.</summary>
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

/// <summary>When the device reminds the player of something.</summary>
[Family]
public partial class PlatformNotificationSchedule : TesselItem
{
    [F(3, Always)] public uint id;
    [F(4, Always)] public string idLabel;
    [F(5, Always)] public int maxTimesToShow;
    /// <summary>One of these is shown, the least seen first.</summary>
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
    /// <summary>Counted from the day on which the game was installed.</summary>
    [F(1, Always)] public int fireDaysAfterInstall;
    /// <summary>The time of the player's day at which the reminder comes.</summary>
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

/// <summary>The reminders that the device shows while the game is closed.</summary>
[Database]
public partial class NotificationConfig : TesselDatabase
{
    [Table(1)] public PlatformNotificationTemplate[] Notifications;
    [Table(2)] public PlatformNotificationChannel[] Channels;
    [Table(3)] public PlatformNotificationSchedule[] Schedules;
    [F(1000, Always)] public string version;
    /// <summary>Each reminder is delayed by up to this much, so that not all come at once.</summary>
    [F(1001, Always)] public partial TimeSpan jitter { get; set; }
    [F(1002, Always)] public string abTest;
    [F(1003), Unread] public string defaultIcon;
    [F(1004, Always)] public bool disablePush;
}
