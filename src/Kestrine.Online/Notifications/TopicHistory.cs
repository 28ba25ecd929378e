/*
 * Keeps a topic's most recent notifications sorted by time, up to MaxSize, and uses them to
 * recognise duplicates by id. Add sorts and trims the list after each new entry. Whether the
 * player has seen a notification is kept apart, in the tracking object.
 */
namespace Kestrine.Online.Notifications;

/// <summary>The last notifications of a topic, the oldest first. Duplicates are dropped.</summary>
public sealed class TopicHistory
{
    readonly INotificationTracking tracking;

    public TopicHistory(INotificationTracking tracking, int maxSize)
    {
        this.tracking = tracking;
        MaxSize = maxSize;
        // With a size of 0, Add stores a notification and PurgeHistory removes it at once, so
        // there is nothing to compare the next one with.
        if (maxSize < 1) Logger.WarnCh("notifications", "No history stored for topic - dedup will not work");
    }

    /// <summary>
    /// A smaller size takes effect at the next Add or PurgeHistory.
    /// </summary>
    public int MaxSize { get; set; }
    public List<Notification> Notifications { get; } = [];

    /// <summary>Adds a notification. Returns false if it is a duplicate.</summary>
    public bool Add(Notification notification)
    {
        if (Notifications.Exists(known => known.id == notification.id)) return false;
        Notifications.Add(notification);
        PurgeHistory();
        return true;
    }

    public void PurgeHistory()
    {
        SortByOldest(Notifications);
        // With 51 entries and a size of 50, the first and oldest one goes. Math.Max treats a
        // negative size as 0; otherwise 3 entries and a size of -1 would ask to remove 4, which
        // throws.
        if (Notifications.Count > MaxSize) Notifications.RemoveRange(0, Notifications.Count - Math.Max(0, MaxSize));
    }

    /// <summary>Removes the oldest notification of this type, and returns it.</summary>
    public T? Pop<T>() where T : Notification
    {
        // The list is sorted, so the first match is the oldest. Derived types match too.
        var index = Notifications.FindIndex(static notification => notification is T);
        if (index < 0) return null;
        var found = (T)Notifications[index];
        Notifications.RemoveAt(index);
        return found;
    }

    public List<T> OfType<T>() where T : Notification => [.. Notifications.OfType<T>()];

    public bool IsSeen(Notification notification) => tracking.IsSeen(notification);
    public void MarkSeen(Notification notification) => tracking.MarkSeen(notification);

    /// <summary>
    /// Sort isn't stable: notifications with equal timestamps may end up in any order.
    /// </summary>
    public static void SortByOldest(List<Notification> notifications) =>
        notifications.Sort(static (one, other) => one.timestampMsecs.CompareTo(other.timestampMsecs));
}
