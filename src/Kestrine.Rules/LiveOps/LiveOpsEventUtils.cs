namespace Kestrine.Rules.LiveOps;

/// <summary>The marks on events.</summary>
public static class LiveOpsEventUtils
{
    /// <summary>The event has begun, and the player hasn't been there yet.</summary>
    public static RoosterQuery GetEventStartedRoosterQueryFor(IBaseLiveOpsEvent liveOpsEvent) => CreateQuery(UserRoosters.LiveOpsEvent_Started_Prefix, liveOpsEvent);
    public static RoosterQuery GetAnyEventStartedRoosterWildcardQuery() => new(UserRoosters.LiveOpsEvent_Started_Prefix, true);
    /// <summary>The player has used up the event, and hasn't seen that yet.</summary>
    public static RoosterQuery GetEventCompleteNotSeenRoosterQueryFor(IBaseLiveOpsEvent liveOpsEvent) => CreateQuery(UserRoosters.LiveOpsEvent_CompleteNotSeen_Prefix, liveOpsEvent);
    public static RoosterQuery GetAnyEventCompleteNotSeenRoosterWildcardQuery() => new(UserRoosters.LiveOpsEvent_CompleteNotSeen_Prefix, true);

    /// <summary>What has happened lies in the past, give or take the player's time zone. Otherwise the clock has been set back since.</summary>
    internal static bool IsFromWrongClock(DateTime happened, DateTime now) => happened > now.AddDays(1);

    static RoosterQuery CreateQuery(string prefix, IBaseLiveOpsEvent liveOpsEvent) => new(
        $"{prefix}{liveOpsEvent.BaseTemplate!.id}_{(liveOpsEvent.EventEndTime - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond}", false);
}
