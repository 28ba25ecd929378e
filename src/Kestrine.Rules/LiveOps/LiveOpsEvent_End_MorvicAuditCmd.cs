/*
 * Settles an active event whose end time has been reached, then takes it out of the player's data.
 * The checks come first and return a failure before anything changes. After them, the event's
 * handler does its closing work, the record is removed, and listeners are told.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Removes an event whose time is over, and gives the rewards that the player hasn't claimed.</summary>
sealed class LiveOpsEvent_End_MorvicAuditCmd(
    UserLiveOpsEvents liveOpsEvents, LiveOpsEventHandlers liveOpsEventHandlers, UserRoosters roosters, KestrineTime time,
    IMorvicPlayerData morvicPlayerData, IMorvicEventDispatcher events) : AuditCommand<LiveOpsEvent_End_MorvicAudit>
{
    public override MorvicResult Execute(LiveOpsEvent_End_MorvicAudit audit)
    {
        if (audit.eventToEnd is not { } template)
            return MorvicResult.CreateFail(ErrorCodes.NullRef, "Event game template is null in LiveOpsEvent_End_MorvicAudit");
        if (liveOpsEvents.Find(template) is not { } liveOpsEvent)
            return MorvicResult.CreateFail(
                ErrorCodes.LiveOpsEvent_End_GameNotActive, "Tried to end event but it is not active " + template.idLabel);
        var end = liveOpsEvent.EventEndTime;
        if (time.Timestamp < end)
            return MorvicResult.CreateFail(ErrorCodes.LiveOpsEvent_InvalidGameToEnd,
                $"Event game {template.idLabel} ending @ {end} is not qualified to end at this time. {time.Timestamp}");

        // This runs while the record is still active, because a showdown's handler ranks an open
        // room here and then looks through the active events before it clears the tickets.
        liveOpsEventHandlers.GetHandler(liveOpsEvent)!.EventEnded();
        roosters.Cmd_MarkSeen(LiveOpsEventUtils.GetEventCompleteNotSeenRoosterQueryFor(liveOpsEvent));
        roosters.Cmd_MarkSeen(LiveOpsEventUtils.GetEventStartedRoosterQueryFor(liveOpsEvent));
        var data = liveOpsEvents.Data;
        data.activeEvents.Remove(liveOpsEvent.BaseData!);
        data.lastEndedUtcTime = end;
        // An end at 22:00 UTC with an offset of two hours is stored as 00:00 on the next day.
        data.lastEndedLocalTime = end + morvicPlayerData.OffsetFromUTC;
        liveOpsEvents.InvalidateCache();
        events.Dispatch(new EventEndedEvent(liveOpsEvent));
        // Comes last, so the handler still exists while listeners react to the end.
        liveOpsEventHandlers.RemoveHandlerFor(liveOpsEvent);
        return MorvicResult.SuccessfulResult;
    }
}
