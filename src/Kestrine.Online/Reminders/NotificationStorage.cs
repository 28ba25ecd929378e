namespace Kestrine.Online.Reminders;

/// <summary>Stores the planned reminders, the install date, and how often reminders were seen and opened, in the device's prefs.</summary>
public sealed class NotificationStorage(IPrefsStorage prefs) : INotificationStorage
{
    const string LogCh = "notifications", NOTIFICATION_STORAGE_PREF = "LocalNotifications.storage";

    public PlatformNotificationStore Store { get; private set; } = new();
    public List<PlatformScheduledNotification> Scheduled => Store.scheduled;
    public DateTime InstallDate => Store.installDate;
    public DateTime LastSessionDate => Store.lastSessionDate;

    public void Load()
    {
        Store = new();
        if (prefs.GetString(NOTIFICATION_STORAGE_PREF, "") is { Length: > 0 } text)
            try { Store = ProtoItem.FromBytes<PlatformNotificationStore>(Convert.FromBase64String(text)); }
            catch (Exception e) { Logger.WarnCh(LogCh, "Failed to load notifications", e); }
        Store.lastSessionDate = Time.UtcNow;
        // The install date is in the future if the clock was ahead on that day. Reminders that count from it would be late.
        if (Store.installDateMsecs == 0 || Store.installDate > Time.UtcNow)
        {
            Store.installDate = Time.UtcNow;
            // Saved at once, otherwise a crash would reset the install date.
            Save();
        }
        LogState("notifications storage initialised. Scheduled");
    }

    public void Save()
    {
        prefs.SetString(NOTIFICATION_STORAGE_PREF, Convert.ToBase64String(Store.ToBytes()));
        prefs.Save();
        LogState("notifications storage saved. Scheduled");
    }

    void LogState(string what) => Logger.InfoCh(LogCh, what, Store.scheduled.Count, "Tracking metrics on", Store.tracking.Count);

    public void HardReset()
    {
        prefs.DeleteKey(NOTIFICATION_STORAGE_PREF);
        Load();
    }

    public PlatformScheduledNotification? Add(PlatformNotificationTemplate? template, DateTime scheduleTime) =>
        AddWithReplacements(template, scheduleTime, null);

    public PlatformScheduledNotification? AddWithReplacements(
        PlatformNotificationTemplate? template, DateTime scheduleTime, IReadOnlyDictionary<string, string>? replacements)
    {
        if (template is null) return null;
        PlatformScheduledNotification added = new(template.Root)
        {
            instanceId = ++Store.idCounter, template = template, scheduleTime = scheduleTime,
            replacements = [.. ToRecords(replacements)],
        };
        Logger.InfoCh(LogCh, "Tracking", added.instanceId, template.id, "Fires in", scheduleTime - Time.UtcNow);
        Store.scheduled.Add(added);
        return added;
    }

    internal static TextReplacement[] ToRecords(IReadOnlyDictionary<string, string>? replacements) =>
        [.. (replacements ?? new Dictionary<string, string>())
            .Select(static pair => new TextReplacement { key = pair.Key, stringValue = pair.Value })];

    public void Delete(PlatformScheduledNotification notification)
    {
        Logger.InfoCh(LogCh, "Deleting", notification.instanceId);
        Store.scheduled.Remove(notification);
    }

    public void DeleteAll()
    {
        Logger.InfoCh(LogCh, "Deleting storage");
        Store.scheduled.Clear();
    }

    /// <summary>Returns how often reminders of a template were seen and opened. Templates with the same id count as the same.</summary>
    public PlatformNotificationTracking GetOrCreateStats(PlatformNotificationTemplate template)
    {
        if (Store.tracking.Find(known => known.notification_id == template.id) is { } known) return known;
        PlatformNotificationTracking created = new(template.Root) { notification = template };
        Store.tracking.Add(created);
        return created;
    }
}
