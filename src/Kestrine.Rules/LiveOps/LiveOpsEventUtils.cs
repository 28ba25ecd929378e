namespace Kestrine.Rules.LiveOps;

/// <summary>The marks on events.</summary>
public static class LiveOpsEventUtils
{
    const long MsPerDay = 86_400_000;

    /// <summary>As the configuration counts them.</summary>
    public enum DayOfWeek { NA = 0, Monday = 1, Tuesday = 2, Wednesday = 3, Thursday = 4, Friday = 5, Saturday = 6, Sunday = 7 }

    /// <summary>The event has begun, and the player hasn't been there yet.</summary>
    public static RoosterQuery GetEventStartedRoosterQueryFor(IBaseLiveOpsEvent liveOpsEvent) =>
        CreateQuery(UserRoosters.LiveOpsEvent_Started_Prefix, liveOpsEvent);
    public static RoosterQuery GetAnyEventStartedRoosterWildcardQuery() => new(UserRoosters.LiveOpsEvent_Started_Prefix, true);
    /// <summary>The player has used up the event, and hasn't seen that yet.</summary>
    public static RoosterQuery GetEventCompleteNotSeenRoosterQueryFor(IBaseLiveOpsEvent liveOpsEvent) =>
        CreateQuery(UserRoosters.LiveOpsEvent_CompleteNotSeen_Prefix, liveOpsEvent);
    public static RoosterQuery GetAnyEventCompleteNotSeenRoosterWildcardQuery() =>
        new(UserRoosters.LiveOpsEvent_CompleteNotSeen_Prefix, true);

    /// <summary>The days since 1970, when days begin at that time.</summary>
    public static long GetTimeOfDayAdjustedUnixDay(DateTime time, TimeSpan timeOfDay) =>
        (time - timeOfDay - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond / MsPerDay;

    public static DateTime GetStartTimeFromTimeOfDayAdjustedUnixDay(long day, TimeSpan timeOfDay) =>
        DateTime.UnixEpoch.AddMilliseconds(day * MsPerDay + timeOfDay.Ticks / TimeSpan.TicksPerMillisecond);

    public static DayOfWeek GetDayOfWeek(DateTime utcTime) =>
        utcTime.DayOfWeek == System.DayOfWeek.Sunday ? DayOfWeek.Sunday : (DayOfWeek)utcTime.DayOfWeek;

    static RoosterQuery CreateQuery(string prefix, IBaseLiveOpsEvent liveOpsEvent) => new(
        $"{prefix}{liveOpsEvent.BaseTemplate!.id}_{(liveOpsEvent.EventEndTime - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond}",
        false);
}
