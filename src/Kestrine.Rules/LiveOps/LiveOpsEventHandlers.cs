namespace Kestrine.Rules.LiveOps;

/// <summary>Finds the handler of an event, and notifies the handlers of all running events, for example when a song starts.</summary>
public sealed class LiveOpsEventHandlers(
    LiveOpsEventSettings eventSettings, LiveOpsEventTypesMapping liveOpsEventTypes, UserLiveOpsEvents liveOpsEvents,
    UserRoosters userRoosters, IMorvicDiContainer container)
{
    readonly Dictionary<IBaseLiveOpsEvent, ILiveOpsEventTypeHandler> handlers = [];

    public List<BeatmapTemplate> RecentBeatmapRolls => liveOpsEvents.Data.recentBeatmapRolls;

    public ILiveOpsEventTypeHandler? GetHandler(BaseLiveOpsEventTemplate? template) => GetHandler(liveOpsEvents.Find(template));
    public T? GetHandlerTyped<T>(BaseLiveOpsEventTemplate? template) where T : class => GetHandler(template) as T;
    public T? GetHandlerTyped<T>(IBaseLiveOpsEvent? liveOpsEvent) where T : class => GetHandler(liveOpsEvent) as T;

    public ILiveOpsEventTypeHandler? GetHandler(IBaseLiveOpsEvent? liveOpsEvent)
    {
        if (liveOpsEvent == null) return null;
        if (handlers.TryGetValue(liveOpsEvent, out var known)) return known;
        if (liveOpsEventTypes.GetFromTemplate(liveOpsEvent.BaseTemplate) is not { } kind) return null;
        var handler = (ILiveOpsEventTypeHandler)container.CreateInstance(kind.HandlerType);
        handler.Setup(liveOpsEvent);
        return handlers[liveOpsEvent] = handler;
    }

    public void RemoveHandlerFor(IBaseLiveOpsEvent liveOpsEvent) => handlers.Remove(liveOpsEvent);

    public void ForEachActiveEvent(Action<ILiveOpsEventTypeHandler> callback)
    {
        foreach (var liveOpsEvent in liveOpsEvents.ActiveEvents)
            if (GetHandler(liveOpsEvent) is { } handler) callback(handler);
    }

    public void Cmd_OnSessionStarted()
    {
        Cmd_SanitiseEvents();
        ForEachActiveEvent(handler => handler.SessionStarted());
    }

    public void Cmd_SanitiseRoosters() => userRoosters.Cmd_SanitiseRoosters(
        LiveOpsEventUtils.GetAnyEventCompleteNotSeenRoosterWildcardQuery(),
        [.. liveOpsEvents.ActiveEvents.Select(LiveOpsEventUtils.GetEventCompleteNotSeenRoosterQueryFor)]);

    /// <summary>Records a song that an event has offered, so that the next events offer other songs.</summary>
    public void AddSongToRecentReroll(BeatmapTemplate beatmap) =>
        liveOpsEvents.Data.recentBeatmapRolls = [.. RecentBeatmapRolls.Append(beatmap).TakeLast(eventSettings.recentSongsHistoryCount)];

    public void Cmd_Cheat_SetScore(int score) =>
        GetHandlerTyped<LiveOpsLeaderboardEventHandler>(liveOpsEvents.FindAnyTyped<LiveOpsLeaderboardEvent>())?.Cmd_CheatSetScore(score);
    public void Cmd_Cheat_SetNextSpinAsGrandPrize() =>
        liveOpsEvents.FindAnyTyped<LiveOpsLeaderboardEvent>()?.Cmd_Cheat_SetNextSpinAsGrandPrize();
    public void Cmd_Cheat_ClearTotaliserSongs() => liveOpsEvents.FindAnyTyped<LiveOpsTotaliserEvent>()?.Debug_ClearAllPlayableBeatmaps();

    /// <summary>Drops events that the game doesn't have any more.</summary>
    void Cmd_SanitiseEvents()
    {
        var removed = liveOpsEvents.Data.activeEvents.RemoveAll(record =>
            record.game == null
            || liveOpsEventTypes.GetFromTemplate(record.game) is { } kind && !(kind.FeatureFlagEnabled && kind.IsDataTO(record)));
        if (removed > 0) liveOpsEvents.InvalidateCache();
    }
}
