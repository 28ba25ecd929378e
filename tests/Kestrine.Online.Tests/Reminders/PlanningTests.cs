using System.Globalization;
using Kestrine.Online.Reminders;
using Quillon.Hosting.Storage;

namespace Kestrine.Online.Tests.Reminders;

/// <summary>Tests which reminders are planned, and for when.</summary>
public sealed class PlanningTests : EngineTest
{
    /// <summary>Two hours ahead of UTC.</summary>
    static readonly TimeZoneInfo east = TimeZoneInfo.CreateCustomTimeZone("east", TimeSpan.FromHours(2), "east", "east");

    readonly NotificationStorage storage = new(EnvironmentPrefs.GlobalStorage);
    readonly NotificationConfig config = new();

    public PlanningTests()
    {
        Time.Step = 0.1;
        Time.UtcNow = new(2026, 5, 4, 13, 0, 0, DateTimeKind.Utc);
        config.Notifications = [.. "abcd".Select(static id => new PlatformNotificationTemplate { id = id.ToString() })];
        config.Notifications[3].abTest = "new";
        storage.Load();
    }

    PlatformNotificationTemplate Template(char id) => config.Notifications[id - 'a'];

    [Theory]
    [InlineData(1, 0, "05-05 16:00")]
    [InlineData(0, 0, null)] // The player has played on that day.
    [InlineData(1, 1, null)]
    [InlineData(3, 1, "05-07 16:00")]
    public void An_absent_player_is_reminded_on_the_configured_day_in_local_time(int day, int daysUntilLastStart, string? expected)
    {
        Time.UtcNow = Time.UtcNow.AddDays(daysUntilLastStart);
        storage.Load();
        config.Schedules = [new RetentionSchedule
        {
            enabled = true, fireDaysAfterInstall = day, localOffset = TimeSpan.FromHours(18), notificationOptions = [Template('a')],
        }];
        new RetentionScheduler(new PlatformNotificationSelector(""), config) { localTimeZone = east }.Schedule(storage);
        Assert.Equal(expected, storage.Scheduled.FirstOrDefault()?.scheduleTime.ToString("MM-dd HH:mm", CultureInfo.InvariantCulture));
    }

    [Theory]
    [InlineData("", 0, 2, 0, 0, 'b')]
    [InlineData("", 1, 1, 0, 0, 'b')]
    [InlineData("", 1, 1, 1, 1, null)]
    [InlineData("new", 0, 0, 0, 0, 'd')]
    [InlineData("other", 0, 1, 1, 0, 'c')] // A test group without templates of its own gets those without a group.
    public void The_reminder_text_shown_least_often_is_chosen_next(string group, int most, int seenA, int seenB, int seenC, char? expected)
    {
        foreach (var (id, seen) in new[] { ('a', seenA), ('b', seenB), ('c', seenC) }) storage.GetOrCreateStats(Template(id)).seen = seen;
        // An option is null if its template doesn't exist.
        PeriodicSchedule schedule = new() { maxTimesToShow = most, notificationOptions = [null!, .. config.Notifications] };
        Assert.Equal(expected?.ToString(), new PlatformNotificationSelector(group).Pick(storage, schedule)?.id);
    }

    [Fact]
    public void Planned_reminders_survive_a_restart_and_ids_are_never_reused()
    {
        storage.AddWithReplacements(Template('a'), Time.UtcNow, new Dictionary<string, string> { ["box"] = "x" });
        storage.Save();
        var installed = storage.InstallDate;
        Time.UtcNow = Time.UtcNow.AddDays(2);
        NotificationStorage next = new(EnvironmentPrefs.GlobalStorage);
        next.Load();
        Assert.Equal("x", Assert.Single(next.Scheduled).replacements[0].stringValue);
        Assert.Equal(installed, next.InstallDate);
        next.DeleteAll();
        Assert.Equal(2, next.Add(Template('b'), Time.UtcNow)!.instanceId);

        EnvironmentPrefs.GlobalStorage.SetString("LocalNotifications.storage", "rubbish");
        next.Load();
        Assert.Equal(Time.UtcNow, next.InstallDate);
    }

    [Fact]
    public void An_install_date_in_the_future_is_corrected()
    {
        Time.UtcNow = Time.UtcNow.AddYears(-1);
        storage.Load();
        Assert.Equal(Time.UtcNow, storage.InstallDate);
    }
}
