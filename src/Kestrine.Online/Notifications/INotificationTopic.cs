namespace Kestrine.Online.Notifications;

/// <summary>Whether a notification tells something new.</summary>
public enum NotificationPeriod { Live, Historic }

/// <summary>A stream of notifications that the game follows. There is one object for each topic.</summary>
public interface INotificationTopic
{
    string Id { get; }
    /// <summary>What came lately.</summary>
    TopicHistory History { get; }
    void Send(Notification notification);
    /// <summary>Sets the callback for notifications of exactly that type.</summary>
    /// <exception cref="ArgumentException">There is a callback for this type already.</exception>
    void OnReceived<T>(Action<NotificationPeriod, T> callback) where T : Notification;
    bool HasSubscribed { get; }
    bool IsSubscribing { get; }
}

/// <summary>Knows what the player has seen.</summary>
public interface INotificationTracking
{
    bool IsSeen(Notification notification);
    void MarkSeen(Notification notification);
}
