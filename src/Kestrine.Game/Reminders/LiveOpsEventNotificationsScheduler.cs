using Kestrine.Online.Reminders;

namespace Kestrine.Game.Reminders;

/// <summary>Schedules reminders of events that begin, continue or end.</summary>
public sealed class LiveOpsEventNotificationsScheduler(IPlatformNotificationSelector contentSelector, NotificationConfig config)
    : LumoraNotificationScheduler<LiveOpsEventNotificationSchedule>(contentSelector, config)
{
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly TimedRegionNotificationUtils timedRegions = null!;
    [Inject] readonly LiveOpsEventTypesMapping eventTypes = null!;
    [Inject] readonly UserLiveOpsEvents liveOpsEvents = null!;
    [Inject] readonly LiveOpsEventSchedules schedules = null!;
    [Inject] readonly LiveOpsEventConfig liveOpsEventConfig = null!;
    [Inject] readonly UserSeasons userSeasons = null!;

    const string Channel = "notifications";
    const int DaysAhead = 6;
    static readonly TimeSpan shortestCoolOff = TimeSpan.FromMilliseconds(1001);

    readonly List<LiveOpsEventStartAndEnd> games = [];

    protected override void Plan(LiveOpsEventNotificationSchedule schedule)
    {
        if (!featureFlags.LiveOpsEventsEnabled) return;
        if (schedule.ShuffleEventNotificationsEnabled) PlanShuffles(schedule);
        if (schedule.LeaderboardEventNotificationsEnabled) PlanLeaderboard(schedule);
        if (schedule.TotaliserrEventNotificationsEnabled) PlanTotaliser(schedule);
    }

    void PlanShuffles(LiveOpsEventNotificationSchedule schedule)
    {
        foreach (var shuffle in liveOpsEvents.ActiveEvents.OfType<LiveOpsSongShuffleEvent>())
            foreach (var entry in schedule.ShuffleEventNotifications)
                if (Place(entry, shuffle.EventStartTime, shuffle.EventEndTime) is var placed && CanQueueNotification(shuffle, placed))
                    TrySchedule(placed);
    }

    void PlanLeaderboard(LiveOpsEventNotificationSchedule schedule)
    {
        var template = liveOpsEvents.FindAnyTyped<LiveOpsLeaderboardEvent>()?.Template
            ?? FindNearFutureGameOfType<LiveOpsLeaderboardEventTemplate>();
        if (template is null) return;
        var (start, end) = GetTimes(template);
        DateTime StartOf(int segment) => LiveOpsLeaderboardEvent.GetSegmentIndexStartTime(start, end, template.segments.Length, segment);

        foreach (var entry in schedule.LeaderboardEvt_InitialSegmentNotifications) TrySchedule(Place(entry, StartOf(0), StartOf(1)));
        if (template.segments.Length > 1)
        {
            Dictionary<string, string> texts = new() { ["text"] = GetLaterSegmentsText(template) };
            for (var segment = 1; segment < template.segments.Length; segment++)
                foreach (var entry in schedule.LeaderboardEvt_LaterSegmentNotifications)
                    TrySchedule(Place(entry, StartOf(segment), StartOf(segment + 1)), texts);
        }
        if (template.eventEndedCooloffDuration < shortestCoolOff) return;
        foreach (var entry in schedule.LeaderboardEvt_EndingCoolOffNotifications)
            TrySchedule(Place(entry, end, end + template.eventEndedCooloffDuration));
    }

    static string GetLaterSegmentsText(LiveOpsLeaderboardEventTemplate template)
    {
        var text = template.localNoti_laterSegmentsMsg is { } own ? Lang.Tran(own) : template.localNoti_laterSegmentsMsgTxt;
        return string.IsNullOrEmpty(text) ? Lang.Tran("notification-eventgames-leaderboard-laterdays", "") : text;
    }

    void PlanTotaliser(LiveOpsEventNotificationSchedule schedule)
    {
        var template = liveOpsEvents.FindAnyTyped<LiveOpsTotaliserEvent>()?.Template
            ?? FindNearFutureGameOfType<LiveOpsTotaliserEventTemplate>();
        if (template is null) return;
        var (start, end) = GetTimes(template);
        Dictionary<string, string> texts = new()
        {
            ["name"] = template.nameTxt, ["starting"] = template.startingNotifMsgTxt, ["ending"] = template.endingNotifMsgTxt,
        };
        foreach (var entry in schedule.TotaliserEventNotifications)
            if (Place(entry, start, end) is var placed && CanQueueNotification(template, placed)) TrySchedule(placed, texts);
    }

    TimedRegionNotificationUtils.ProcessResult Place(TimedRegionNotification entry, DateTime start, DateTime end) =>
        timedRegions.ProcessNotification(entry, kestrineTime.RealServerTimeWithCheatOffsetNow(), start, end);

    /// <summary>Returns an event's start and end in UTC. Some events use each player's local time.</summary>
    (DateTime Start, DateTime End) GetTimes(BaseLiveOpsEventTemplate template) =>
        (schedules.GetUtcStartTime(template), schedules.TryUnshiftFromLocalTime(template.endTime, template.useLocalTime));

    public void TrySchedule(TimedRegionNotificationUtils.ProcessResult result, IReadOnlyDictionary<string, string>? replacements = null)
    {
        if (result.Valid) ScheduleLocalNotification(result.Notification, result.AtTimeUtc, replacements);
    }

    public bool CanQueueNotification(IBaseLiveOpsEvent? liveOpsEvent, TimedRegionNotificationUtils.ProcessResult result) =>
        liveOpsEvent is not null && CanQueueNotification(liveOpsEvent.BaseTemplate, result);

    /// <summary>Returns false if the event needs an active season that will have ended when the reminder is due.</summary>
    public bool CanQueueNotification(BaseLiveOpsEventTemplate? template, TimedRegionNotificationUtils.ProcessResult result)
    {
        if (!result.Valid || eventTypes.GetFromTemplate(template)?.RequiresSeasonActive(template!) != true || !userSeasons.HasActiveSeason
            || result.AtTimeUtc < userSeasons.ActiveSeasonEndTime) return true;
        Logger.LogCh(Channel,
            "Trying to schedule a notification that is related to seasons past the end time of the season. Not queueing.");
        return false;
    }

    public T? FindNearFutureGameOfType<T>() where T : BaseLiveOpsEventTemplate
    {
        var now = kestrineTime.Timestamp;
        // Reversed, since the last one counts if several events begin at the same time.
        var next = liveOpsEventConfig.LiveOpsEvents.OfType<T>().Reverse()
            .Where(template => GetTimes(template).Start is var start && start >= now && (start - now).TotalDays <= DaysAhead)
            .MinBy(template => GetTimes(template).Start);
        if (next is null) return null;
        var (start, end) = GetTimes(next);
        schedules.CalculateGamesAtTime(start + (end - start) / 2, games);
        return games.Select(static game => game.Game).OfType<T>().FirstOrDefault();
    }

    public override void ScheduleLocalNotification(
        PlatformNotificationTemplate? template, DateTime executeTime, IReadOnlyDictionary<string, string>? replacements = null)
    {
        foreach (var (key, value) in replacements ?? new Dictionary<string, string>())
            Logger.LogCh(Channel, "Live ops notification replacer: ", key, value);
        if (storage?.AddWithReplacements(template, executeTime, replacements) is { } added)
            Logger.LogCh(Channel, "Queuing live ops event notification: ", added.Translate(template!.title));
    }
}
