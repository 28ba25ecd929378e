/*
 * Checks the rankings that the game fills with its own rivals, and the players, rows and screens
 * that present them. Some tests load a ranking through the session's leaderboards, which keep what
 * they have loaded, so an old entry must be removed before a new place can be read. Others ask a
 * fresh set of rivals directly, which stands for a restart of the game. The remaining tests open
 * the league or build single rows and views. Where server time is moved forward, a finally block
 * moves it back, because later tests share the clock.
 */
using Kestrine.Game.Alone;
using Kestrine.Game.Commands;
using Kestrine.Game.Events;
using Kestrine.Game.Social;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Leaderboards;
using Kestrine.Game.Widgets.Players;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Model.Commands;
using Kestrine.Model.Player;
using Kestrine.Play.Hud;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Outside;
using Kestrine.Rules.Player;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Leagues;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Play;
using Kestrine.Screens.Profile;
using Kestrine.Screens.Tutorials;
using Vantor;

namespace Kestrine.Screens.Tests;

/// <summary>The player among the game's own rivals.</summary>
public sealed class RivalsTests : MenusTest
{
    /// <summary>
    /// Is built anew at each read, so songs that a test unlocks are included from then on.
    /// </summary>
    BeatmapTemplate[] Songs => [.. Session<UserBeatmaps>().Songs.Select(song => song.template!)];
    SocialPlayer User => Session<SocialPlayers>().User;
    /// <summary>
    /// Describes the ranking over regular songs. With friendsOnly, it is the short ranking of the
    /// nearest rivals, as the game's own rivals take the place of friends.
    /// </summary>
    LeaderboardInfo League(bool friendsOnly = false) =>
        Session<LeaderboardNaming>().GetGlobalLeaderboardInfo(BeatmapVariantType.Regular, friendsOnly);

    /// <summary>
    /// Loads a ranking to its end and returns the last answer, which holds the rows of the earlier
    /// pages as well. Callers that want new places after a play have to remove the stored ranking
    /// first.
    /// </summary>
    SyncResult LoadAll(LeaderboardInfo leaderboard)
    {
        SyncResult? result = null;
        var boards = Session<SocialLeaderboards>();
        Load();
        Until(() => boards.GetDataForLeaderboard(leaderboard)!.ReachedEnd);
        return result!.Value;

        // Each answer asks for the next page until the end is reached. The answer is stored before
        // that check, since otherwise the last page would be lost.
        void Load() => boards.TryLoadNext(leaderboard, 0, loaded =>
        {
            result = loaded;
            if (!boards.GetDataForLeaderboard(leaderboard)!.ReachedEnd) Load();
        });
    }

    /// <summary>
    /// Writes a row as place, name and score, for example "3 Ada 120". Comparing such texts shows a
    /// difference in any of the three, and the place can be cut off at the first space.
    /// </summary>
    string[] Describe(SyncResult ranking) => [.. ranking.AvailableResults.Select(row => $"{row.Position} {row.Player!.Name} {row.Score}")];

    [Fact]
    public void A_ranking_without_mock_data_contains_no_rivals() =>
        Assert.Empty(LoadAll(League() with { DoNotAddMockData = true }).AvailableResults);

    [Fact]
    public void The_player_rises_in_the_league_with_better_scores_and_is_never_overtaken()
    {
        var empty = LoadAll(League());
        Assert.Equal(LocalRivals.Count, empty.AvailableResults.Count);
        // Position 0 means that the user has no place yet. The list therefore holds only the
        // rivals, as the count above confirms.
        Assert.Equal(0, empty.PlayerEntry!.Position);
        Assert.Equal(LocalRivals.Count, empty.AvailableResults.Select(row => row.Player!.Name).Distinct().Count());
        // A rival must look like a real player, so names that begin with the generic "Player" and
        // rows without a profile picture are refused.
        Assert.DoesNotContain(empty.AvailableResults, row => row.Player!.Name.StartsWith("Player", StringComparison.Ordinal)
            || row.Player.Visuals?.profileIcon == null);

        // The rivals around the player stay the same for the session, whatever the player wins.
        string[] GetNeighbours(SyncResult ranking) =>
            [.. ranking.AvailableResults.Where(row => row.Player != User).Select(row => row.Player!.Name).Order()];
        // Only the names are kept, in alphabetical order, because the rivals may change places
        // around the user while the group stays the same.
        var neighbours = GetNeighbours(LoadAll(League(friendsOnly: true)));
        Assert.Equal(LocalRivals.NearestCount, neighbours.Length);

        var before = Describe(empty);
        // The player never loses a place in the ranking after a play, not even after a poor one.
        foreach (var chart in Config.SongConfig.Beatmaps.Where(chart => chart.availability == BeatmapAvailability.InCampaign
            && !Session<UserBeatmaps>().IsOwned(chart)))
            Session<UserBeatmaps>().SubCmd_UnlockSong(chart, BeatmapRewardSource.VinylRecordBox, null, null);
        // Starts one place below the last rival, which is the worst place possible, so the first
        // round can't fail on the upper limit.
        var place = LocalRivals.Count + 1;
        // Each pair is a number of songs and the score reached in them. The rounds with 0.1 and
        // 0.3 repeat songs with poorer results, and after those the place must not be worse than
        // before.
        foreach (var (count, score) in new[] { (1, 0.4), (5, 0.1), (20, 0.62), (20, 0.3), (60, 0.62) })
        {
            foreach (var song in Songs.Take(count)) PlayToEnd(song, score);
            Session<SocialLeaderboards>().RemoveEntryKey(League());
            var ranked = LoadAll(League());
            // The place found in one round is the upper limit for the next one. The lower limit of
            // 2 says that these scores aren't enough for the top.
            Assert.InRange(ranked.PlayerEntry!.Position, 2, place);
            place = ranked.PlayerEntry.Position;
            Assert.Equal(User, ranked.AvailableResults[place - 1].Player);
            // Leaves out the user's row and compares the rest with the ranking before the first
            // play. Places are cut off, since rivals below the user have moved down by one: "12
            // Ada 500" and "13 Ada 500" both become " Ada 500". Names, scores and order must be
            // unchanged.
            Assert.Equal(before.Select(row => row[row.IndexOf(' ')..]), Describe(ranked)
                .Where((_, index) => index != place - 1).Select(row => row[row.IndexOf(' ')..]));
        }
        Assert.InRange(place, 20, 80);

        // Perfect scores in the player's songs have to lead to the first place, and the profile
        // must report the same place as the ranking.
        foreach (var song in Songs) PlayToEnd(song, 1);
        Session<SocialLeaderboards>().RemoveEntryKey(League());
        Assert.Equal(1, LoadAll(League()).PlayerEntry!.Position);
        Assert.Equal(1, Session<ProfileStatsDataProvider>().UserStatsData.NormalStats.GlobalPosition);

        // The ranking of near rivals is short, and includes the player.
        Session<SocialLeaderboards>().RemoveEntryKey(League(friendsOnly: true));
        var near = LoadAll(League(friendsOnly: true));
        Assert.Equal(neighbours, GetNeighbours(near));
        Assert.Contains(near.AvailableResults, row => row.Player == User);

        // If the ranking is loaded page by page, each player is listed exactly once, even if the user is on one of the last pages.
        var whole = Describe(near);
        Session<SocialLeaderboards>().RemoveEntryKey(League(friendsOnly: true));
        var settings = Config.GameConfig.leaderboardsConfig;
        var countPerFetch = settings.countPerFetch;
        // Two rows per page force several requests for a ranking that fitted into fewer before.
        // The configuration is shared, hence the finally block.
        settings.countPerFetch = 2;
        try
        {
            // The first page already says which place the user has.
            SyncResult? page = null;
            Session<SocialLeaderboards>().TryLoadNext(League(friendsOnly: true), 2, loaded => page = loaded);
            Until(() => page != null);
            Assert.Equal(near.PlayerEntry!.Position, page!.Value.PlayerEntry!.Position);
            // LoadAll goes on from the page that is already stored. A row listed twice or left out
            // at the border between pages would make the result differ from the ranking loaded
            // earlier.
            Assert.Equal(whole, Describe(LoadAll(League(friendsOnly: true))));
        }
        finally { settings.countPerFetch = countPerFetch; }
    }

    /// <summary>
    /// When the game is closed, the player keeps their place in the ranking, and rivals who haven't been beaten yet aren't replaced.
    /// </summary>
    [Fact]
    public void The_nearest_rivals_stay_the_same_after_a_restart_until_all_are_beaten()
    {
        var songs = Config.SongConfig.Beatmaps.Where(chart => chart.availability == BeatmapAvailability.InCampaign).ToList();
        foreach (var chart in songs.Where(chart => !Session<UserBeatmaps>().IsOwned(chart)))
            Session<UserBeatmaps>().SubCmd_UnlockSong(chart, BeatmapRewardSource.VinylRecordBox, null, null);
        // Counts how often the player led the near rivals and got new ones after a restart.
        var (rivals, led) = (StartAgain(), 0);
        GetNear(rivals);
        foreach (var song in songs)
        {
            PlayToEnd(song, 0.7);
            // The same play is seen twice, once by the running rivals and once by a new set that
            // knows only what was saved. As long as a rival is still ahead, both must give the
            // same rows in the same order.
            var before = GetNear(rivals);
            rivals = StartAgain();
            var after = GetNear(rivals);
            if (before[0] != User.Clide) Assert.Equal(before, after);
            else if (after[0] != User.Clide)
            {
                led++;
                // Once the player has passed the whole group, a restart replaces half of it. The
                // other half stays, so the player meets familiar names. If the player still leads
                // after the restart, nobody stronger was added, and nothing is checked.
                Assert.Equal(LocalRivals.NearestCount / 2, after.Except(before).Count());
            }
        }
        // Makes sure that the replacement was really met several times, as the check inside the
        // loop would otherwise never have run.
        Assert.InRange(led, 5, LocalRivals.Count);

        string[] GetNear(LocalRivals rivals) => [.. GetRows(rivals, League(friendsOnly: true)).Select(static row => row.player)];
    }

    /// <summary>
    /// Asks the rivals directly, without the session's leaderboards and therefore without stored
    /// pages. The requested count equals the number of rivals, so a single answer is enough.
    /// </summary>
    static ClideAndScoreTO[] GetRows(LocalRivals rivals, LeaderboardInfo board) =>
        [.. ((Leaderboard_Resp)rivals.Answer(new Leaderboard_Req(Config.GameConfig.Root)
        {
            leaderboardName = board.LeaderboardName, friendsOnly = board.FriendsOnly, count = LocalRivals.Count,
        })).results];

    /// <summary>
    /// Players may add up a rival's scores. The test also checks that each song's ranking contains the player's nearest rivals.
    /// </summary>
    [Theory, InlineData(BeatmapVariantType.Regular), InlineData(BeatmapVariantType.Promode)]
    public void The_points_of_a_rival_are_the_sum_of_all_their_song_scores(BeatmapVariantType type)
    {
        var (rivals, naming) = (StartAgain(), Session<LeaderboardNaming>());
        // The nearest rivals in the league are the ones who have to turn up again in the rankings
        // of the songs.
        var neighbours = GetRows(rivals, League(friendsOnly: true)).Select(static row => row.player).ToList();
        Dictionary<string, int> sums = [];
        foreach (var chart in Config.SongConfig.Beatmaps.Where(chart => chart.GetBeatmapType() == type
            && chart.availability is BeatmapAvailability.InCampaign or BeatmapAvailability.OutsideCampaign))
        {
            var all = GetRows(rivals, naming.GetBeatmapLeaderboardInfo(chart, friendsOnly: false));
            // Adds up what each rival scored in the single songs. The sum starts at 0 when a rival
            // is met for the first time, so scores of 300 and 200 become 500.
            foreach (var row in all) sums[row.player] = sums.GetValueOrDefault(row.player) + row.score;
            var near = GetRows(rivals, naming.GetBeatmapLeaderboardInfo(chart, friendsOnly: true))
                .Select(static row => row.player).ToList();
            Assert.Equal(LocalRivals.NearestCount, near.Count);
            // Takes the league neighbours who have a score in this song and removes those in the
            // song's near ranking. Nobody may be left, but a neighbour without a score in this
            // song is allowed to be missing.
            Assert.Empty(all.Select(static row => row.player).Intersect(neighbours).Except(near));
        }
        var league = GetRows(rivals, naming.GetGlobalLeaderboardInfo(type, friendsOnly: false));
        // The comparison works in both directions: it fails on a wrong sum, on a rival in the
        // league without song scores and on a song score of somebody who isn't in the league.
        Assert.Equal(league.ToDictionary(static row => row.player, static row => row.score), sums);
    }

    /// <summary>
    /// Stands for a restart of the game. A child container shares the session's player data but
    /// creates rivals of its own, so whatever the old ones kept only in memory is gone. The
    /// session's own rivals aren't touched.
    /// </summary>
    LocalRivals StartAgain()
    {
        DiContainer session = new(Session<DiContainer>());
        session.Bind<LocalRivals>();
        return session.Resolve<LocalRivals>()!;
    }

    /// <summary>If there are stronger rivals than the nearest ones, the league tells the player that those come next.</summary>
    [Fact]
    public void The_strongest_rival_is_among_the_nearest_ones_only_if_the_player_is_near_the_top()
    {
        var all = LoadAll(League()).AvailableResults;
        // Places 7 and 6 lie on either side of the limit: with six rivals ahead, the strongest one
        // is still out of reach, with five he belongs to the nearest.
        foreach (var (place, areLast) in new[] { (LocalRivals.Count, false), (7, false), (6, true), (1, true) })
        {
            // One point more than the rival at a place puts the user exactly there. With place 7,
            // the user passes the seventh rival and stays behind the sixth. The rivals are created
            // after the score is set, because they have to start with it.
            Session<UserBeatmaps>().Songs[0].HighestScore = new(Config.Root) { absoluteScore = all[place - 1].Score + 1 };
            Assert.Equal(areLast, StartAgain().AreStrongestNear);
        }
    }

    /// <summary>
    /// A rival's picture shows the venue that the rival has reached, so players would notice if the rival played songs of a later venue.
    /// </summary>
    [Fact]
    public void Only_rivals_who_have_unlocked_deluxe_songs_play_them()
    {
        var starsRequired = Config.GameConfig.DeluxeModeSettings.FeatureUnlocksAtStarMilestone!.starsRequired;
        var naming = Session<LeaderboardNaming>();
        var song = Config.SongConfig.Beatmaps.First(chart => chart.GetBeatmapType() == BeatmapVariantType.Promode);
        // There must be rivals with too few stars. Otherwise the checks below would hold even if
        // the rivals' progress were ignored.
        Assert.Contains(LoadAll(League()).AvailableResults, row => row.Player!.TotalStars < starsRequired);
        LeaderboardInfo[] boards =
        [
            naming.GetGlobalLeaderboardInfo(BeatmapVariantType.Promode, friendsOnly: false),
            naming.GetBeatmapLeaderboardInfo(song, friendsOnly: false),
        ];
        foreach (var board in boards)
        {
            var rows = LoadAll(board).AvailableResults;
            // Assert.All accepts an empty list, so it has to be ruled out first.
            Assert.NotEmpty(rows);
            Assert.All(rows, row => Assert.InRange(row.Player!.TotalStars, starsRequired, int.MaxValue));
        }
    }

    [Fact]
    public void A_new_friend_appears_in_the_ranking_even_if_an_older_request_is_unanswered()
    {
        var (boards, friends) = (Session<SocialLeaderboards>(), League(friendsOnly: true));
        List<GetLeaderboardWithViewsEvent> asked = [];
        // Collects the requests, so the test can answer them by hand and in the order it needs.
        Session<Signal<GetLeaderboardWithViewsEvent>>().Add(asked.Add);
        boards.TryLoadNext(friends, 0);
        // A change in the list of friends makes the ranking outdated. It has to be cleared before
        // the second request, while the first one is still waiting for its answer.
        Session<Signal<SocialConnectionListChanged>>().Dispatch(default);
        Assert.True(boards.ClearLeaderboardIfExpired(friends));
        boards.TryLoadNext(friends, 0);
        // The old request is answered first and knows only Ada. Its answer must neither fill the
        // new ranking nor stop it from taking the second answer, which would show up as a missing
        // Zoe or a second Ada.
        asked[0].ResultCallback!(Answer("Ada"));
        asked[1].ResultCallback!(Answer("Ada", "Zoe"));
        Assert.Equal(["Ada", "Zoe"], boards.GetDataForLeaderboard(friends)!.List.Select(static row => row.Player!.Name));

        // Uses the name as the player's id too, and gives everybody the same score, as only the
        // names matter here.
        static LeaderboardWithViews_Resp Answer(params string[] names) => new(Config.GameConfig.Root)
        {
            results = [.. names.Select(static name => new PlayerAndScoreTO(Config.GameConfig.Root)
            {
                player = new(Config.GameConfig.Root) { clide = name, name = name }, score = 1,
            })],
        };
    }

    /// <summary>The first request fails, as it could with a server. Later requests succeed.</summary>
    [Fact]
    public void A_page_of_a_ranking_that_failed_to_load_is_requested_again()
    {
        var (boards, settings) = (Session<SocialLeaderboards>(), Session<DeviceSettings>());
        settings.Developer.DebugSettings_FakeLeaderboardError.Value = true;
        try
        {
            SyncResult? answer = null;
            // The call returns at once with rows that aren't loaded, which the screen can show as
            // placeholders. The real answer arrives later through the callback.
            var meanwhile = boards.TryLoadNext(League(), 100, loaded => answer = loaded);
            Assert.Equal(Config.GameConfig.leaderboardsConfig.numLoadingRows, meanwhile.AvailableResults.Count(row => !row.Loaded));
            Until(() => answer != null);
            Assert.True(answer!.Value.WasResultError);
            Assert.Empty(answer.Value.AvailableResults);
            // The game doesn't repeat a failed request at once, but only a little later.
            Assert.Empty(boards.TryLoadNext(League(), 100).AvailableResults);
        }
        finally { settings.Developer.DebugSettings_FakeLeaderboardError.Value = false; }
        // Moves the clock past the waiting time after a failure, so the next request is allowed.
        // The error was switched off before, so this one can succeed.
        ServerTime.Instance.AddDebugMinutes(1);
        try
        {
            Engine.Frame();
            Assert.Equal(LocalRivals.Count, LoadAll(League()).AvailableResults.Count);
        }
        finally { ServerTime.Instance.AddDebugMinutes(-1); }
    }

    [Fact]
    public void The_ranking_of_a_song_marks_the_rivals_whom_the_last_play_has_beaten()
    {
        var song = Menus<PlaySongScreenModel>().CurrentBeatmapTemplate!;
        PlayToEnd(song, 0.5);
        var controller = Session<BeatmapLeaderboardScreenController>();
        var board = Session<LeaderboardNaming>().GetBeatmapLeaderboardInfo(song, friendsOnly: true);
        var isLoaded = false;
        // Loads the song's ranking into the store from which the screen's controller takes its
        // rows. Without waiting for it, the rows below would not be complete.
        Session<FriendLeaderboards>().SyncLeaderboard(board, _ => isLoaded = true);
        Until(() => isLoaded);
        // Forgets the play that was just made, so the rows describe a state without changes,
        // against which the next play can be compared.
        Session<LastPlayedBeatmapScoreTracking>().Reset();
        var rows = controller.GetBeatmapFriendLeaderboardEntries(song);
        Assert.Equal(LocalRivals.NearestCount + 1, rows.Count);
        Assert.DoesNotContain(rows, row => row.RankedUp || row.RankedDown || row.CanBragTo);

        var before = rows.Single(row => row.IsUser).Position;
        // A player who equals the best score takes the first place.
        Assert.Equal((before, 1, rows.Count), Session<FriendLeaderboards>().GetPlaces(song, rows.Max(static row => row.Score)));
        PlayToEnd(song, 1);
        Engine.Frame();
        rows = controller.GetBeatmapFriendLeaderboardEntries(song);
        Assert.Equal(1, rows.Single(row => row.IsUser).Position);
        // A player who rises from place 4 to place 1 passes three rivals, so one less than the old
        // place must be marked as beaten. If the user was first already, nobody is marked, and the
        // user's own row shows no rise either.
        Assert.Equal(before - 1, rows.Count(row => row.RankedDown));
        Assert.Equal(before > 1, rows.Single(row => row.IsUser).RankedUp);
        // The game's own rivals can't be told about a score, as real friends can.
        Assert.DoesNotContain(rows, row => row.CanBragTo || row.AlreadyBraggedTo);

        // After the screen has shown the player's rise, the rows no longer mark any changes of rank.
        controller.ShowBeatmapFriendLeaderboard(new(song, () => { }));
        Until(IsOpen<BeatmapLeaderboardScreen>);
        // The controller is asked again while the screen is open: opening it has used up the
        // marks.
        Assert.DoesNotContain(controller.GetBeatmapFriendLeaderboardEntries(song), row => row.RankedUp || row.RankedDown);
        var sheet = Find<BeatmapLeaderboardScreen>().Object.FindInChildren("Sheet")!;
        var place = sheet.LocalPosition;
        Press(Find<BeatmapLeaderboardScreen>().Object, "Cross");
        Until(() => !controller.Active);
        Assert.True(IsHome());
        // The sheet has returned to its place, although its opening animation had moved it.
        Assert.Equal(place, sheet.LocalPosition);
    }

    /// <summary>Home has never shown this song, so its ranking isn't loaded yet when the song begins.</summary>
    [Fact]
    public void The_leaderboard_of_a_song_is_shown_when_the_song_begins()
    {
        SetFlag("league-open");
        // A count of 0 shows that nothing has been loaded for this song so far. The ranking must
        // therefore be fetched while the song is starting.
        var song = Songs.First(song => Session<FriendLeaderboards>().GetPlaces(song).Entries == 0);
        Session<Signal<GotoRhythmGame_Event>>().Dispatch(new(Session<PlaySetups>().Create(song)));
        // The pattern demands exactly one such element, and an active one. It may appear late,
        // because it has to wait for the ranking.
        Until(() => SceneObject.FindAll<SongStartLeaderboard>() is [{ Object.Active: true }]);
    }

    [Fact]
    public void Home_shows_the_rise_in_rank_for_a_song_as_soon_as_that_song_is_selected()
    {
        SetFlag("league-open");
        var song = Songs.First(song => song != Menus<PlaySongScreenModel>().CurrentBeatmapTemplate);
        // The play is reported with a rise from place 3 to place 1 while another song is still
        // selected at home.
        PlayToEnd(song, 1, places: (3, 1));
        Menus<PlaySongScreenController>().SetSong(song, SongSelectSourceType.SongCollection, playAudio: false);
        var rank = Find<PlaySongScreen>().GetInChildren<SongRankElement>(includeInactive: true)!;
        // Directly after the selection, the old place is shown. The sign for the rise follows
        // later, so the test has to wait for it.
        Assert.Contains(rank.GetAllInChildren<TamberText>(), static label => label.Text == "3rd");
        var rise = rank.GetAllInChildren<Vantor.UI.Image>(includeInactive: true).Single(static image => image.Name == "Rise").Object;
        Until(() => rise.ActiveInHierarchy);
    }

    [Fact]
    public void A_first_score_that_beats_a_rival_counts_as_a_rise_in_rank()
    {
        var song = Menus<PlaySongScreenModel>().CurrentBeatmapTemplate!;
        var boards = Session<FriendLeaderboards>();
        var board = Session<LeaderboardNaming>().GetBeatmapLeaderboardInfo(song, friendsOnly: true);
        // Home loads the ranking of its selected song by itself, so the test only waits until rows
        // are there.
        Until(() => boards.GetCachedLeaderboard(board).Count > 0);
        // Before the first play, the user already has a row with a score of 0. This gives the
        // first real score a place from which it can rise.
        Assert.Equal(0, boards.GetCachedLeaderboard(board).Single(row => row.Player == User).Score);
        // The highest possible number gives the best place that a play could reach. The two places
        // are then handed to the play, so it reports the same rise that the ranking would yield.
        var (before, after, _) = boards.GetPlaces(song, int.MaxValue);
        Assert.True(after < before);

        PlayToEnd(song, 1, (before, after));

        var rank = Find<PlaySongScreen>().GetInChildren<SongRankElement>(includeInactive: true)!;
        var rise = rank.GetAllInChildren<Vantor.UI.Image>(includeInactive: true).Single(static image => image.Name == "Rise").Object;
        // Home makes this call when the player returns from a play.
        rank.OnTransitionInComplete();
        Assert.True(rise.Active);
    }

    /// <summary>The friend list is switched on, so the player can tell others about a score.</summary>
    [Fact]
    public void Players_are_prompted_to_tell_friends_only_after_a_rise_in_rank()
    {
        Config.GameConfig.FeatureFlags.RankUpRooster = new() { matches = [new()] };
        Config.GameConfig.Config.FriendListEnabled = [new()];
        var song = Menus<PlaySongScreenModel>().CurrentBeatmapTemplate!;
        Assert.True(IsCalledAfter(1, (3, 1)));
        // Marks the first prompt as seen. If it stayed, the second check would find it again and
        // couldn't tell whether the poor play had caused a new one.
        Menus<RankBragRooster>().SetRoosterSeen(song.id, RankBragRooster.Kind.Brag);
        Assert.False(IsCalledAfter(0.2, (1, 1)));

        // Plays the song, loads its ranking and says whether a prompt exists. In both cases there
        // must be somebody to tell, so a missing prompt can only be due to the missing rise.
        bool IsCalledAfter(double score, (int, int) places)
        {
            PlayToEnd(song, score, places);
            var isLoaded = false;
            Session<FriendLeaderboards>().SyncLeaderboard(
                Session<LeaderboardNaming>().GetBeatmapLeaderboardInfo(song, friendsOnly: true), _ => isLoaded = true);
            Until(() => isLoaded);
            Assert.Contains(Session<BeatmapLeaderboardScreenController>().GetBeatmapFriendLeaderboardEntries(song), row => row.CanBragTo);
            return Menus<RankBragRooster>().Exist(song.id, RankBragRooster.Kind.Brag);
        }
    }

    [Fact]
    public void The_league_shows_the_last_chosen_ranking_and_its_back_button_leads_home()
    {
        SetFlag("league-open");
        // A button of the currency bar serves as a marker: its position shows whether the bar has
        // moved back into view.
        var gear = Find<CurrencyHUD>().Object.GetAllInChildren<UIButton>().First();
        var place = gear.Object.Position;
        Menus<ICoroutineRunner>().StartCoroutine(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Leaderboard));
        Until(IsOpen<LeagueScreen>);
        var screen = Find<LeagueScreen>();
        // The tabs are pressed without a pause, so a change begins while the previous one is still
        // running. The last press has to win.
        foreach (var tab in new[] { "ToNear", "ToWorld", "ToNear" }) Press(screen.Object, tab);
        Engine.Frame();
        // During a change, two views can be visible. The test goes on only when one is left and
        // its animation has ended.
        Until(() => ShownViews().Count() == 1 && !ShownViews().Single().Object.Get<FlowMotion>()!.IsPlaying);
        Assert.Equal("FriendsLeaderboard", ShownViews().Single().AppViewString);
        Until(() => ShownViews().Single().Object.GetAllInChildren<LeagueLeaderboardElement>().Count(row => row.Config?.Loaded == true) > 5);

        // The player leaves while the tab is changing. The next visit must work as usual.
        Press(screen.Object, "ToWorld");
        Press(screen.Object, "Back");
        Until(IsHome);
        // The currency bar, which had been hidden by the screen, is back.
        Until(() => System.Numerics.Vector3.Distance(place, gear.Object.Position) < 0.01f);
        Menus<ICoroutineRunner>().StartCoroutine(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Leaderboard));
        Until(IsOpen<LeagueScreen>);
        Until(() => ShownViews().Any());
        // The last tab pressed was the world ranking, although the player left before it had
        // appeared. The choice counts from the press, not from the end of the animation.
        Assert.Equal("GlobalLeaderboard", ShownViews().Single().AppViewString);
        Assert.False(screen.OnBackButton());
        Until(IsHome);

        // The screen found on the first visit is used for the second one too, so views that are
        // currently hidden have to be left out.
        IEnumerable<GlobalLeaderboardView> ShownViews() =>
            screen.Object.GetAllInChildren<GlobalLeaderboardView>().Where(view => view.Object.ActiveInHierarchy);
    }

    [Fact]
    public void Players_with_enough_stars_can_use_the_league_before_its_announcement()
    {
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Leaderboard);
        Until(IsOpen<LeagueScreen>);
        // A new player has too few stars, so the cover lies over the league. Unlike other tests
        // here, this one doesn't set the flag for the opened league, because the stars alone
        // should remove the cover.
        Assert.True(IsClosed());
        Find<LeagueScreen>().OnBackButton();
        Until(IsHome);
        foreach (var song in Songs.Take(2)) PlayToEnd(song, 1);
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Leaderboard);
        Until(() => IsOpen<LeagueScreen>() && !IsClosed());

        // The search includes inactive objects, since the cover still has to be found after it has
        // been switched off.
        bool IsClosed() => Find<LeagueScreen>().Object.GetInChildren<FtueTabsBlurBackground>(includeInactive: true)!.Object.Active;
    }

    [Fact]
    public void The_rankings_of_regular_and_deluxe_songs_each_count_only_their_own_medals()
    {
        // The numbers differ on purpose: a ranking that counted both kinds would show 5 medals,
        // and one that mixed them up would show 2 instead of 3.
        foreach (var (type, count) in new[] { (BeatmapVariantType.Regular, 3), (BeatmapVariantType.Promode, 2) })
            foreach (var chart in Config.SongConfig.Beatmaps.Where(chart => chart.GetBeatmapType() == type
                && !chart.IsTutorial() && !Session<UserBeatmaps>().IsOwned(chart)).Take(count))
            {
                // Unlocking changes the result of the filter while the loop runs. That does no
                // harm, because a song is tested only when the loop reaches it, and songs already
                // passed aren't visited again.
                Session<UserBeatmaps>().SubCmd_UnlockSong(chart, BeatmapRewardSource.VinylRecordBox, null, null);
                PlayToEnd(chart, 0.9);
            }
        SetFlag("league-open");
        Menus<ICoroutineRunner>().StartCoroutine(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Leaderboard));
        Until(IsOpen<LeagueScreen>);
        Assert.Equal(3, CountMedals(BeatmapVariantType.Regular));
        Press(Find<LeagueScreen>().Object, "ToDeluxe");
        Assert.Equal(2, CountMedals(BeatmapVariantType.Promode));

        int CountMedals(BeatmapVariantType type)
        {
            var rows = AwaitRows(type);
            Assert.All(rows, static row => Assert.True(row.ShowGrades));
            // Each song played above brought one medal, so the sum over all grades equals the
            // number of songs of that kind.
            return rows[0].FindGrades!(User).Sum(static medal => medal.count);
        }

        List<LeagueLeaderboardListData> AwaitRows(BeatmapVariantType type)
        {
            List<LeagueLeaderboardListData> rows = [];
            // After a change of tab, rows can still hold the data of the previous ranking. Only
            // visible rows of the wanted kind count, and the wait lasts until more than five have
            // arrived.
            Until(() => (rows = [.. Find<LeagueScreen>().Object.GetAllInChildren<LeagueLeaderboardElement>()
                .Where(static row => row.Object.ActiveInHierarchy).Select(static row => row.Config)
                .OfType<LeagueLeaderboardListData>().Where(row => row.BeatmapType == type)]).Count > 5);
            return rows;
        }
    }

    /// <summary>
    /// Players mustn't notice that rivals are invented, for example because a rival has two good medals but the points of six easy songs.
    /// </summary>
    [Theory, InlineData(BeatmapVariantType.Regular), InlineData(BeatmapVariantType.Promode)]
    public void Rivals_have_medals_that_fit_their_points(BeatmapVariantType type)
    {
        var grading = Session<GradingSystem>();
        var ascending = grading.GetSortedGradesAscending(type);
        // Sorted from easy to hard, so that the first songs give the lowest possible points for a
        // given number of medals.
        SongDifficulty[] easiest = [.. Config.SongConfig.Beatmaps.Where(chart => chart.GetBeatmapType() == type && !chart.IsTutorial())
            .Select(static chart => chart.GetDifficulty()!).OrderBy(static difficulty => difficulty.difficulty)];
        var rows = LoadAll(Session<LeaderboardNaming>().GetGlobalLeaderboardInfo(type, friendsOnly: false)).AvailableResults;
        Assert.NotEmpty(rows);
        Assert.All(rows, row =>
        {
            // Writes each medal out singly, the weakest first. Two medals of rank 1 and one of
            // rank 3 become the ranks 1, 1, 3.
            Grade[] medals = [.. ((LocalRivals)Session<IReadOnlyGameService>()).GetMedals(row.Player!, type)
                .SelectMany(static medal => Enumerable.Repeat(medal.grade!, medal.count)).OrderBy(static grade => grade.rank)];
            // The lower limit assumes that the best medals were won with the easiest songs, the upper limit that they were won with the
            // hardest.
            var least = medals.Reverse().Zip(easiest, GetWorth).Sum();
            // A medal says only that the score lies below the next grade, so the threshold of that
            // next grade is the most it can stand for. Above the best grade there is none, and the
            // full score is used.
            var most = medals
                .Zip(easiest, (grade, difficulty) => GetWorth(ascending.FirstOrDefault(next => next.rank > grade.rank), difficulty)).Sum();
            Assert.InRange(row.Score, least, most);
        });

        // Returns the points at which a grade begins in a song. If a grade needs half of a maximum
        // of 1000, the result is 500. Without a grade, it is the maximum itself. Fractions of a
        // point are cut off.
        int GetWorth(Grade? grade, SongDifficulty difficulty) =>
            (int)((grade == null ? 1 : grading.RequiredScoreFraction(grade, difficulty)!.Value)
                * GradingSystem.GetAbsoluteMaxScoreForDifficulty(Config.GameConfig, difficulty));
    }

    [Fact]
    public void A_disabled_ranking_only_says_that_it_is_disabled()
    {
        SetFlag("league-open");
        // An empty list of conditions matches nobody, which switches the ranking of near rivals
        // off.
        Config.GameConfig.Config.FriendsLeaderboardEnabled = [];
        Menus<ICoroutineRunner>().StartCoroutine(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Leaderboard));
        Until(IsOpen<LeagueScreen>);
        Press(Find<LeagueScreen>().Object, "ToNear");
        GlobalLeaderboardView? view = null;
        Until(() => (view = Find<LeagueScreen>().Object.GetAllInChildren<GlobalLeaderboardView>()
            .FirstOrDefault(static view => view.AppViewString == "FriendsLeaderboard" && view.Object.ActiveInHierarchy)) != null);
        // Gives the view time to show a wrong message as well. Checked too early, the note about
        // an empty ranking might just not have appeared yet.
        Frames(30);
        Assert.Equal((true, false), (view!.Object.Find("Off")!.Active, view.Object.Find("Empty")!.Active));
    }

    /// <summary>A new player's nearest rivals have no deluxe songs either, so the ranking is empty.</summary>
    [Fact]
    public void An_empty_ranking_of_deluxe_songs_names_the_venue_that_unlocks_them()
    {
        SetFlag("league-open");
        Menus<ICoroutineRunner>().StartCoroutine(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Leaderboard));
        Until(IsOpen<LeagueScreen>);
        // Both choices are needed: the near rivals of a new player and the songs that these rivals
        // can't play yet.
        foreach (var tab in new[] { "ToNear", "ToDeluxe" }) Press(Find<LeagueScreen>().Object, tab);
        Until(() => Find<LeagueScreen>().Object.GetAllInChildren<TamberText>().Any(static text => text.Text == "Opens at Old Theatre"));
    }

    [Fact]
    public void A_ranking_without_a_pinned_row_looks_as_it_does_after_its_unpinning_animation()
    {
        // The animation never starts by itself and would take a whole second. If the transparency
        // has reached its final value of 0.25 after two frames, the view must have jumped to the
        // end of the animation.
        var view = Menus<VantorFactory>().InstantiateFromPrefab<GlobalLeaderboardView>(Template.Parse("unpinning", """
            <Template id="unpinning" extends="screens/leagues/global_view">
              <Set GlobalLeaderboardView.unpinningAnimation="#Unpin"/>
              <FlowMotion id="Unpin" Activation="Never">
                <Step Target="#." Duration="1"><Fade Direction="OutTo" Alpha="0.25"/></Step>
              </FlowMotion>
            </Template>
            """).Original, Find<PlaySongScreen>().Object)!;
        Frames(2);
        Assert.Equal(0.25f, view.Get<CanvasGroup>()!.Alpha, 2);
    }

    /// <summary>The game's own rivals need no profile, but with real players each row leads to one.</summary>
    [Fact]
    public void Tapping_a_row_opens_the_profile_of_its_player()
    {
        SetFlag("league-open");
        Config.GameConfig.FeatureFlags.PlayerViewingEnabled = new() { matches = [new()] };
        Menus<ICoroutineRunner>().StartCoroutine(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Leaderboard));
        Until(IsOpen<LeagueScreen>);
        UIButton? button = null;
        // Rows that are still loading or belong to the user are skipped, as are rows that have
        // been scrolled out of the finger's reach.
        Until(() => (button = Find<LeagueScreen>().Object.GetAllInChildren<LeagueLeaderboardElement>()
            .Where(static row => row.Config is { Loaded: true, IsUser: false }).Select(static row => row.GetInChildren<UIButton>()!)
            .FirstOrDefault(Finger.IsInReach)) != null);
        Finger.TapNow(button!);
        // The profile closes by itself, since these rivals have nothing more to show.
        Until(static () => Finger.OpenScreens.OfType<PublicViewProfileScreen>().Any());
    }

    [Fact]
    public void The_row_of_a_player_without_a_name_says_that_there_is_none_yet()
    {
        SetFlag("league-open");
        Menus<ICoroutineRunner>().StartCoroutine(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Leaderboard));
        Until(IsOpen<LeagueScreen>);
        LeagueLeaderboardElement? row = null;
        Until(() => (row = Find<LeagueScreen>().Object.GetAllInChildren<LeagueLeaderboardElement>()
            .FirstOrDefault(static row => row.Config is { Loaded: true, IsUser: false, Player: not null })) != null);
        var player = row!.Config!.Player!;
        // Overwrites the loaded player with data that has only an id. The row must follow this
        // change by itself, as it isn't set up again.
        player.PopulateFromTO(new(Config.GameConfig.Root) { clide = player.Clide });
        Assert.Equal("", player.Name);
        Assert.Contains(row.GetAllInChildren<TamberText>(), static text => text.Text == "No name yet");
    }

    [Fact]
    public void A_player_is_represented_by_the_same_object_everywhere()
    {
        var players = Session<SocialPlayers>();
        var stranger = players.GetOrCreatePlayer("rival-99");
        Assert.Same(stranger, players.GetOrCreatePlayer("rival-99"));
        // A player who is only known by id has an empty name, no unique name and no connection.
        // Rows must be able to cope with this state until the data arrives.
        Assert.Equal((false, "", null, SocialPlayerConnection.NoConnection),
            (stranger.HasLoaded, stranger.Name, stranger.UniqueName, stranger.ConnectionType));
        players.GetOrCreatePlayer("nobody");

        // A player who is requested twice is loaded once. A player who doesn't exist is marked as invalid.
        List<string[]> batches = [];
        // Records what is really requested. It has to listen before the first request is sent.
        Session<Signal<LoadSocialFriendsDataEvent>>().Add(batch => batches.Add(batch.Clides!));
        var load = Session<Signal<RequestSocialPlayerLoadEvent>>();
        load.Dispatch(new(stranger));
        load.Dispatch(new(stranger));
        load.Dispatch(new(players.GetPlayer("nobody")!));
        Until(() => stranger.HasLoaded && players.GetPlayer("nobody")!.IsInvalid);
        // Three requests for two players become one batch with two ids, in the order of the first
        // requests.
        Assert.Equal(["rival-99", "nobody"], batches.Single());
        Assert.Equal(stranger.Name, stranger.UniqueName);

        // The user is among the players, but doesn't count as their own friend.
        stranger.ConnectionType = SocialPlayerConnection.Linked;
        // Both are marked as friends, so the two checks below can only succeed if the user is left
        // out on purpose: the search returns the stranger, and the count is 1 instead of 2.
        User.AreGameFriends = stranger.AreGameFriends = true;
        Assert.Same(stranger, players.FindPlayer(_ => true));
        Assert.Equal(1, players.GetNumOfFriendsWithType(includeGameFriends: true, includeFbFriends: false));
        var changes = 0;
        User.Changed.Add(_ => changes++);
        // The name is changed by the usual command and not on the social player. The test shows
        // that this object follows the player's own data and tells its listeners.
        Session<IMorvicClient>().Execute(new SetPlayerName_MorvicAudit(Config.GameConfig.Root) { name = "Lúa" });
        Assert.Equal("Lúa", User.Name);
        Assert.NotEqual(0, changes);
    }

    [Fact]
    public void Token_requests_of_the_music_service_are_answered()
    {
        GetMusicKitDeveloperToken_Resp? developer = null;
        GetMusicKitAuthentication_Resp? authentication = null;
        Session<Signal<GetMusicKitDeveloperTokenEvent>>().Dispatch(new(answer => developer = answer));
        Session<Signal<GetMusicKitExtensionCodeAuthenticationEvent>>().Dispatch(new(answer => authentication = answer));
        Until(() => developer != null && authentication != null);
        // An answer is usable only with a token that isn't empty and a date that lies in the
        // future.
        Assert.True(developer!.developerToken != "" && developer.expiry > Time.UtcNow);
        Assert.True(authentication!.token != "" && authentication.date > Time.UtcNow);
    }

    [Fact]
    public void A_player_found_by_name_can_be_sent_a_friend_request()
    {
        SearchPlayersByNameResultsEvent found = default;
        Session<Signal<SearchPlayersByNameEvent>>().Dispatch(new("lena", answer => found = answer));
        // The result is a struct that starts out empty, so a search term in it shows that the
        // answer has arrived.
        Until(() => found.searchTerm != null);
        var players = Session<SocialPlayers>();
        // The search result is entered among the known players. Its name consists of the search
        // term and a number, which is how "lena" leads to "lena0".
        var player = players.GetPlayer("search0")!;
        Assert.Equal("lena0", player.Name);
        Session<Signal<AddFriendEvent>>().Dispatch(new(player, "search"));
        Frames(3);
        Assert.Equal(SocialPlayerConnection.UserRequested, player.ConnectionType);
    }

    [Fact]
    public void The_data_of_a_player_can_be_requested_again_after_the_first_request_has_timed_out()
    {
        // Nobody answers this signal, so a request stays open until its time has run out. The
        // test's own signals keep the session's loader out of it.
        Signal<LoadSocialFriendsDataEvent> unheard = new();
        Signal<RequestSocialPlayerLoadEvent> wanted = new();
        var asked = 0;
        unheard.Add(_ => asked++);
        DiContainer container = new(Session<DiContainer>());
        container.Bind<Signal<RequestSocialPlayerLoadEvent>>().FromInstance(wanted);
        // Injection connects the loader with the signal bound above, so from here on it hears the
        // requests of this test only.
        container.Inject(new SocialPlayerLoader(Config.GameConfig, unheard));

        SocialPlayer late = new("late");
        wanted.Dispatch(new(late));
        Until(() => asked == 1);
        // The first request is still open, so this one must not lead to another. The frames that
        // follow would be enough for it to appear.
        wanted.Dispatch(new(late));
        Frames(60);
        Assert.Equal(1, asked);
        ServerTime.Instance.AddDebugMinutes(1);
        try
        {
            // The player has to be released first, because a request that comes while the player
            // still counts as loading would be dropped like the second one.
            Until(() => !late.IsLoading);
            wanted.Dispatch(new(late));
            Until(() => asked == 2);
        }
        finally { ServerTime.Instance.AddDebugMinutes(-1); }
    }

    [Fact]
    public void The_medal_counts_in_the_players_own_row_have_dark_text()
    {
        var row = Session<VantorFactory>().InstantiateFromPrefab<LeagueLeaderboardElement>(
            Assets.Load<Vantor.Templates.Template>("screens/leagues/row")!.Original, Session<GameCanvas>().TopLayer.Object)!;
        row.Config = new() { Data = new() { Loaded = true, Player = Session<SocialPlayers>().User }, IsUser = true };
        // Hidden medals are checked as well, since they can become visible with other data. A low
        // green value serves as the measure for dark text, and the medal's name tells which one
        // failed.
        Assert.All(row.Object.GetAllInChildren<GradeSummaryEntry>(includeInactive: true), static medal =>
            Assert.True(medal.Object.FindInChildren("Count")!.Get<TamberText>()!.Color.G < 0.2f, medal.Name));
    }

    [Fact]
    public void A_row_in_a_ranking_shows_the_banner_of_its_player()
    {
        var row = Session<VantorFactory>().InstantiateFromPrefab<LeagueLeaderboardElement>(
            Assets.Load<Vantor.Templates.Template>("screens/leagues/row")!.Original, Session<GameCanvas>().TopLayer.Object)!;
        row.Config = new() { Data = new() { Loaded = true, Player = Session<SocialPlayers>().User } };
        // The picture is streamed and arrives some frames after the row has been filled, so the
        // wait covers the banner, its image and the loaded texture.
        Until(() => row.Object.GetInChildren<CallingCardVisualsElement>() is { } banner && banner
            && banner.Object.GetInChildren<StreamableImageUI>()!.Texture);
    }

    /// <summary>Each test case lists the players that a small ranking shows, from the top.</summary>
    [Fact]
    public void A_small_ranking_shows_the_player_between_the_leader_and_the_next_rival()
    {
        // A case gives the number of rows, the user's index and the expected ids. With five rows
        // and the user at 3, the leader, the user and the next rival are shown. The user at 4 is
        // last, so the rival above fills the free place. Fewer rows than places are shown
        // completely.
        foreach (var (count, user, expected) in new[] { (5, 0, "0 1 2"), (5, 3, "0 3 4"), (5, 4, "0 3 4"), (2, 1, "0 1"), (1, 0, "0") })
            ShowsFew(count, user, expected);
        // With two places, the leader gives way: the user at 2 is shown with rival 3. Only a user
        // in last place, with nobody below, is shown with the leader.
        foreach (var (user, expected) in new[] { (0, "0 1"), (2, "2 3"), (4, "0 4") }) ShowsFew(count: 5, user, expected, places: 2);
    }

    /// <summary>
    /// Builds a small view with the given number of places, checks its first setup, and then checks
    /// that an animated change ends where a direct setup would.
    /// </summary>
    void ShowsFew(int count, int user, string expected, int places = 3)
    {
        var template = Vantor.Templates.Template.Parse("test/mini_view", $"""
            <Template id="test/mini_view" size="1000 436">
              <MiniLeaderboardView itemPrefab="#Row" displayCount="{places}"/>
              <Use template="screens/leagues/row" name="Row" at="top"><Set on="."><CanvasGroup/></Set></Use>
            </Template>
            """);
        var view = Session<VantorFactory>()
            .InstantiateFromPrefab<MiniLeaderboardView>(template.Original, Session<GameCanvas>().TopLayer.Object)!;
        // The index decides everything about a row: index 3 is "rival-3" at place 4 with 97
        // points.
        List<LeagueLeaderboardListData> rows = [.. Enumerable.Range(0, count).Select(index => new LeagueLeaderboardListData
        {
            Data = new()
            {
                Loaded = true, Position = index + 1, Score = 100 - index,
                Player = Session<SocialPlayers>().GetOrCreatePlayer("rival-" + index),
            }, IsUser = index == user,
        })];
        view.Setup(rows);
        Assert.Equal(expected, Shown());
        // Later objects are drawn over earlier ones. The user's row has to come last among the
        // objects, whatever its place on the screen.
        Assert.True(GetRows().Last().Config!.IsUser, "Others would slide over the player's row.");

        // After an animated change, the rows are where a new setup would place them.
        rows.Reverse();
        // The reversed list gets new places from the top. With five rows, a user at index 3 moves
        // to index 1 and so rises from place 4 to place 2.
        for (var index = 0; index < count; index++) rows[index].Data.Position = index + 1;
        var isDone = false;
        Session<ICoroutineRunner>().StartCoroutine(Animate());
        Until(() => isDone);
        // The result of the animation has to be read before the new setup, which would otherwise
        // overwrite it.
        var animated = Shown();
        view.Setup(rows);
        Assert.Equal(Shown(), animated);

        System.Collections.IEnumerator Animate()
        {
            yield return view.AnimateChanges(rows);
            isDone = true;
        }

        IEnumerable<LeagueLeaderboardElement> GetRows() =>
            view.Object.GetAllInChildren<LeagueLeaderboardElement>().Where(static row => row.Object.Active);

        // Lists the ids from top to bottom by their height on the screen, as the order of the
        // objects is different. Of "rival-3", only the "3" is kept.
        string Shown() => string.Join(' ', GetRows()
            .OrderByDescending(row => row.Object.Rect!.AnchoredPosition.Y).Select(row => row.Config!.Player!.Clide["rival-".Length..]));
    }
}
