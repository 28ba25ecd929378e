using Kestrine.Online.Reminders;

namespace Kestrine.Game.Reminders;

public interface ILumoraNotificationScheduler
{
    void ScheduleLocalNotification(
        PlatformNotificationTemplate? template, DateTime executeTime, IReadOnlyDictionary<string, string>? replacements);
}

/// <summary>Base class for schedulers of reminders about the game's events and offers. Times are on the device's clock.</summary>
public abstract class LumoraNotificationScheduler<T>(IPlatformNotificationSelector contentSelector, NotificationConfig config)
    : BaseNotificationScheduler<T>(contentSelector, config), ILumoraNotificationScheduler where T : PlatformNotificationSchedule
{
    /// <summary>Null except during <see cref="Plan"/>.</summary>
    protected INotificationStorage? storage;

    public sealed override void Schedule(T schedule, INotificationStorage storage)
    {
        this.storage = storage;
        try { Plan(schedule); }
        finally { this.storage = null; }
    }

    protected abstract void Plan(T schedule);

    public virtual void ScheduleLocalNotification(
        PlatformNotificationTemplate? template, DateTime executeTime, IReadOnlyDictionary<string, string>? replacements = null) =>
        storage?.AddWithReplacements(template, executeTime, replacements);
}
