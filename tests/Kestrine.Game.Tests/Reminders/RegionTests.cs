using System.Globalization;
using Kestrine.Game.Reminders;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.Reminders;

/// <summary>Reminders of what begins and ends: here from 10:00 to 20:00 on 10 March.</summary>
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
        "2026-03-" + time, "yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal);

    [Theory]
    [InlineData("UseEndTime", -120, "10 09:00", "10 18:00")]
    [InlineData("UseEndTime", -120, "10 18:30", null)]
    [InlineData("UseStartTime", -60, "10 08:00", null)] // Before it begins.
    [InlineData("NA", 0, "10 09:00", null)]
    [InlineData("UseEndTime", 0, "10 09:00", "12 07:00", 9)] // The next day at nine, where the end is on the eleventh.
    [InlineData("UseEndTime", -30, "10 09:00", "12 07:00", 9)]
    [InlineData("UseEndTime", 0, "10 09:00", null, 0, 5, true)] // Five minutes too late.
    [InlineData("UseEndTime", 0, "10 09:00", "10 20:05", 0, 5, false)]
    public void They_come_at_their_place(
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
        var placed = regions.ProcessNotification(entry, At(now), At("10 10:00"), At(localHour == 0 ? "10 20:00" : "10 23:30"));
        Assert.Equal(expected, placed.Valid ? placed.AtTimeUtc.ToString("dd HH:mm", CultureInfo.InvariantCulture) : null);
    }
}
