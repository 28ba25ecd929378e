/*
 * Carries notifications by topic and records what was seen and who subscribed. A PollReq holds one
 * TopicPoll for each topic wanted, and the PollResp returns TopicNotifications, matched by
 * topicId. New-style entries are wrapped in a NotificationFrame.
 */
namespace Kestrine.Model.Notifications;

/// <summary>Defines which notifications of a topic are requested.</summary>
[Record]
public partial class TopicPoll : ProtoItem
{
    [F(1, Always)] public string topicId;
    [F(2, Always)] public partial DateTime from { get; set; }
    [F(3, Always)] public partial DateTime until { get; set; }
    /// <summary>
    /// A new poll starts with 50, the same default as SubscribeReq.maxHistorySize.
    /// </summary>
    [F(5, Always)] public uint fetchSize = 50;
}

/// <summary>Notifications of a topic, sent as an answer or pushed by the server.</summary>
[Record]
public partial class TopicNotifications : ProtoItem
{
    [F(1, Always)] public string topicId;
    [F(4, Repeated)] public List<Notification> defunctNotifications;
    [F(5)] public List<NotificationFrame> notificationFrames;
}

[Record]
public partial class NotificationFrame : ProtoItem
{
    /// <summary>
    /// Belongs to the frame and is separate from the id inside the notification, which can itself
    /// be null.
    /// </summary>
    [F(1, Always)] public string serverId;
    [F(2)] public Notification? notification;
}

[Record]
public partial class SeenNotification : ProtoItem
{
    [F(1, Always)] public string notificationId;
    [F(2, Always)] public partial DateTime timestamp { get; set; }
}

/// <summary>The notifications that a player has seen.</summary>
[Record]
public partial class NotificationTracking : ProtoItem
{
    /// <summary>
    /// A list doesn't reject duplicates, so check notificationId before adding an entry.
    /// </summary>
    [F(1)] public List<SeenNotification> seen;
}

[Record]
public partial class SubscribedClide : ProtoItem
{
    [F(1, Always)] public string clide;
}

[Record]
public partial class SubscribedClides : ProtoItem
{
    [F(1, Repeated)] public List<SubscribedClide> clides;
}

[Record]
public partial class SubscribedTopicIds : ProtoItem
{
    [F(1, Repeated)] public List<string> topicIds;
}
