using Kestrine.Online.Reminders;

namespace Kestrine.Game.Reminders;

/// <summary>Schedules reminders relative to the start or end of a period, such as a season.</summary>
public abstract class RegionNotificationScheduler<T>(IPlatformNotificationSelector contentSelector, NotificationConfig config)
    : LumoraNotificationScheduler<T>(contentSelector, config) where T : PlatformNotificationSchedule
{
    [Inject] protected readonly KestrineTime kestrineTime = null!;
    [Inject] protected readonly TimedRegionNotificationUtils timedRegions = null!;

    protected void PlanRegion(IEnumerable<TimedRegionNotification> entries, DateTime start, DateTime end)
    {
        var now = kestrineTime.RealServerTimeWithCheatOffsetNow();
        foreach (var entry in entries)
            if (timedRegions.ProcessNotification(entry, now, start, end) is { Valid: true } placed)
                ScheduleLocalNotification(placed.Notification, placed.AtTimeUtc);
    }
}

public sealed class SeasonNotificationsScheduler(IPlatformNotificationSelector contentSelector, NotificationConfig config)
    : RegionNotificationScheduler<SeasonNotificationSchedule>(contentSelector, config)
{
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly UserSeasons userSeasons = null!;

    protected override void Plan(SeasonNotificationSchedule schedule)
    {
        if (featureFlags.SeasonsEnabled && userSeasons.ActiveSeason is { } season)
            PlanRegion(schedule.SeasonNotifications, season.startTime, season.endTime);
    }
}

/// <summary>Schedules reminders of an offer in the shop that begins or ends.</summary>
public sealed class ShopItemNotificationsScheduler(IPlatformNotificationSelector contentSelector, NotificationConfig config)
    : RegionNotificationScheduler<ShopItemNotificationSchedule>(contentSelector, config)
{
    [Inject] readonly ShopSystem shopSystem = null!;

    protected override void Plan(ShopItemNotificationSchedule schedule)
    {
        var category = schedule.ShopCategory;
        var purchasable = schedule.Purchasable;
        if (category is null && purchasable is null) return;
        var item = shopSystem.GetCurrentShopItems().Find(item => item.GetTemplate() is { } template
            && (category is null || template.ShopCategory == category)
            && (purchasable is null || template.PurchasableTemplate == purchasable));
        if (item is not null)
            PlanRegion(schedule.ShopItemNotifications, item.GetShowBeginTimeForNotification(), item.GetShowEndTimeForNotification());
    }
}

/// <summary>
/// Schedules reminders of the present that players get when they return after a long absence. A reminder is due as soon as the player could
/// get the present.
/// </summary>
public sealed class ReactivationBundleNotificationScheduler(IPlatformNotificationSelector contentSelector, NotificationConfig config)
    : RegionNotificationScheduler<ReactivationBundleNotificationSchedule>(contentSelector, config)
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Requirements requirements = null!;

    static readonly TimeSpan usualAbsence = TimeSpan.FromDays(1);

    protected override void Plan(ReactivationBundleNotificationSchedule schedule)
    {
        foreach (var bundle in gameConfig.ReactivationBundles)
        {
            if (bundle is not { enabled: true }) continue;
            var absence = bundle.requirements?.requirements.OfType<RequireTimeSinceLastLogin>().LastOrDefault()?.timeSinceLogin
                ?? usualAbsence;
            var time = kestrineTime.Timestamp + absence;
            if (requirements.IsRequirementsMetAtTime(bundle.requirements, time)) PlanRegion(schedule.notifications, time, time);
        }
    }
}

/// <summary>Schedules a reminder for some time after the player left, if they meet its requirement.</summary>
public sealed class PeriodicRequirementScheduler(IPlatformNotificationSelector contentSelector, NotificationConfig config)
    : BaseNotificationScheduler<PeriodicRequirementSchedule>(contentSelector, config)
{
    [Inject] readonly Requirements requirements = null!;

    public override void Schedule(PeriodicRequirementSchedule schedule, INotificationStorage storage)
    {
        if (requirements.IsRequirementsMet(schedule.requirement))
            storage.Add(contentSelector?.Pick(storage, schedule), Time.UtcNow + schedule.FireAfter);
    }
}
