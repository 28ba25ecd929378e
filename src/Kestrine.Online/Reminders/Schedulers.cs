namespace Kestrine.Online.Reminders;

/// <summary>The schedulers, in the order in which they run. There is only one of each type.</summary>
public sealed class LocalNotificationSchedulers
{
    readonly List<ILocalNotificationScheduler> schedulers = [];

    public void Add<T>(T scheduler) where T : class, ILocalNotificationScheduler
    {
        if (Get<T>() is null) schedulers.Add(scheduler);
        else Logger.WarnCh(PlatformNotifications.LogCh, "Scheduler already registered", typeof(T).Name);
    }

    public T? Get<T>() where T : class, ILocalNotificationScheduler => schedulers.OfType<T>().FirstOrDefault();

    public void Schedule(INotificationStorage storage)
    {
        foreach (var scheduler in schedulers) scheduler.Schedule(storage);
    }
}

/// <summary>Plans the reminders for the configuration's schedules of one kind.</summary>
public abstract class BaseNotificationScheduler<T>(
    IPlatformNotificationSelector? contentSelector, NotificationConfig? config) : ILocalNotificationScheduler
    where T : PlatformNotificationSchedule
{
    protected readonly NotificationConfig? config = config;
    protected readonly IPlatformNotificationSelector? contentSelector = contentSelector;
    /// <summary>The player's time zone.</summary>
    public TimeZoneInfo localTimeZone { get; init; } = TimeZoneInfo.Local;

    public virtual void Schedule(INotificationStorage storage)
    {
        foreach (var schedule in ActiveSchedulesOfType(storage)) Schedule(schedule, storage);
    }

    public abstract void Schedule(T schedule, INotificationStorage storage);

    protected DateTime ToLocalTime(DateTime utcTime) => TimeZoneInfo.ConvertTimeFromUtc(utcTime, localTimeZone);

    protected DateTime ToUniversalTime(DateTime localTime) => LocalClock.ToUniversalTime(localTime, localTimeZone);

    protected DateTime StartOfLocalDay(DateTime utcTime) => ToUniversalTime(ToLocalTime(utcTime).Date);

    protected bool IsSessionActiveOnDate(INotificationStorage storage, DateTime utcTime) =>
        storage.LastSessionDate >= StartOfLocalDay(utcTime);

    protected List<T> ActiveSchedulesOfType(INotificationStorage storage) =>
        [.. (config?.Schedules ?? []).OfType<T>().Where(static schedule => schedule.enabled)];
}

/// <summary>Plans reminders for certain days after the installation, unless the player has played on that day.</summary>
public sealed class RetentionScheduler(IPlatformNotificationSelector? contentSelector, NotificationConfig? config)
    : BaseNotificationScheduler<RetentionSchedule>(contentSelector, config)
{
    readonly QLRandom rnd = new();
    readonly TimeSpan jitter = config?.jitter ?? default;

    public RetentionScheduler() : this(null, null) { }

    public override void Schedule(RetentionSchedule schedule, INotificationStorage storage)
    {
        var delay = Math.Round(jitter.TotalMilliseconds * rnd.GetFloat(), MidpointRounding.AwayFromZero);
        var time = StartOfLocalDay(storage.InstallDate)
            .AddDays(schedule.fireDaysAfterInstall).Add(schedule.localOffset).AddMilliseconds(delay);
        if (!IsSessionActiveOnDate(storage, time)) storage.Add(contentSelector?.Pick(storage, schedule), time);
    }
}

/// <summary>Plans reminders for a certain time after the player has left the game.</summary>
public sealed class PeriodicScheduler(IPlatformNotificationSelector? contentSelector, NotificationConfig? config)
    : BaseNotificationScheduler<PeriodicSchedule>(contentSelector, config)
{
    public PeriodicScheduler() : this(null, null) { }

    public override void Schedule(PeriodicSchedule schedule, INotificationStorage storage) =>
        storage.Add(contentSelector?.Pick(storage, schedule), Time.UtcNow + schedule.FireAfter);
}

/// <summary>Plans the reminders that the game's code adds.</summary>
public sealed class AdhocScheduler : ILocalNotificationScheduler
{
    readonly List<(PlatformNotificationTemplate Template, DateTime Time)> notifications = [];

    public void Schedule(PlatformNotificationTemplate template, DateTime time) => notifications.Add((template, time));

    public void Schedule(INotificationStorage storage)
    {
        notifications.RemoveAll(static notification => notification.Time <= Time.UtcNow);
        for (var i = notifications.Count - 1; i >= 0; i--) storage.Add(notifications[i].Template, notifications[i].Time);
    }

    public void Clear() => notifications.Clear();
}
