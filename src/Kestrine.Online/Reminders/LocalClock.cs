namespace Kestrine.Online.Reminders;

public static class LocalClock
{
    /// <summary>A time that the clocks leave out in spring counts as the one an hour later.</summary>
    public static DateTime ToUniversalTime(DateTime localTime, TimeZoneInfo zone)
    {
        var time = DateTime.SpecifyKind(localTime, DateTimeKind.Unspecified);
        return TimeZoneInfo.ConvertTimeToUtc(zone.IsInvalidTime(time) ? time.AddHours(1) : time, zone);
    }
}
