/*
 * Holds the time rules and limits that notifications and counters are configured with.
 * TimedRegionNotification is the central record: it picks the start or end of an event or season,
 * shifts it by an offset or replaces the offset with a local time of day, and names the template
 * to show. The remaining records describe cycles, counter limits, averages and general settings,
 * and don't depend on each other.
 */
namespace Kestrine.Model.Notifications;

public enum AverageType : byte { activeSessionAverage, dailyAverage }

/// <summary>
/// NA is the zero value, so it is what an unset resetType holds. None is a separate value, so code
/// that tests for one doesn't cover the other.
/// </summary>
public enum CounterIntervalResetType : byte { NA, None, Timer, TimeOfDay }

public enum TimedRegionNotificationOption : byte { NA, UseStartTime, UseEndTime }

[Record]
public partial class TimedRegionNotification : TesselItem
{
    /// <summary>
    /// Selects the moment that TimeOffset counts from. With UseEndTime, an end at 18:00 and an
    /// offset of minus two hours, the notification is due at 16:00.
    /// </summary>
    [F(1)] public TimedRegionNotificationOption UseStartOrEndTime;
    /// <summary>The notification is shown this long after the event or season starts or ends. If negative, it is shown earlier.</summary>
    [F(2)] public partial TimeSpan TimeOffset { get; set; }
    [F(3)] public partial TimeSpan NotificationTimeOffset { get; set; }
    [F(4)] public bool DontQueueIfPastEndTime;
    /// <summary>The local time of day at which the notification is shown. If set, it replaces TimeOffset.</summary>
    [F(5)] public TimedRegionNotificationLocalTime? UseLocalTimeOptions;
    [F(6)] public partial TimeSpan NotificationTimeStagger { get; set; }
    [F(7)] public partial PlatformNotificationTemplate? NotificationToTrigger { get; set; }
}

[Record]
public partial class TimedRegionNotificationLocalTime : TesselItem
{
    [F(1)] public partial TimeSpan LocalTime { get; set; }
    /// <summary>
    /// Can be negative to name an earlier day. ZigZag keeps small negative numbers short when
    /// encoded: -1 becomes 1, and 1 becomes 2.
    /// </summary>
    [F(2, ZigZag)] public int PlusDaysFromRegionTime;
}

[Record]
public partial class TimeCycleTemplate : TesselItem
{
    [F(1)] public partial TimeSpan duration { get; set; }
    /// <summary>The time of day at which each cycle begins, in UTC.</summary>
    [F(2)] public partial TimeSpan timeOfDay { get; set; }
}

[Record]
public partial class CounterIntervalTemplate : TesselItem
{
    [F(1, ZigZag)] public int maxNumPerInterval;
    [F(2)] public CounterIntervalResetType resetType;
    /// <summary>
    /// Read resetType first, since this one field serves both Timer and TimeOfDay: 06:00:00 can be
    /// a span of six hours or six o'clock.
    /// </summary>
    [F(3)] public partial TimeSpan resetTime { get; set; }
    [F(4)] public partial TimeSpan cooldown { get; set; }
    [F(5, ZigZag)] public int maxNumPerSession;
}

[Record]
public partial class DurationAndDuration : TesselItem
{
    [F(1)] public partial TimeSpan min { get; set; }
    [F(2)] public partial TimeSpan duration { get; set; }
}

[Record]
public partial class AverageOverPeriodTO : TesselItem
{
    [F(1)] public partial TimeSpan averageDuration { get; set; }
    [F(2)] public int dayOffset;
    [F(3)] public AverageType averageType;
}

[Record]
public partial class NotificationsConfig : TesselItem
{
    [F(11), Unread] public string notificationColor;
    /// <summary>
    /// Plain milliseconds, unlike the TimeSpan properties nearby: one hour is 3,600,000.
    /// </summary>
    [F(12, Repeated), Unread] public long[] voteReengagementTimersMsecs;
    [F(13), Unread] public partial TimeSpan minTimeBetweenNotifications { get; set; }
    [F(14)] public string Icon;
    [F(15), Unread] public string IconBig;
    [F(16)] public string Sound;
}

[Record]
public partial class LocalNotificationTemplate : TesselItem
{
    /// <summary>
    /// Plain text, not a Translation as in PlatformNotificationTemplate, so it doesn't go through
    /// Lang.
    /// </summary>
    [F(1)] public string Title;
    [F(2)] public string Description;
}
