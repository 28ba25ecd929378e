namespace Kestrine.Online.Notifications;

/// <summary>
/// Stores on this device which notifications a player has seen, by default for two weeks. Each account has a file of its own.
/// </summary>
public sealed class LocalStorageNotificationTracking(Func<string> clideProvider, TimeSpan? retention = null) : INotificationTracking
{
    readonly TimeSpan retentionTime = retention ?? TimeSpan.FromDays(14);
    readonly Dictionary<string, DateTime> seenNotifications = [];
    /// <summary>The file from which <see cref="seenNotifications"/> was loaded. Another account has another file.</summary>
    string? loadedFrom;

    /// <summary>The file for the current account. The account's id comes from a server, so it isn't used as a path.</summary>
    public string filename() => Path.Combine(Engine.Platform.DataFolder, "notifs." + FileNames.From(clideProvider()));

    public DateTime RetentionCutOff() => DateTime.UtcNow - retentionTime;

    public bool IsSeen(Notification notification)
    {
        LoadOnce();
        return seenNotifications.ContainsKey(notification.id);
    }

    public void MarkSeen(Notification notification)
    {
        LoadOnce();
        seenNotifications[notification.id] = DateTime.UtcNow;
        Save();
    }

    void LoadOnce()
    {
        if (loadedFrom != filename()) Load();
    }

    public void Load()
    {
        seenNotifications.Clear();
        loadedFrom = filename();
        var cutOff = RetentionCutOff();
        foreach (var marker in SafeFile.Read(loadedFrom, static bytes => ProtoItem.FromBytes<NotificationTracking>(bytes))?.seen ?? [])
            if (marker.timestamp > cutOff) seenNotifications[marker.notificationId] = marker.timestamp;
    }

    public void Save()
    {
        var cutOff = RetentionCutOff();
        SafeFile.Write(filename(), new NotificationTracking
        {
            seen = [.. seenNotifications.Where(marker => marker.Value > cutOff)
                .Select(static marker => new SeenNotification { notificationId = marker.Key, timestamp = marker.Value })],
        }.ToBytes());
    }

    public void Wipe()
    {
        foreach (var file in (ReadOnlySpan<string>)[filename(), SafeFile.Previous(filename())]) File.Delete(file);
        seenNotifications.Clear();
    }
}
