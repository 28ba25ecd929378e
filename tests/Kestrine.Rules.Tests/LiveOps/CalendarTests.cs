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
    public void Weekly_events_of_earlier_years_keep_their_ids_and_dates()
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
        // Each segment has other songs than its neighbours, and every song is used at least once.
        var songs = third.segments.SelectMany(segment => segment.beatmaps).Select(set => set.beatmap!).ToList();
        Assert.Equal((8, 10), (songs.Distinct().Count(), songs.Count));
        Assert.All(songs, song => Assert.Contains(song, Beatmaps));
    }

    /// <summary>Adds a new round of seasons and of showdowns, and a one-time season and event.</summary>
    [Fact]
    public void Added_seasons_and_events_do_not_change_earlier_seasons_and_events()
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
        // The one-time event replaces only the repeated event of the same weekend.
        Assert.Equal([5039u, 90, 5041], Installed.OfType<LiveOpsTotaliserEventTemplate>()
            .Where(row => newRound.AddDays(-7) < row.startTime && row.startTime < newRound.AddDays(14)).Select(row => row.id));

        static (uint, int, DateTime, DateTime) Describe(LiveOpsSeasonTemplate season) =>
            (season.id, season.seasonNumber, season.startTime, season.endTime);
    }

    [Fact]
    public void Every_day_of_a_showdown_includes_a_song_that_the_player_owns()
    {
        Install(firstDay);
        var others = ShowdownSongs;
        Install(firstDay, 7);
        Assert.All(ShowdownSongs, day => Assert.Single(day, song => song.id == 7));
        Install(firstDay, 7, 2, 5);
        var before = ShowdownSongs;
        Assert.All(before, day => Assert.Contains(day, song => song.id is 7 or 2 or 5));
        Assert.All(before, day => Assert.Distinct(day));
        // Compared to a player without songs, only those days differ that didn't begin with one of this player's songs.
        Assert.All(before.Zip(others), day => Assert.Equal(day.Second[0].id is 7 or 2 or 5, day.First.SequenceEqual(day.Second)));
        // If the player owns one more song, a day's songs change only if this song is now the first of them.
        Install(firstDay, 7, 2, 5, 3);
        Assert.All(ShowdownSongs.Zip(before), day => Assert.True(day.First.SequenceEqual(day.Second) || day.First[0].id == 3));
        Assert.NotEqual(before, ShowdownSongs);
        // Songs that are won during a showdown, or just before it in the same session, only count from the next showdown on.
        Now = firstDay;
        Install(Now, 7, 2, 5);
        BeginInSeason();
        Profile.beatmaps!.beatmaps.Add(new BeatmapTO(Root) { template = Songs.GetBeatmapById(3) });
        UpdateEvents();
        Install(firstDay, [7, 2, 5, .. Songs.Beatmaps.Select(song => song.id)]);
        Assert.Equal(before[..5], ShowdownSongs[..5]);
        Assert.Equal(others[5..], ShowdownSongs[5..]);
    }

    /// <summary>If all songs of a showdown's day had the same difficulty, beginners might get only hard songs for weeks.</summary>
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
    public void Seasons_and_events_exist_even_after_a_developer_skips_years()
    {
        var there = firstDay.AddYears(6);
        Profile.debugData = new(Root) { debug_TimeSpanOffset = there - firstDay };
        Install(firstDay);
        Assert.Contains(Root.GetDb<LiveOpsSeasonConfig>()!.Seasons, season => season.startTime <= there && there < season.endTime);
        Assert.Contains(Installed, row => row is LiveOpsLeaderboardEventTemplate && row.startTime > there);
    }

    /// <summary>
    /// The player starts the game every day, apart from a break of three months. On one day, they play past midnight. On another, their
    /// clock is two years ahead.
    /// </summary>
    [Fact]
    public void A_season_and_a_daily_event_are_running_in_every_session_of_a_year()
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
