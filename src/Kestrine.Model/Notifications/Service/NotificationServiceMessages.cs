namespace Kestrine.Model.Notifications.Service;

// Messages of the notification service. Some have the same names as those of the game service, so they have their own namespace.

public enum RpcType
{
    NA = 0,
    Poll = 1,
    SendNotification = 2,
    Unsubscribe = 4,
    Subscribe = 5,
    RegisterPlatformToken = 6,
    SendPlatformNotification = 7,
    GetPlatformNotificationPrefs = 8,
    SetPlatformNotificationPrefs = 9,
}

/// <summary>The service that delivers push notifications to a phone.</summary>
public enum PlatformMessageType : byte { NA, APNS, GCM }

[Record]
public partial class BatchRequestHeader : ProtoItem;

[Record]
public partial class BatchResponseHeader : ProtoItem;

[Record]
public partial class RequestHeader : ProtoItem;

[Record]
public partial class ResponseHeader : ProtoItem;

[Record]
public partial class PollReq : ProtoItem
{
    [F(1, Repeated)] public TopicPoll[] topics;
}

[Record]
public partial class PollResp : ProtoItem
{
    [F(1, Repeated)] public List<TopicNotifications> notifications;
}

/// <summary>Requests a topic's earlier notifications, and subscribes to new ones.</summary>
[Record]
public partial class SubscribeReq : ProtoItem
{
    [F(1, Always)] public string clide;
    [F(2, Always)] public string topicId;
    [F(3, Always)] public partial DateTime historyFrom { get; set; }
    [F(4, Always)] public uint maxHistorySize = 50;
}

[Record]
public partial class SubscribeResp : ProtoItem
{
    [F(1)] public partial DateTime historyUntil { get; set; }
    [F(2, Repeated)] public List<Notification> defunctNotifications;
    [F(3)] public List<NotificationFrame> notificationFrames;
}

[Record]
public partial class Unsubscribe : ProtoItem
{
    [F(1, Always)] public string clide;
    [F(2, Always)] public string topicId;
}

[Record]
public partial class SendNotification : ProtoItem
{
    [F(1, Always)] public string topicId;
    [F(2)] public Notification? notification;
}

[Record]
public partial class RegisterPlatformToken : ProtoItem
{
    [F(1, Always)] public string deviceToken;
    [F(2, Always)] public PlatformMessageType messageType;
    /// <summary>The credential with which the device signs in.</summary>
    [F(3, Always)] public string veskor;
}

/// <summary>Asks the server to send a reminder to another player.</summary>
[Record]
public partial class SendPlatformNotification : TesselItem
{
    [F(1, Always)] public string clide;
    [F(2, Always)] public partial PlatformNotificationTemplate? notificationTemplate { get; set; }
    [F(3)] public TextReplacement[] replace;
}

[Record]
public partial class GetPlatformNotificationPreferencesReq : ProtoItem;

[Record]
public partial class GetPlatformNotificationPreferencesResp : ProtoItem
{
    [F(1)] public PlatformNotificationPref? preferences;
}

[Record]
public partial class SetPlatformNotificationPreferences : ProtoItem
{
    [F(1)] public PlatformNotificationPref? preferences;
}
