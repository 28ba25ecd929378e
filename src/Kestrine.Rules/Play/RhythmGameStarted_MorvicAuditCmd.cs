/*
 * Checks the song, its ownership, the hard gate, the event and the active play before it changes
 * the profile, and each failure returns its own error. Then it stores the active play, raises the
 * counts and informs handlers and listeners. One SongStartedData carries the start event through
 * the handlers to TrackStart, which sends it.
 */
namespace Kestrine.Rules.Play;

/// <summary>Starts a play, when the song's notes begin.</summary>
sealed class RhythmGameStarted_MorvicAuditCmd : AuditCommand<RhythmGameStarted_MorvicAudit>
{
    [Inject] readonly UserActiveRhythmGame activeGame = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserRoosters userRoosters = null!;
    [Inject] readonly HardGates hardGates = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly LiveOpsEventHandlers liveOpsEventHandlers = null!;
    [Inject] readonly PlayAnalytics analytics = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    public override MorvicResult Execute(RhythmGameStarted_MorvicAudit audit)
    {
        if (audit.song is not { } beatmap) return MorvicResult.CreateFail(ErrorCodes.NullObject, $"audit.song is null {audit.song_id}");
        if (userBeatmaps.GetOwnedBeatmap(beatmap) is not { } owned)
            return MorvicResult.CreateFail(ErrorCodes.SongNotOwned, "SongTO not owned " + beatmap.idLabel);
        var eventTemplate = audit.associatedLiveOpsEvent;
        // Plays for an event aren't held back by the hard gate.
        if (eventTemplate == null && hardGates.HardGateValidationEnabled && hardGates.IsUserHardGated_WithStartTimeAllowance())
            return MorvicResult.CreateFail(ErrorCodes.PlayerHardGated, "Player is hard gated. Can not play more songs." + beatmap.idLabel);
        if (beatmap.Song == null) return MorvicResult.CreateFail(ErrorCodes.NullObject, $"audit.song.Song is null {audit.song_id}");
        var liveOpsEvent = eventTemplate == null ? null : userLiveOpsEvents.Find(eventTemplate);
        if (eventTemplate != null && liveOpsEvent == null)
            return MorvicResult.CreateFail(ErrorCodes.LiveOpsEvent_SongStart_GameNotActive,
                $"Event game {eventTemplate.idLabel} is not active to start song {beatmap.idLabel}");
        // This only checks. The play is stored further down, so that the event can still refuse
        // it.
        var check = activeGame.CheckStart(audit);
        if (!check.IsSuccessful) return check;

        // The event may refuse the play, so it is asked before anything else changes.
        SongStartedData data = new(audit, analytics.CreateStartEvent());
        var accepted = liveOpsEventHandlers.GetHandler(liveOpsEvent)?.OnSongForEventStarted(data) ?? MorvicResult.SuccessfulResult;
        if (!accepted.IsSuccessful) return accepted;

        activeGame.OnRhythmGameStarted(audit);
        userBeatmaps.Data.totalStartedCount++;
        // The play counts as unfinished until RecordPlay lowers this again, so a play that is
        // abandoned without a score stays in the count.
        owned.UnfinishedPlayCount++;
        hardGates.Cmd_OnPlayerStartedSong();
        liveOpsEventHandlers.ForEachActiveEvent(handler => handler.OnAnySongStarted(data));
        events.Dispatch(new RhythmGameStartedEvent(beatmap, eventTemplate, liveOpsEvent?.IsBoosted == true));
        // This comes after the counts were raised and the handlers have run, since the event
        // reports both.
        analytics.TrackStart(data, owned, liveOpsEvent);
        userRoosters.Cmd_MarkSeen(UserBeatmaps.GetRoosterQueryFor(beatmap));
        return MorvicResult.SuccessfulResult;
    }
}
