/*
 * Checks when events run and when their start and end commands are accepted. Two totaliser events
 * overlap from 11 to 12 o'clock, and a daily event repeats in the player's own time zone. Each
 * test picks its events before Begin, then asks the schedule directly through Find or
 * CalculateGamesAtTime, or moves Now and issues commands. The last tests check which entries are
 * dropped from the profile when the game is loaded again.
 */
namespace Kestrine.Rules.Tests.LiveOps;

public class ScheduleTests : EventsTest
{
    readonly LiveOpsTotaliserEventTemplate first, second;
    readonly LiveOpsSongShuffleEventTemplate daily;

    public ScheduleTests()
    {
        first = new(Root) { id = 1, idLabel = "first", startTime = Monday.AddHours(10), endTime = Monday.AddHours(12) };
        second = new(Root) { id = 2, idLabel = "second", startTime = Monday.AddHours(11), endTime = Monday.AddHours(14) };
        daily = new(Root) { id = 3, idLabel = "daily", startTime = Monday, endTime = Monday.AddYears(10),
            repeatDuration = TimeSpan.FromDays(1), useLocalTime = true, numSongs = 3, numPlays = 3 };
    }

    BaseLiveOpsEventTemplate[] Find(double hour) =>
        [.. Get<LiveOpsEventSchedules>().CalculateGamesAtTime(Monday.AddHours(hour)).Select(game => game.Game)];

    [Fact]
    public void Each_event_can_be_started_once_during_its_time_and_ended_once_afterwards()
    {
        LiveOpsEvents = [first, second];
        Begin();
        // The start belongs to an event's time and the end doesn't: at 10 the first event runs, at
        // 12 only the second, at 14 none. SingleOrDefault would throw between 11 and 12, when both
        // run.
        Assert.Equal([null, first, second, null], new[] { 9.999, 10, 12, 14 }.Select(hour => Find(hour).SingleOrDefault()));
        Do(new LiveOpsEvent_Start_MorvicAudit { eventToStart = first });
        Refuses(ErrorCodes.LiveOpsEvent_InvalidGameToStart, new LiveOpsEvent_Start_MorvicAudit { eventToStart = first });
        // It is still 10 o'clock, an hour before the second event starts.
        Refuses(ErrorCodes.LiveOpsEvent_InvalidGameToStart, new LiveOpsEvent_Start_MorvicAudit { eventToStart = second });
        var view = Get<UserLiveOpsEvents>().Find(first)!;
        Assert.Same(view, Get<UserLiveOpsEvents>().Find(first));
        Assert.Contains(LiveOpsEventUtils.GetEventStartedRoosterQueryFor(view).Query!, Profile.roosters!.queryStrings);

        Now = first.endTime.AddMilliseconds(-1);
        Refuses(ErrorCodes.LiveOpsEvent_InvalidGameToEnd, new LiveOpsEvent_End_MorvicAudit { eventToEnd = first });
        Now = first.endTime;
        Do(new LiveOpsEvent_End_MorvicAudit { eventToEnd = first });
        Assert.DoesNotContain(Profile.roosters.queryStrings, key => key.StartsWith("es_", StringComparison.Ordinal));
        Refuses(ErrorCodes.LiveOpsEvent_End_GameNotActive, new LiveOpsEvent_End_MorvicAudit { eventToEnd = first });
        // Eleven o'clock lies within the first event's time, but an event that was ended is no
        // longer scheduled.
        Assert.Equal([second], Find(11));
    }

    [Fact]
    public void A_daily_event_starts_at_midnight_in_the_players_time_zone_and_needs_a_season()
    {
        LiveOpsEvents = [daily];
        Begin();
        Assert.Empty(Find(10));
        BeginInSeason();
        Profile.morvicData!.offsetFromUTC = TimeSpan.FromHours(2);
        var run = Assert.Single(Get<LiveOpsEventSchedules>().CalculateGamesAtTime(Monday.AddHours(23)));
        // With an offset of two hours, local midnight is 22:00 UTC, so the run found at 23:00
        // lasts from hour 22 to hour 46.
        Assert.Equal((Monday.AddHours(22), Monday.AddHours(46)), (run.StartTime, run.EndTime));
        // No other season follows, so the event ends with this season.
        run = Assert.Single(Get<LiveOpsEventSchedules>().CalculateGamesAtTime(Season.endTime.AddHours(-1)));
        Assert.Equal(Season.endTime, run.EndTime);
    }

    [Fact]
    public void Events_that_are_switched_off_are_removed_from_the_profile()
    {
        LiveOpsEvents = [first];
        Begin();
        UpdateEvents();
        Config.FeatureFlags.LiveOpsTotaliserEvent = null;
        Reload();
        Begin();
        Assert.Empty(Get<UserLiveOpsEvents>().Data.activeEvents);
    }

    [Fact]
    public void Events_started_by_a_newer_version_of_the_game_are_removed_from_the_profile()
    {
        LiveOpsEvents = [first];
        Begin();
        // The entry bypasses the start command. It is removed even though its event is running,
        // and the event can then be started in the normal way.
        Get<UserLiveOpsEvents>().Data.activeEvents.Add(new(Root) { game = first, startTime = first.startTime, endTime = first.endTime });
        Reload();
        Now = first.startTime.AddMinutes(1);
        Begin();
        Assert.Empty(Get<UserLiveOpsEvents>().Data.activeEvents);
        UpdateEvents();
        Assert.NotNull(Get<UserLiveOpsEvents>().Find(first));
    }
}
