namespace Kestrine.Online.Notifications;

/// <summary>Whether a notification is new, or from the topic's history.</summary>
public enum NotificationPeriod { Live, Historic }

/// <summary>A stream of notifications that the game follows. There is one object for each topic.</summary>
public interface INotificationTopic
{
    string Id { get; }
    /// <summary>The topic's last notifications.</summary>
    TopicHistory History { get; }
    void Send(Notification notification);
    /// <summary>Sets the callback for notifications of exactly that type.</summary>
    /// <exception cref="ArgumentException">There is a callback for this type already.</exception>
    void OnReceived<T>(Action<NotificationPeriod, T> callback) where T : Notification;
    bool HasSubscribed { get; }
    bool IsSubscribing { get; }
}

/// <summary>Remembers which notifications the player has seen.</summary>
public interface INotificationTracking
{
    bool IsSeen(Notification notification);
    void MarkSeen(Notification notification);
}
