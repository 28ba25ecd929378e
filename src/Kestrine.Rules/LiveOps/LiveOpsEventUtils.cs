namespace Kestrine.Rules.LiveOps;

/// <summary>The marks on events.</summary>
public static class LiveOpsEventUtils
{
    /// <summary>The event has begun, and the player hasn't been there yet.</summary>
    public static RoosterQuery GetEventStartedRoosterQueryFor(IBaseLiveOpsEvent liveOpsEvent) =>
        CreateQuery(UserRoosters.LiveOpsEvent_Started_Prefix, liveOpsEvent);
    public static RoosterQuery GetAnyEventStartedRoosterWildcardQuery() => new(UserRoosters.LiveOpsEvent_Started_Prefix, true);
    /// <summary>The player has used up the event, and hasn't seen that yet.</summary>
    public static RoosterQuery GetEventCompleteNotSeenRoosterQueryFor(IBaseLiveOpsEvent liveOpsEvent) =>
        CreateQuery(UserRoosters.LiveOpsEvent_CompleteNotSeen_Prefix, liveOpsEvent);
    public static RoosterQuery GetAnyEventCompleteNotSeenRoosterWildcardQuery() =>
        new(UserRoosters.LiveOpsEvent_CompleteNotSeen_Prefix, true);

    static RoosterQuery CreateQuery(string prefix, IBaseLiveOpsEvent liveOpsEvent) => new(
        $"{prefix}{liveOpsEvent.BaseTemplate!.id}_{(liveOpsEvent.EventEndTime - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond}",
        false);
}
