using Kestrine.Online.Notifications;

namespace Kestrine.Game.Notifications;

/// <summary>Handles the notifications of one type.</summary>
public interface INotificationHandle
{
    /// <summary>Whether one instance may handle all notifications of its type.</summary>
    bool IsHandleReusable { get; }
    void OnAdded(Notification notification, INotificationTopic topic, NotificationPeriod period);
    int GetNumUnseenItems();
}

/// <summary>Base class for handlers of one type of notification. They are injected, and need a constructor without parameters.</summary>
public abstract class BaseNotificationHandle<T> : INotificationHandle where T : Notification
{
    protected const string CH = "notifications";

    /// <summary>The notification that was received last.</summary>
    protected T? NotificationTO { get; private set; }
    protected INotificationTopic Topic { get; private set; } = null!;
    protected NotificationPeriod Period { get; private set; }
    protected DateTime TimeStamp => NotificationTO!.timestamp;

    public abstract bool IsHandleReusable { get; }

    public virtual void OnAdded(Notification notification, INotificationTopic topic, NotificationPeriod period)
    {
        NotificationTO = notification as T;
        if (NotificationTO is null)
            throw new ArgumentException(
                $"Expecting notification TO type: {typeof(T).Name} but received {notification?.GetType().Name ?? "null."}");
        Topic = topic;
        Period = period;
        OnAdded();
        if (period == NotificationPeriod.Historic) OnAddedHistoric();
        else OnAddedLive();
    }

    protected virtual void OnAdded() { }
    protected virtual void OnAddedHistoric() { }
    protected virtual void OnAddedLive() { }
    public virtual int GetNumUnseenItems() => 0;
}
