namespace Kestrine.Rules.LiveOps;

/// <summary>Creates the queries for the markers of events.</summary>
public static class LiveOpsEventUtils
{
    const long MsPerDay = 86_400_000;

    /// <summary>The days of the week, numbered as in the configuration.</summary>
    public enum DayOfWeek { NA = 0, Monday = 1, Tuesday = 2, Wednesday = 3, Thursday = 4, Friday = 5, Saturday = 6, Sunday = 7 }

    /// <summary>The marker of an event that has started and that the player hasn't visited yet.</summary>
    public static RoosterQuery GetEventStartedRoosterQueryFor(IBaseLiveOpsEvent liveOpsEvent) =>
        CreateQuery(UserRoosters.LiveOpsEvent_Started_Prefix, liveOpsEvent);
    public static RoosterQuery GetAnyEventStartedRoosterWildcardQuery() => new(UserRoosters.LiveOpsEvent_Started_Prefix, true);
    /// <summary>The marker of an event that the player has completed, until they have seen that it is complete.</summary>
    public static RoosterQuery GetEventCompleteNotSeenRoosterQueryFor(IBaseLiveOpsEvent liveOpsEvent) =>
        CreateQuery(UserRoosters.LiveOpsEvent_CompleteNotSeen_Prefix, liveOpsEvent);
    public static RoosterQuery GetAnyEventCompleteNotSeenRoosterWildcardQuery() =>
        new(UserRoosters.LiveOpsEvent_CompleteNotSeen_Prefix, true);

    /// <summary>The number of days since 1970, if each day begins at the given time of day.</summary>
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
