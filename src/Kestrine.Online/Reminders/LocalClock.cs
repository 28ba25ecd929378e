namespace Kestrine.Online.Reminders;

public static class LocalClock
{
    /// <summary>Converts a local time to UTC. A time that is skipped when summer time begins counts as an hour later.</summary>
    public static DateTime ToUniversalTime(DateTime localTime, TimeZoneInfo zone)
    {
        var time = DateTime.SpecifyKind(localTime, DateTimeKind.Unspecified);
        return TimeZoneInfo.ConvertTimeToUtc(zone.IsInvalidTime(time) ? time.AddHours(1) : time, zone);
    }
}
