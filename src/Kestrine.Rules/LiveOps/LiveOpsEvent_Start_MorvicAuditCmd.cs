/*
 * Turns a scheduled run of an event into an active record in the player's data. The schedule and
 * the active events are checked first, so a refused start changes nothing. The new record is then
 * looked up as a live event, its handler fills in the starting state, and listeners are told.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Starts an event for the player, if it can run now.</summary>
sealed class LiveOpsEvent_Start_MorvicAuditCmd(
    LiveOpsEventSchedules liveOpsEventSchedules, LiveOpsEventTypesMapping liveOpsEventTypes, UserLiveOpsEvents liveOpsEvents,
    LiveOpsEventHandlers liveOpsEventHandlers, UserRoosters roosters, KestrineTime time, IMorvicEventDispatcher events)
    : AuditCommand<LiveOpsEvent_Start_MorvicAudit>
{
    public override MorvicResult Execute(LiveOpsEvent_Start_MorvicAudit audit)
    {
        if (audit.eventToStart is not { } template)
            return MorvicResult.CreateFail(ErrorCodes.NullRef, "Event game template is null in LiveOpsEvent_Start_MorvicAudit");
        var run = liveOpsEventSchedules.CalculateGamesAtTime(time.Timestamp).Find(game => game.Game == template);
        // When no scheduled run matches, the search gives a default value, whose Game is null.
        if (run.Game == null)
            return MorvicResult.CreateFail(
                ErrorCodes.LiveOpsEvent_InvalidGameToStart,
                $"Event game {template.idLabel} is not qualified to start at this time. {time.Timestamp}");
        // A past run that hasn't been ended yet still counts as active, so it must be ended before
        // the same template can start again.
        if (liveOpsEvents.Find(template) is { } running)
            return MorvicResult.CreateFail(ErrorCodes.LiveOpsEvent_InvalidGameToStart,
                $"Event game {template.idLabel} can not be started because there is another game (with same template) " +
                $"ending at {running.EventEndTime}");

        // Only events of a known kind are on the schedule.
        var record = liveOpsEventTypes.GetFromTemplate(template)!.CreateBlankDataTO(template);
        record.game = template;
        record.startTime = run.StartTime;
        record.endTime = run.EndTime;
        liveOpsEvents.Data.activeEvents.Add(record);
        // Without this, the lookup below could use a cache that lacks the record just added.
        liveOpsEvents.InvalidateCache();
        var started = liveOpsEvents.Find(template)!;
        liveOpsEventHandlers.GetHandler(started)!.EventStarted();
        events.Dispatch(new EventStartedEvent(started));
        // The command that ends the event marks the same query as seen.
        roosters.Cmd_Add(LiveOpsEventUtils.GetEventStartedRoosterQueryFor(started));
        return MorvicResult.SuccessfulResult;
    }
}
