using Kestrine.Game.Commands;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Leaderboards;
using Kestrine.Model.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Execution;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Events;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Showdown;
using Vantor;
using State = Kestrine.Screens.Showdown.SongLeaderboardEvent_MainElementState.State;

namespace Kestrine.Screens.Tests;

/// <summary>A showdown's week in the shipped game, with a clock that the test moves on.</summary>
public sealed class ShowdownTests : MenusTest
{
    IMorvicClient Client => Session<IMorvicClient>();
    DateTime Now => Session<KestrineTime>().Timestamp;
    LiveOpsLeaderboardEvent? Showdown => Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsLeaderboardEvent>();
    SongLeaderboardEvent_MainElement Panel => SceneObject.FindAll<SongLeaderboardEvent_MainElement>().Single();
    LiveOpsLeaderboardEventDataProvider Room => Session<LiveOpsLeaderboardEventsClient>().GetDataProvider(Showdown!);

    public ShowdownTests()
    {
        // Nobody waits to see the room fill.
        foreach (var bucket in Config.GameConfig.LiveOpsLeaderboardMatchMakingBuckets) bucket.matchMakingMaxUiWaitTime = default;
        foreach (var song in Config.SongConfig.Beatmaps.Where(song => !song.IsTutorial() && !Session<UserBeatmaps>().IsOwned(song)))
            Session<UserBeatmaps>().SubCmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
        foreach (var song in Session<UserBeatmaps>().Songs.Take(12).Select(song => song.template!).ToList()) Play(song, 0.97);
        while (Session<StarMilestonesSystem>().GetFirstClaimableMilestone(20) is { } milestone) Client.Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
        SkipTo(Now.Date.AddDays((8 - (int)Now.DayOfWeek) % 7 + 7).AddHours(10));
        if (Session<UserSeasons>().ShouldChangeSeasonNow()) Client.Execute(new Season_UpdateSeason_MorvicAudit(Config.GameConfig.Root));
        Client.Execute(new MarkTransactionStepSeen_MorvicAudit(Config.GameConfig.Root) { uids = [.. Session<Kestrine.Rules.Rewards.UserTransactions>().GetAllSteps().Select(step => step.Uid)] });
        Run(Menus<LiveOpsEventsFrontEnd>().UpdateEventStartsAndEnds());
        OpenTab();
    }

    void SkipTo(DateTime moment) =>
        Client.Execute(new Cheat_MorvicAudit(Config.GameConfig.Root) { cheat = CheatType.SkipTime, value1 = (int)Math.Ceiling((moment - Now).TotalMinutes) });

    void Run(System.Collections.IEnumerator routine)
    {
        var done = false;
        Menus<ICoroutineRunner>().StartCoroutine(Whole());
        Until(() => done);

        System.Collections.IEnumerator Whole()
        {
            yield return routine;
            done = true;
        }
    }

    void OpenTab()
    {
        Run(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Events));
        Until(IsOpen<EventsScreen>);
    }

    void Play(BeatmapTemplate song, double score, BaseLiveOpsEventTemplate? liveOpsEvent = null)
    {
        var root = song.Root;
        Client.Execute(new RhythmGameIntro_MorvicAudit(root) { song = song });
        Client.Execute(new RhythmGameStarted_MorvicAudit(root) { song = song, uniqueId = Guid.NewGuid().ToString(), associatedLiveOpsEvent = liveOpsEvent });
        Client.Execute(new RhythmGameEnded_MorvicAudit(root)
        {
            song = song, resultType = SongResultType.TotallyComplete, checkpointReached = 5, associatedLiveOpsEvent = liveOpsEvent,
            score = new(root) { normalizedScore = score, absoluteScore = (int)(score * 100_000) },
            scoreTypeCounts = [new(root) { scoreType = ScoreType.APLUS, count = song.GetInteractionsReference()!.InteractionData.Length }],
        });
    }

    void Join()
    {
        Press(Panel.Object, "Join");
        Until(() => Panel.Shown == State.joined);
    }

    static int[] Positions(IEnumerable<LeagueLeaderboardListData> rows) => [.. rows.Select(row => row.Position)];

    [Fact]
    public void A_day_from_the_choice_of_a_song_to_the_next_one()
    {
        Assert.Equal(State.notJoined, Panel.Shown);
        var joined = Now;
        Join();
        // The leader, the player, and who is next.
        Until(() => Panel.Object.GetAllInChildren<LeagueLeaderboardElement>().Select(row => row.SocialPlayer).Distinct().Count() == 3);
        Assert.Contains(Room.User.Player, Panel.Object.GetAllInChildren<LeagueLeaderboardElement>().Select(row => row.SocialPlayer));
        var showdown = Showdown!;
        Play(showdown.LeaderboardBeatmap!, 0.4, showdown.Template);
        Until(() => Room is { LeaderboardOutOfDate: false, User.Score: > 0 });
        var before = Room.User.Position;

        // Rivals go on playing while the player is away.
        SkipTo(joined.AddMinutes(50));
        Until(() => Room.User.Position > before);
        Assert.Equal(State.joined, Panel.Shown);
        SkipTo(showdown.LeaderboardWrapUpStartTime);
        Until(() => Panel.Shown == State.joined_cooloff);

        // The place that is paid is the one that is shown.
        var tickets = showdown.GachaClaimTicketsLeft;
        SkipTo(showdown.LeaderboardEndTime);
        Until(IsOpen<SongLeaderboardEvent_LeaderboardEndedDialog>);
        Assert.True(showdown.CurrentLeaderboardEnded);
        Assert.Equal(showdown.LeaderboardEndedPosition, Room.User.Position);
        Assert.Equal(tickets + showdown.GetTicketRewardCountForPosition(Room.User.Position), showdown.GachaClaimTicketsLeft);
        Find<SongLeaderboardEvent_LeaderboardEndedDialog>().Close();
        Until(() => IsOpen<EventsScreen>() && Panel.Shown == State.ended_moreSoon);

        SkipTo(showdown.GetCurrentSegmentEndTime());
        Until(() => Panel.Shown == State.notJoined);
    }

    [Fact]
    public void Who_comes_back_after_two_days_has_lost_nothing_but_the_days()
    {
        Join();
        var (showdown, tickets) = (Showdown!, Showdown!.GachaClaimTicketsLeft);
        Play(showdown.LeaderboardBeatmap!, 0.97, showdown.Template);
        SkipTo(Now.AddDays(2));
        Until(IsOpen<SongLeaderboardEvent_LeaderboardEndedDialog>);
        Assert.True(showdown.GachaClaimTicketsLeft > tickets);
        Find<SongLeaderboardEvent_LeaderboardEndedDialog>().Close();
        Until(() => IsOpen<EventsScreen>() && Panel.Shown == State.notJoined);
        Assert.Same(showdown, Showdown);
    }

    [Fact]
    public void The_event_ends_while_its_dialog_is_open()
    {
        Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowEventInfoDialog(Showdown!);
        Until(IsOpen<SongLeaderboardEvent_InfoDialog>);
        SkipTo(Showdown!.CanEndFromTime.AddMinutes(1));
        Until(() => Showdown == null || Showdown.EventStartTime > Now.AddDays(-1));
        Find<SongLeaderboardEvent_InfoDialog>().Close();
        Until(() => IsOpen<EventsScreen>() || IsHome());
    }

    [Fact]
    public void Places_are_shared_and_stay_when_nothing_has_changed()
    {
        Join();
        var (showdown, root) = (Showdown!, Config.GameConfig.Root);
        // Another room, without rivals of the game's own.
        showdown.Data.leaderboardEndTime += TimeSpan.FromSeconds(1);
        ShowdownPlayerEntry Enter(string clide, int score) => new(root) { clide = clide, status = new(root), scores = [new(root) { beatmap = showdown.LeaderboardBeatmap, score = score }] };
        ShowdownTO Create(params ShowdownPlayerEntry[] others)
        {
            var room = showdown.CreateRoom();
            room.bucket = null;
            room.players.AddRange(others);
            return room;
        }
        Room.OnShowdownDataLoaded(Create(Enter("a", 300), Enter("b", 500), Enter("c", 500), Enter("d", 0)));
        var rows = Room.GetLatestLeaderboardSynced();
        Assert.Equal(["b", "c", "a"], rows.Take(3).Select(row => row.Player!.Clide));
        // Without a score, the player comes last.
        Assert.True(rows[^1].IsUser);
        Assert.Equal([1, 1, 3, 4, 4], Positions(rows));
        Assert.DoesNotContain(rows, row => row.RankedUp || row.RankedDown);

        Play(showdown.LeaderboardBeatmap!, 0.004, showdown.Template);
        var score = showdown.BestScoreInt;
        Assert.InRange(score, 301, 499);
        rows = Room.GetLatestLeaderboardSynced();
        Assert.Equal([1, 1, 3, 4, 5], Positions(rows));
        Assert.True(rows[2] is { IsUser: true, RankedUp: true });
        rows = Room.GetLatestLeaderboardSynced();
        Assert.Equal(["b", "c"], rows.Take(2).Select(row => row.Player!.Clide));
        Assert.DoesNotContain(rows, row => row.RankedUp || row.RankedDown);

        // Somebody passes the player.
        Room.OnPlayerScoreUpdated(new ShowdownScore_Notification(root) { clide = "a", beatmap = showdown.LeaderboardBeatmap, score = 200 });
        Assert.False(Room.LeaderboardOutOfDate);
        Room.OnPlayerScoreUpdated(new ShowdownScore_Notification(root) { clide = "a", beatmap = showdown.LeaderboardBeatmap, score = 600 });
        Assert.True(Room.LeaderboardOutOfDate);
        rows = Room.GetNextLeaderboardSync(1);
        Assert.True(rows[3] is { IsUser: true, RankedDown: true });
        Assert.True(Room.LeaderboardOutOfDate);
        Room.GetNextLeaderboardSync(1);
        Assert.False(Room.LeaderboardOutOfDate);
    }

    [Fact]
    public void Rivals_stay_when_the_room_is_loaded_again()
    {
        Join();
        SkipTo(Now.AddMinutes(30));
        Room.LoadPlayersDataIfRequired(null, forcedReload: true);
        var rivals = Room.Players.Where(player => player != Room.User).Select(player => (player.Player.Name, player.Score)).ToList();
        Assert.True(rivals.Count > 5);
        Assert.Equal(rivals.Count, rivals.Select(rival => rival.Name).Distinct().Count());
        Room.LoadPlayersDataIfRequired(null, forcedReload: true);
        Assert.Equal(rivals, Room.Players.Where(player => player != Room.User).Select(player => (player.Player.Name, player.Score)));
    }
}
