using System.Globalization;
using Kestrine.Game.Reminders;
using Vantor;
using Vantor.Platforms;
using Config = Kestrine.Game.Configuration.Config;

namespace Kestrine.Game.Tests.Reminders;

/// <summary>Reminders that refer to the start or the end of a period: here from 10:00 to 20:00 on 10 March.</summary>
public sealed class RegionTests : IDisposable
{
    readonly HeadlessPlatform platform = new();

    public RegionTests()
    {
        Engine.Start(platform);
        Time.Step = 0.1;
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }

    static DateTime At(string time) => DateTime.ParseExact(
        "2026-03-" + time, "yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture,
        DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal);

    [Theory]
    [InlineData("UseEndTime", -120, "10 09:00", "10 18:00")]
    [InlineData("UseEndTime", -120, "10 18:30", null)]
    [InlineData("UseStartTime", -60, "10 08:00", null)] // Before it begins.
    [InlineData("NA", 0, "10 09:00", null)]
    [InlineData("UseEndTime", 0, "10 09:00", "12 07:00", 9)] // At nine on the day after the end, in local time.
    [InlineData("UseEndTime", -30, "10 09:00", "12 07:00", 9)]
    [InlineData("UseEndTime", 0, "10 09:00", null, 0, 5, true)] // Five minutes too late.
    [InlineData("UseEndTime", 0, "10 09:00", "10 20:05", 0, 5, false)]
    public void Notifications_are_scheduled_relative_to_the_start_or_end_of_a_period(
        string bound, int offset, string now, string? expected, int localHour = 0, int later = 0, bool onlyWithin = false)
    {
        DeviceSettings settings = new();
        settings.NotificationTimeStagger.Value = false;
        TimedRegionNotificationUtils regions = new(settings)
        {
            localTimeZone = TimeZoneInfo.CreateCustomTimeZone("east", TimeSpan.FromHours(2), "east", "east"),
        };
        TimedRegionNotification entry = new()
        {
            UseStartOrEndTime = Enum.Parse<TimedRegionNotificationOption>(bound), TimeOffset = TimeSpan.FromMinutes(offset),
            NotificationTimeOffset = TimeSpan.FromMinutes(later), DontQueueIfPastEndTime = onlyWithin,
            NotificationToTrigger = new() { id = "it" },
            UseLocalTimeOptions = localHour == 0 ? null : new() { LocalTime = TimeSpan.FromHours(localHour), PlusDaysFromRegionTime = 1 },
        };
        Time.UtcNow = At(now);
        var placed = regions.ProcessNotification(entry, At(now), At("10 10:00"), At(localHour == 0 ? "10 20:00" : "10 23:30"));
        Assert.Equal(expected, placed.Valid ? placed.AtTimeUtc.ToString("dd HH:mm", CultureInfo.InvariantCulture) : null);
    }

    /// <summary>Events begin and end at the same moment everywhere, from Hawaii to New Zealand, and so at different local times.</summary>
    [Theory]
    [InlineData(-10)]
    [InlineData(-8)]
    [InlineData(-3)]
    [InlineData(-2)]
    [InlineData(-1)]
    [InlineData(0)]
    [InlineData(5.5)]
    [InlineData(9)]
    [InlineData(13)]
    public void Event_notifications_come_during_the_event_and_never_at_night(double hoursFromUtc)
    {
        var zone = TimeZoneInfo.CreateCustomTimeZone("there", TimeSpan.FromHours(hoursFromUtc), "there", "there");
        TimedRegionNotificationUtils regions = new(new()) { localTimeZone = zone };
        var (start, end) = (At("07 00:00"), At("09 00:00"));
        Time.UtcNow = start.AddHours(-12);
        var schedule = Config.NotificationConfig.Schedules.OfType<LiveOpsEventNotificationSchedule>().Single();
        foreach (var entry in schedule.LeaderboardEvt_InitialSegmentNotifications.Concat(schedule.TotaliserEventNotifications))
        {
            var placed = regions.ProcessNotification(entry, Time.UtcNow, start, end);
            Assert.InRange(placed.AtTimeUtc, start, end);
            Assert.InRange(TimeZoneInfo.ConvertTimeFromUtc(placed.AtTimeUtc, zone).Hour, 6, 22);
        }
    }

    /// <summary>Without a server, the game's clock continues from the last save, so it can be ahead of the device's clock.</summary>
    [Fact]
    public void The_time_of_a_notification_is_converted_from_the_game_clock_to_the_device_clock()
    {
        Time.UtcNow = At("10 07:00");
        TimedRegionNotification entry = new()
        {
            UseStartOrEndTime = TimedRegionNotificationOption.UseEndTime, NotificationToTrigger = new() { id = "it" },
        };
        TimedRegionNotificationUtils regions = new(new());
        Assert.Equal(At("10 17:00"), regions.ProcessNotification(entry, At("10 10:00"), At("10 10:00"), At("10 20:00")).AtTimeUtc);
    }
}
