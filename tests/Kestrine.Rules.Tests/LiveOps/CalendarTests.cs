using Kestrine.Rules.Seasons;

namespace Kestrine.Rules.Tests.LiveOps;

/// <summary>The calendar of seasons and events: two seasons and two weeks of events are authored, and repeated for ever.</summary>
public class CalendarTests : EventsTest
{
    static readonly DateTime firstDay = new(2024, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    readonly LiveOpsSeasonConfig seasons;
    readonly LiveOpsEventConfig events;

    public CalendarTests()
    {
        seasons = new() { Seasons = [CreateSeason(100, firstDay, firstDay.AddDays(28)), CreateSeason(101, firstDay.AddDays(28),
            firstDay.AddDays(56))] };
        events = new()
        {
            LiveOpsEvents =
            [
                new LiveOpsSongShuffleEventTemplate(Root) { id = 1, idLabel = "daily", startTime = firstDay,
                    endTime = firstDay.AddYears(76), repeatDuration = TimeSpan.FromDays(1), useLocalTime = true, numSongs = 3,
                    numPlays = 3 },
                Showdown(1000, 0), Showdown(1001, 7),
                new LiveOpsTotaliserEventTemplate(Root) { id = 5000, idLabel = "weekend", startTime = firstDay.AddDays(5),
                endTime = firstDay.AddDays(7) },
            ],
        };
    }

    sealed record FixedClock(DateTime Time) : IMorvicClock
    {
        public DateTime Now() => Time;
    }

    LiveOpsLeaderboardEventTemplate Showdown(uint id, int day) => new(Root)
    {
        id = id, idLabel = $"showdown{id}", startTime = firstDay.AddDays(day), endTime = firstDay.AddDays(day + 5),
        segments =
        [.. Enumerable.Range(0, 5).Select(_ => new LiveOpsLeaderboardEventSegement(Root) { beatmaps = [new(Root) { buyCost = 20 },
        new(Root) { buyCost = 40 }] })],
    };

    /// <summary>Creates the seasons and events, as the game does when it starts.</summary>
    void Install(DateTime now, params uint[] owned)
    {
        Profile.beatmaps = new(Root) { beatmaps = [.. owned.Select(id => new BeatmapTO(Root) { template = Songs.GetBeatmapById(id) })] };
        LiveOpsCalendar.CreateSeasons(seasons, now, Profile).RegisterToRoot(Root, true);
        LiveOpsCalendar.CreateEvents(events, Songs.Beatmaps, now, Profile).RegisterToRoot(Root, true);
    }

    BeatmapTemplate[][] ShowdownSongs => [.. Installed.OfType<LiveOpsLeaderboardEventTemplate>().SelectMany(showdown => showdown.segments)
        .Select(segment => segment.beatmaps.Select(set => set.beatmap!).ToArray())];

    BaseLiveOpsEventTemplate[] Installed => Root.GetDb<LiveOpsEventConfig>()!.LiveOpsEvents;

    [Fact]
    public void Every_week_has_its_events_with_dates_and_numbers_that_never_change()
    {
        Install(firstDay.AddDays(3));
        var early = Installed.ToDictionary(template => template.id, template => (template.idLabel, template.startTime, template.endTime));
        Install(firstDay.AddYears(9));
        Assert.All(early, known => Assert.Equal(known.Value, Installed.Where(template => template.id == known.Key)
            .Select(template => (template.idLabel, template.startTime, template.endTime)).Single()));
        Assert.Equal(Installed.Length, Installed.Select(template => template.id).Distinct().Count());

        var third = Assert.IsType<LiveOpsLeaderboardEventTemplate>(Array.Find(Installed, template => template.id == 1002));
        Assert.Equal((firstDay.AddDays(14), firstDay.AddDays(19), "showdown1000-3"), (third.startTime, third.endTime, third.idLabel));
        Assert.Equal(firstDay.AddDays(7 * 8 + 5), Array.Find(Installed, template => template.id == 5008)!.startTime);
        // Each segment has other songs than its neighbours, and all songs get their turn.
        var songs = third.segments.SelectMany(segment => segment.beatmaps).Select(set => set.beatmap!).ToList();
        Assert.Equal((8, 10), (songs.Distinct().Count(), songs.Count));
        Assert.All(songs, song => Assert.Contains(song, Beatmaps));
    }

    /// <summary>A new round of seasons and of showdowns, a season and an event that come once: what was before keeps its dates and numbers.</summary>
    [Fact]
    public void Added_seasons_and_events_change_nothing_that_comes_before_them()
    {
        var now = firstDay.AddDays(7 * 30);
        Install(now);
        var seasonsBefore = Root.GetDb<LiveOpsSeasonConfig>()!.Seasons.Select(Describe).ToList();
        var eventsBefore = Installed.Select(row => (row.id, row.idLabel, row.startTime, row.endTime)).ToList();

        var newRound = firstDay.AddDays(7 * 40);
        var first = CreateSeason(102, newRound, newRound.AddDays(14));
        first.beginsRound = true;
        var single = CreateSeason(9000, newRound.AddDays(-7), newRound);
        single.once = true;
        seasons.Seasons = [.. seasons.Seasons, first, single];
        var showdown = Showdown(1002, 7 * 40);
        showdown.beginsRound = true;
        events.LiveOpsEvents = [.. events.LiveOpsEvents, showdown, new LiveOpsTotaliserEventTemplate(Root)
        {
            id = 90, idLabel = "gala", once = true, startTime = newRound.AddDays(3), endTime = newRound.AddDays(6),
        }];
        Install(now);

        var after = Root.GetDb<LiveOpsSeasonConfig>()!.Seasons;
        Assert.Equal(seasonsBefore[..9], after[..9].Select(Describe));
        Assert.Equal([(109u, 10, newRound.AddDays(-28), newRound.AddDays(-7)), (9000u, 11, newRound.AddDays(-7), newRound),
            (110u, 12, newRound, newRound.AddDays(14)), (111u, 13, newRound.AddDays(14), newRound.AddDays(28))],
            after[9..13].Select(Describe));
        Assert.Equal(eventsBefore.Where(row => row.startTime < newRound),
            Installed.Where(row => row.startTime < newRound).Select(row => (row.id, row.idLabel, row.startTime, row.endTime)));
        Assert.Equal("showdown1002-41", Array.Find(Installed, row => row.id == 1040)!.idLabel);
        // Only the tour of that weekend is gone.
        Assert.Equal([5039u, 90, 5041], Installed.OfType<LiveOpsTotaliserEventTemplate>()
            .Where(row => newRound.AddDays(-7) < row.startTime && row.startTime < newRound.AddDays(14)).Select(row => row.id));

        static (uint, int, DateTime, DateTime) Describe(LiveOpsSeasonTemplate season) =>
            (season.id, season.seasonNumber, season.startTime, season.endTime);
    }

    [Fact]
    public void A_showdown_has_a_song_of_the_players_own_every_day_and_it_stays_the_same()
    {
        Install(firstDay);
        var others = ShowdownSongs;
        Install(firstDay, 7);
        Assert.All(ShowdownSongs, day => Assert.Single(day, song => song.id == 7));
        Install(firstDay, 7, 2, 5);
        var before = ShowdownSongs;
        Assert.All(before, day => Assert.Contains(day, song => song.id is 7 or 2 or 5));
        Assert.All(before, day => Assert.Distinct(day));
        // Only days that didn't begin with one of the player's songs have changed.
        Assert.All(before.Zip(others), day => Assert.Equal(day.Second[0].id is 7 or 2 or 5, day.First.SequenceEqual(day.Second)));
        // Further songs change nothing but the days that they begin.
        Install(firstDay, 7, 2, 5, 3);
        Assert.All(ShowdownSongs.Zip(before), day => Assert.True(day.First.SequenceEqual(day.Second) || day.First[0].id == 3));
        Assert.NotEqual(before, ShowdownSongs);
        // What is won during a showdown counts from the next one on, and so does what was won just before it, in the same session.
        Now = firstDay;
        Install(Now, 7, 2, 5);
        BeginInSeason();
        Profile.beatmaps!.beatmaps.Add(new BeatmapTO(Root) { template = Songs.GetBeatmapById(3) });
        UpdateEvents();
        Install(firstDay, [7, 2, 5, .. Songs.Beatmaps.Select(song => song.id)]);
        Assert.Equal(before[..5], ShowdownSongs[..5]);
        Assert.Equal(others[5..], ShowdownSongs[5..]);
    }

    /// <summary>Or beginners would find nothing but hard songs for weeks, and masters nothing but easy ones.</summary>
    [Fact]
    public void A_day_of_a_showdown_has_songs_of_several_difficulties()
    {
        Songs.Beatmaps = [.. Beatmaps.SelectMany(song => new[] { song, Harder(song, 100), Harder(song, 200) })];
        Install(firstDay);
        Assert.All(ShowdownSongs, static day => Assert.Distinct(day.Select(static chart => chart.id / 100)));
        Assert.Equal(Songs.Beatmaps.Length, ShowdownSongs.SelectMany(static day => day).Distinct().Count());

        BeatmapTemplate Harder(BeatmapTemplate song, uint ids) => new(Root)
        {
            id = song.id + ids, Song = song.Song, availability = song.availability, BeatmapVariantReference = song.BeatmapVariantReference,
        };
    }

    [Fact]
    public void Years_that_a_developer_has_skipped_have_seasons_and_events_too()
    {
        var there = firstDay.AddYears(6);
        Profile.debugData = new(Root) { debug_TimeSpanOffset = there - firstDay };
        Install(firstDay);
        Assert.Contains(Root.GetDb<LiveOpsSeasonConfig>()!.Seasons, season => season.startTime <= there && there < season.endTime);
        Assert.Contains(Installed, row => row is LiveOpsLeaderboardEventTemplate && row.startTime > there);
    }

    /// <summary>
    /// A start every day, three months away, one evening that goes on past midnight, and a clock that was ahead and is set back.
    /// </summary>
    [Fact]
    public void In_every_session_of_a_year_there_are_a_season_and_a_daily_event()
    {
        DateTime clock = new(2026, 3, 5, 20, 0, 0, DateTimeKind.Utc);
        var largest = 0;
        for (var day = 0; day < 400; day++)
        {
            clock = clock.AddDays(day switch { 150 => 90, 250 => 700, 251 => -700, _ => 1 }).AddMinutes(day % 7);
            Now = new ContinuingClock(new FixedClock(clock), Profile.morvicData?.lastSavedTime ?? default).Now();
            Install(Now);
            Reload();
            BeginInSeason();
            UpdateEvents();
            Check();
            if (day == 200)
            {
                Now = Now.AddHours(5);
                UpdateEvents();
                Check();
            }
            largest = Math.Max(largest, Profile.ToBytes().Length);
        }
        Assert.InRange(largest, 1, 20_000);

        void Check()
        {
            var season = Get<UserSeasons>().ActiveSeason;
            Assert.True(season?.startTime <= Now && Now < season.endTime, $"{Now}: {season?.idLabel}");
            Assert.Contains(Get<UserLiveOpsEvents>().ActiveEvents, running => running is LiveOpsSongShuffleEvent
                && running.EventStartTime <= Now && Now <= running.EventEndTime);
            Assert.InRange(Get<UserLiveOpsEvents>().ActiveEvents.Count, 1, 3);
        }
    }
}
