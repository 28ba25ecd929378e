/*
 * Models the report that a player opened a notification, and the state of push channels.
 * NotificationClick carries a Notification with its parameters; PushNotificationSettings lists
 * channels and is not part of that event.
 */
namespace Kestrine.Model.Analytics;

/// <summary>Reported when the player has opened a notification.</summary>
[Kind(100)]
public partial class NotificationClick : AnalyticsEventBaseTO
{
    [F(17)] public Notification? notification;
}

[Record]
public partial class Notification : ProtoItem
{
    public enum NotificationType { Unknown, Local, Remote }

    [F(1)] public NotificationType type;
    /// <summary>The id of the notification's template.</summary>
    [F(2, Always)] public string notification_id;
    [F(3)] public string channel_id;
    /// <summary>
    /// When the notification was shown. NotificationClick inherits its own event_time, so the
    /// difference tells how long the player took to open it.
    /// </summary>
    [F(4, Always)] public partial DateTime display_time { get; set; }
    [F(5, Repeated)] public List<NotificationParameter> parameters;
}

[Record]
public partial class NotificationParameter : ProtoItem
{
    [F(1)] public string name;
    [F(2)] public string value;
}

[Record]
public partial class PushNotificationChannel : ProtoItem
{
    public enum PushNotificationChannelStatus { Undetermined, Enabled, Disabled }

    [F(1)] public string id;
    [F(2)] public PushNotificationChannelStatus status;
}

[Record]
public partial class PushNotificationSettings : ProtoItem
{
    [F(1, Repeated)] public List<PushNotificationChannel> channels;
}
