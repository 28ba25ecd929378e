/*
 * Takes in a topic's notifications, whether from history, push or polling, and hands each new one
 * to the callback for its type. NotificationsReceived sorts them, lets TopicHistory reject
 * duplicates, and passes the rest to NotificationCallbacks, which marks them as live or historic.
 * The topic also holds the subscription state and timestamps from which NotificationManager
 * decides when to subscribe and from what time. OnBeforeSubscribe comes first, then either
 * Subscribed or OnSubsribeFailure.
 */
using Kestrine.Online.Rpc;

namespace Kestrine.Online.Notifications;

/// <summary>Sends a topic's commands to the notification service.</summary>
public interface ITopicComms
{
    void Queue(IAuditCommand command);
    void Flush();
}

/// <summary>Passes a topic's notifications to their callbacks, each one once and the oldest first.</summary>
public sealed class NotificationTopic(ITopicComms? comms, string id, TopicHistory history, DateTime? syncTime) : INotificationTopic
{
    readonly NotificationCallbacks callbacks = new(syncTime);
    /// <summary>
    /// Notifications that LiveNotifications got before the history arrived. They wait here so that
    /// the history is delivered first.
    /// </summary>
    readonly List<Notification> queuedLive = [];

    public string Id => id;
    public TopicHistory History => history;
    public DateTime LastSubscribeFromTimestamp { get; private set; }
    public DateTime LatestReceivedTimestamp { get; private set; }
    public bool IsSubscribing { get; private set; }
    public bool HasSubscribed { get; private set; }

    /// <summary>
    /// Skips frames without a notification, since OfType leaves out nulls.
    /// </summary>
    public static List<Notification> Unpack(List<NotificationFrame> frames) =>
        [.. frames.Select(static frame => frame.notification).OfType<Notification>()];

    public void OnReceived<T>(Action<NotificationPeriod, T> callback) where T : Notification => callbacks.Register(callback);

    public void Send(Notification notification)
    {
        // The id is what TopicHistory recognises duplicates by. An id that the caller has set is
        // kept, with a warning.
        if (notification.id.Length == 0) notification.id = Guid.NewGuid().ToString();
        else Logger.WarnCh(NotificationLog.Channel, "The id has been set, this should be managed by the notification services.");
        comms?.Queue(new SendNotificationCommand(id, notification));
        comms?.Flush();
    }

    public void OnBeforeSubscribe(DateTime historyFrom)
    {
        LastSubscribeFromTimestamp = historyFrom;
        IsSubscribing = true;
    }

    public void OnSubsribeFailure() => IsSubscribing = false;

    public void Subscribed(List<Notification> received, DateTime historyUntil)
    {
        IsSubscribing = false;
        // Must come before the history is delivered. Otherwise, without a sync time, Notify would
        // take the oldest notification's time as the limit, and the history would count as live.
        callbacks.Subscribed(historyUntil);
        NotificationsReceived(received);
        // Set before the queue is delivered, so that notifications which arrive during a callback
        // aren't put in the queue and then cleared with it.
        HasSubscribed = true;
        NotificationsReceived([.. queuedLive]);
        queuedLive.Clear();
    }

    public void LiveNotifications(List<Notification> received)
    {
        if (HasSubscribed) NotificationsReceived(received);
        else queuedLive.AddRange(received);
    }

    /// <summary>
    /// Sorts the caller's list in place.
    /// </summary>
    public void NotificationsReceived(List<Notification> received)
    {
        TopicHistory.SortByOldest(received);
        foreach (var notification in received)
        {
            if (!history.Add(notification)) continue;
            NotificationLog.Info("Received", id, notification.id, notification.GetType().FullName);
            // Only moves forward, and does so before the callback runs, so a notification whose
            // listener fails still counts as received when the topic is subscribed to again.
            if (notification.timestamp > LatestReceivedTimestamp) LatestReceivedTimestamp = notification.timestamp;
            // A callback that fails mustn't keep the others from getting their notifications.
            try { callbacks.Notify(notification); }
            catch (Exception e)
            {
                Logger.WarnCh(NotificationLog.Channel, "A notification's listener failed", notification.GetType().Name, e);
            }
        }
    }

    public void Fetch(Action<TopicNotifications> onFetched, DateTime from, DateTime until, int fetchSize)
    {
        // Raises the latest timestamp to the start of the range, but never lowers it.
        if (from > LatestReceivedTimestamp) LatestReceivedTimestamp = from;
        comms?.Queue(new PollTopicCommand(onFetched, id, from, until, fetchSize));
    }
}

/// <summary>The callbacks by notification type, and the time from which on notifications count as live.</summary>
sealed class NotificationCallbacks(DateTime? syncedAt)
{
    /// <summary>
    /// Looked up by the notification's exact type, so the cast in Register can't fail, and a
    /// callback for a base class doesn't get derived notifications.
    /// </summary>
    readonly Dictionary<Type, Action<NotificationPeriod, Notification>> handlers = [];
    DateTime? syncedAt = syncedAt;

    public void Register<T>(Action<NotificationPeriod, T> callback) where T : Notification
    {
        if (!handlers.TryAdd(typeof(T), (period, notification) => callback(period, (T)notification)))
            throw new ArgumentException("Handler already registered type " + typeof(T).FullName);
    }

    /// <summary>
    /// Keeps a time that is already set, so a later subscription doesn't move the limit.
    /// </summary>
    public void Subscribed(DateTime historyUntil) => syncedAt ??= historyUntil;

    /// <summary>
    /// The limit moves along with live notifications. If it is 12:00, one from 11:59 is historic,
    /// and one from 12:05 is live and moves the limit to 12:05. One from 12:03 that arrives after
    /// that is historic.
    /// </summary>
    public void Notify(Notification notification)
    {
        syncedAt ??= notification.timestamp;
        var isLive = notification.timestamp >= syncedAt;
        if (isLive) syncedAt = notification.timestamp;
        if (handlers.TryGetValue(notification.GetType(), out var handler))
            handler(isLive ? NotificationPeriod.Live : NotificationPeriod.Historic, notification);
    }
}
