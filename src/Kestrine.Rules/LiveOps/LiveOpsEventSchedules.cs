namespace Kestrine.Rules.LiveOps;

/// <summary>One run of an event.</summary>
public readonly record struct LiveOpsEventStartAndEnd(BaseLiveOpsEventTemplate Game, DateTime StartTime, DateTime EndTime);

/// <summary>Determines which events can run for the player, and when they start and end.</summary>
public sealed class LiveOpsEventSchedules(
    LiveOpsEventConfig liveOpsEventConfig, LiveOpsEventSettings settings, Requirements requirements, FeatureFlags featureFlags,
    UserSeasons userSeasons, IMorvicPlayerData morvicPlayerData, LiveOpsEventTypesMapping liveOpsEventTypes,
    UserLiveOpsEvents liveOpsEvents)
{
    public List<LiveOpsEventStartAndEnd> CalculateGamesAtTime(DateTime utcServerTime)
    {
        List<LiveOpsEventStartAndEnd> games = [];
        CalculateGamesAtTime(utcServerTime, games);
        return games;
    }

    public void CalculateGamesAtTime(DateTime utcServerTime, List<LiveOpsEventStartAndEnd>? resultList)
    {
        if (resultList == null) return;
        resultList.Clear();
        if (!featureFlags.LiveOpsEventsEnabled || !requirements.IsRequirementsMet(settings.requirement)) return;
        foreach (var template in liveOpsEventConfig.LiveOpsEvents)
            if (FindRun(template, utcServerTime) is { } run) resultList.Add(run);
    }

    public DateTime TryShiftToLocalTime(DateTime utcTime, bool shouldShift) =>
        shouldShift ? utcTime + morvicPlayerData.OffsetFromUTC : utcTime;
    public DateTime TryUnshiftFromLocalTime(DateTime localTime, bool shouldShift) =>
        shouldShift ? localTime - morvicPlayerData.OffsetFromUTC : localTime;
    /// <summary>Returns the event's start in UTC. Some events begin by each player's own clock.</summary>
    public DateTime GetUtcStartTime(BaseLiveOpsEventTemplate template) =>
        TryUnshiftFromLocalTime(template.startTime, template.useLocalTime);

    /// <summary>Shortens an event that needs a season: it may go on into the next season, but not into a time without a season.</summary>
    public DateTime TryMakeEndTimeSeasonSafeIfRequired(BaseLiveOpsEventTemplate template, DateTime utcEndTime)
    {
        if (liveOpsEventTypes.GetFromTemplate(template)?.RequiresSeasonActive(template) != true
            || userSeasons.ActiveSeason is not { } season || season.endTime >= utcEndTime)
            return utcEndTime;
        var lastSeasonEnd = (userSeasons.FindSeasonAtTime(season.endTime.AddSeconds(1)) ?? season).endTime;
        return lastSeasonEnd < utcEndTime ? lastSeasonEnd : utcEndTime;
    }

    LiveOpsEventStartAndEnd? FindRun(BaseLiveOpsEventTemplate template, DateTime utcNow)
    {
        var isLocal = template.useLocalTime;
        var now = TryShiftToLocalTime(utcNow, isLocal);
        if (now < template.startTime || template.endTime <= now) return null;
        if (liveOpsEventTypes.GetFromTemplate(template) is not { FeatureFlagEnabled: true } kind) return null;
        if (kind.RequiresSeasonActive(template) && !(utcNow < userSeasons.ActiveSeason?.endTime)) return null;
        if (!kind.TryGetUtcStartEndTime(template, now, out var start, out var end)) return null;
        // An event is only offered if it ends later than the last event that the player has finished.
        if (isLocal && end <= liveOpsEvents.Data.lastEndedLocalTime) return null;
        end = TryMakeEndTimeSeasonSafeIfRequired(template, TryUnshiftFromLocalTime(end, isLocal));
        if (!isLocal && end <= liveOpsEvents.Data.lastEndedUtcTime) return null;
        return new(template, TryUnshiftFromLocalTime(start, isLocal), end);
    }
}
